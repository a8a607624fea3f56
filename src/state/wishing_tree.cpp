/*
 * Stores what the server tells about the wishing tree and announces it, passes on what a prayer
 * brought, and sends the requests.
 */
#include "state/wishing_tree.h"

#include <algorithm>

#include "base/messages.h"
#include "proto/draws.pb.h"

namespace {

std::vector<WonItem> read(const auto& prizes) {
  std::vector<WonItem> won;
  for (const draws::Prize& prize : prizes)
    if (prize.itemid()) won.push_back({prize.itemid(), prize.itemcount()});
  return won;
}

// A level below 1 is raised to 1, since 0 in nLev stands for not told yet.
const OnRecord<draws::WishingTree> treeTold{[](const draws::WishingTree& told) {
  *wishingTree = {told.ntimes(), told.npoint(), std::max(told.nlev(), 1)};
  wishingTreeChanged();
}};
const On<draws::Prayed> heard{[](const draws::Prayed& told) {
  prayed({read(told.baseitem()), read(told.luckyitem()), read(told.levelitem()), told.bten()});
}};

}  // namespace

void send_msg_2_181() { send(draws::QueryWishingTree()); }
Sent send_msg_2_182(bool ten) {
  draws::Pray request;
  request.set_bten(ten);
  return send(request);
}
