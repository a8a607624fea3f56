/*
 * Checks the insurance that keeps worn pieces from being dropped: insuring and cancelling a
 * position by taps, the premiums that are for sale, and the offer made on leaving. tell() plays
 * the server and sends the fund, the quota and the insured positions, starting with 50, 300 and
 * none. The results are read from the screens and from InsuredInfo.
 */
#include "state/insurance.h"
#include "game.h"
#include "proto/equipment.pb.h"
#include "screens/role.h"

namespace {

constexpr Tag toggle = "insure", status = "safety words", vip = "vip", ok = "yes";
constexpr int tierButtons[] = {13621, 53261, 30617};

class InsuranceMode : public InTheGame {
 protected:
  InsuranceMode() { tell(50, 300, {}); }
  void tell(int fund, int quota, std::vector<int> insured) {
    equipment::Insurance told;
    told.set_totalpremium(fund);
    told.set_tradelimit(quota);
    told.mutable_insured()->Add(insured.begin(), insured.end());
    reply(told);
  }
  // Lists, in ascending order, the positions with a piece that costs something to insure. The
  // king's pieces are counted on from kingPositions, so one loop covers both kinds.
  static std::vector<int> insurable() {
    std::vector<int> found;
    for (int position = 0; position <= Insurance::kingPositions + EQUIP_POS_SHOES; ++position)
      if (const auto worn = Insurance::pieceAt(position); worn && Insurance::costOf(*worn)) found.push_back(position);
    return found;
  }
  // The frame that covers a slot takes its taps.
  void tapSlot(int slot) {
    shown(slot)->parent()->find("frame")->tap();
    pass(0.2f);
  }
};

TEST_F(InsuranceMode, APositionIsInsuredAndCancelledByATapOnItsPiece) {
  constexpr Tag necklace = "worn1";
  PushUI(UI_RoleAttr());
  tap(toggle);
  EXPECT_THAT(text(status), testing::HasSubstr("风险"));
  tapSlot(necklace);
  EXPECT_TRUE(reads("免于掉落"));
  tap(ok);
  pass(0.2f);
  EXPECT_TRUE(InsuredInfo->positions.contains(EQUIP_POS_NECK));
  tapSlot(necklace);
  EXPECT_TRUE(reads("掉落时将不受到保护"));
  tap(ok);
  pass(0.2f);
  EXPECT_FALSE(InsuredInfo->positions.contains(EQUIP_POS_NECK));

  tell(0, 0, insurable());
  EXPECT_EQ(text(status), "您的装备已全部投保，非常安全。");
  tap(toggle);
  EXPECT_FALSE(shows(status));
  EXPECT_TRUE(reads("+31", *shown(necklace)));
}

TEST_F(InsuranceMode, OnlyPremiumsThatThePlayerCanPayAreForSale) {
  PushUI(UI_RoleAttr());
  tap(toggle);
  tap(vip);
  const auto forSale = [&] {
    std::vector<bool> open;
    for (const int tier : tierButtons) open.push_back(shown(tier)->touchable());
    return open;
  };
  EXPECT_THAT(forSale(), testing::ElementsAre(true, false, false));
  // Quota and gold are both raised while the screen is open, and it must follow without being
  // opened again.
  tell(50, 1000, {});
  changeHero([](auto& hero) { hero.set_dwzhugold(800); });
  EXPECT_THAT(forSale(), testing::ElementsAre(true, true, false));
}

TEST_F(InsuranceMode, WhatTheFundCanSaveIsOfferedOnLeaving) {
  const std::vector<int> positions = insurable();
  // Leaves out the first two positions, which the fund could still save.
  tell(100'000, 0, {positions.begin() + 2, positions.end()});
  PushUI(findScreen("InsuredMoney")->openSample());
  tap(49389);
  // While the question is open, one of the two positions is insured elsewhere. That must not be undone.
  tell(100'000, 0, {positions.begin() + 1, positions.end()});
  // The practice server's own record must agree with what was just told: all positions but the
  // first are insured.
  player->character.grown["insurance"] = {};
  for (std::size_t i = 1; i < positions.size(); ++i) player->character.grown["insurance"][positions[i]] = 1;
  tap(ok);
  pass(0.2f);
  // The first position has been added and the second has stayed.
  EXPECT_THAT(InsuredInfo->positions, testing::ElementsAreArray(positions));
  PushUI(findScreen("InsuredMoney")->openSample());
  // Nothing is left to insure, so leaving raises no question.
  tap(49389);
  EXPECT_FALSE(shows(ok));
}

}  // namespace
