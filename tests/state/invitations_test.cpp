// A player who asks for something waits for an answer. If he asks again, he still only appears once.
#include "base/text.h"
#include "proto/contests.pb.h"
#include "proto/friends.pb.h"
#include "proto/pavilion.pb.h"
#include "state/contests.h"
#include "state/friends.h"
#include "state/pavilion.h"
#include "test_server.h"

namespace {

TEST_F(TestServer, WhoAsksAgainWaitsOnce) {
  friends::FriendRequest request;
  contests::ThreeVersusInvitation toTeam;
  pavilion::Invitation toRoom;
  for (const int asker : {7, 8, 7}) {
    request.mutable_from()->set_dwonlyid(asker);
    toTeam.set_teamid(asker);
    toRoom.set_leadername(utf2asc("侠客" + std::to_string(asker)));
    toRoom.set_index(toRoom.index() + 1);
    tell(request);
    tell(toTeam);
    tell(toRoom);
  }
  EXPECT_EQ(FriendInfo->FriendAddMsg.size(), 2u);
  EXPECT_EQ(ThreeVersusInfo->allInviteTeams.size(), 2u);
  ASSERT_EQ(DefendSwordInfo->temmTbl.size(), 2u);
  EXPECT_EQ(DefendSwordInfo->temmTbl.front().index, 3) << "he has another room by now";
}

}  // namespace
