// Stalls, where players sell items to each other.
#include "screens/stalls.h"
#include "belongings.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/income.h"
#include "practice/prices.h"
#include "proto/clan.pb.h"
#include "proto/equipment.pb.h"
#include "proto/stalls.pb.h"
#include "screens/stalls/pages.h"
#include "state/chat.h"
#include "state/insurance.h"
#include "state/known_items.h"
#include "state/session.h"
#include "state/stalls.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

using testing::HasSubstr;

// The search button has two roles: a tap searches for the text in the words field, and while a
// result is shown the next tap clears it.
constexpr Tag list = "goods", keepers = "keepers", search = "search", words = "words", typeFilter = "filter0",
              jobFilter = "filter1";
constexpr Tag confirm = "ok", action = "act";
// Base id of the good that the screens call 龙纹钢.
constexpr int steel = 801014;

// Each test starts on the stall screen, half a second after it was opened. The tests change
// stallRecord, the client's copy, or player->character, the practice server's side, depending on
// which of the two is to know something first.
class Stalls : public Belongings {
 protected:
  Stalls() {
    PushUI(UI_BaitanMain());
    pass(0.5f);
  }
  // Looks in the list of keepers only, because the chosen keeper's name is also part of the
  // heading over his goods.
  bool lists(std::string_view keeper) { return reads(keeper, *shown(keepers)); }
};

TEST_F(Stalls, AGoodIsBoughtWhole) {
  EXPECT_TRUE(reads("醉卧长安的摊位")) << "the first one is chosen";
  EXPECT_TRUE(reads("极", *rowOf("破军神刀"))) << "it has an extreme attribute";
  EXPECT_FALSE(reads("极", *rowOf("龙血戒")));
  tap("沐晚晴");
  pass(0.2f);
  EXPECT_TRUE(reads("沐晚晴的摊位") && reads("温玉"));
  tap("私聊");
  EXPECT_TRUE(isOpen("ChatManager"));
  EXPECT_EQ(chatData->msgList[chatTypes::whispered].back().dwSrcOnlyId, 901) << "her name leads to her";
  findScreen("ChatManager")->close();
  tap("醉卧长安");
  pass(0.2f);
  // The steel is sold as one stack of 20 for 600 ingots in all, so both balances are noted before
  // the purchase and compared after it.
  const int steels = held(steel);
  const std::int64_t ingots = PlayerPool.getHero()->dwZhuGold;
  tap("龙纹钢");
  tap(confirm);
  EXPECT_FALSE(shown(confirm)->touchable()) << "he can't pay twice";
  pass(0.2f);
  EXPECT_FALSE(isOpen("ButItems"));
  EXPECT_EQ(held(steel), steels + 20);
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots - 600);
  EXPECT_FALSE(reads("龙纹钢", *shown(list)));
  tap("交易记录");
  EXPECT_TRUE(reads("成交价：600"));
}

TEST_F(Stalls, AreReadFromTheirFirstGood) {
  // Forty copies of its first good make each stall long enough to scroll. Without that, the start
  // and the end of the list would be the same place.
  for (StallRecord::Stall& stall : (*stallRecord)->otherinfos) stall.items.resize(40, stall.items.front());
  stallsChanged();
  auto& goods = dynamic_cast<List&>(*shown(list));
  goods.toEnd();
  stallsChanged();
  EXPECT_TRUE(goods.atEnd()) << "news leave the player where he looks";
  // Choosing another keeper is the one change here that scrolls back, since the old position means
  // nothing among his goods.
  tap("沐晚晴");
  EXPECT_TRUE(goods.atStart());
}

TEST_F(Stalls, NothingIsSoldToAFullBag) {
  constexpr int ring = 903105;
  // The rings take up the room in the bag, so the purchase has to fail as a whole: no ingots paid,
  // no item added, and the good still on the stall.
  for (int more = 0; more < 160; ++more) reward(*player, {{ring}});
  pass(0.3f);
  const std::int64_t ingots = hero().dwZhuGold;
  const std::size_t items = PackageInfo.getBagList().size();
  tap("破军神刀");
  tap(confirm);
  pass(0.2f);
  EXPECT_EQ(hero().dwZhuGold, ingots);
  EXPECT_EQ(PackageInfo.getBagList().size(), items);
  EXPECT_TRUE(reads("破军神刀", *shown(list)));
}

TEST_F(Stalls, APieceIsBoughtAsItIs) {
  tap("破军神刀");
  tap(Tag("icon"));
  EXPECT_TRUE(isOpen("equipMain")) << "he can look at it before";
  EXPECT_FALSE(reads("穿戴"));
  findScreen("equipMain")->close();
  tap(confirm);
  pass(0.2f);
  // It isn't enough that a sabre arrives: _suit has to be set on it too, which shows that this
  // very piece was handed over and not a plain one with the same base id.
  EXPECT_TRUE(std::ranges::any_of(PackageInfo.getBagList(),
                                  [](const ItemRecord& item) { return item.dwBaseID == 901006 && item._suit; }));
}

TEST_F(Stalls, WhatHasGoneCantBeBought) {
  // The question is opened first and the good vanishes behind it. The refusal stays readable for
  // about three seconds: the window is still open after 2.9 and closed after 3.1.
  tap("龙纹钢");
  (*stallRecord)->otherinfos[0].items.clear();
  stallsChanged();
  tap(confirm);
  EXPECT_TRUE(reads("购买失败[未找到出售者]，请刷新UI"));
  pass(2.9f);
  EXPECT_TRUE(isOpen("ButItems"));
  pass(0.2f);
  EXPECT_FALSE(isOpen("ButItems"));
}

TEST_F(Stalls, NobodyPaysForWhatHeHasntRead) {
  const std::int64_t ingots = hero().dwZhuGold;
  // Either the price rises tenfold or the stack shrinks to one piece while the question is open.
  // In both cases the good no longer matches what the player was shown, so confirming must not
  // pay.
  const std::function<void(StallGoods&)> changes[] = {[](StallGoods& good) { good.costyb *= 10; },
                                                      [](StallGoods& good) { good.item.dwCount = 1; }};
  // This is a copy, so each round can put the goods back as they were before the next change is
  // tried.
  const std::vector<StallGoods> goods = (*stallRecord)->otherinfos[0].items;
  for (const auto& change : changes) {
    tap("龙纹钢");
    std::ranges::for_each((*stallRecord)->otherinfos[0].items, change);
    stallsChanged();
    tap(confirm);
    pass(0.2f);
    EXPECT_TRUE(reads("购买失败[未找到出售者]，请刷新UI"));
    EXPECT_EQ(hero().dwZhuGold, ingots);
    // The refused question closes by itself in this time, so the next round can open a new one.
    pass(3);
    (*stallRecord)->otherinfos[0].items = goods;
    stallsChanged();
  }
  // Here the client's record is changed before the question opens, so the question and the record
  // agree on 99 pieces. The refusal can then come only from the server, which still has the true
  // count.
  for (StallGoods& good : (*stallRecord)->otherinfos[0].items) good.item.dwCount = 99;
  stallsChanged();
  tap("龙纹钢");
  tap(confirm);
  pass(0.2f);
  EXPECT_EQ(hero().dwZhuGold, ingots) << "only the server knows yet that there are fewer";
}

// A record that hasn't arrived differs from one without stalls. While it is missing, a filter can
// be chosen and is remembered, but no message may claim that nothing was found or ask the player
// to pick a stall.
TEST_F(Stalls, NothingIsSearchedBeforeTheyAreKnown) {
  stallRecord->reset();
  stallsChanged();
  tap(search);
  EXPECT_FALSE(reads("请输入关键字"));
  tap(typeFilter);
  tap("装备");
  EXPECT_TRUE(reads("装备", *shown(typeFilter)));
  EXPECT_FALSE(reads("未搜索到符合条件的道具"));
  EXPECT_FALSE(reads("右侧选择玩家摊位")) << "there is none yet";
}

// Now the record is there but holds no stalls, so the screen may say that nobody sells nearby.
TEST_F(Stalls, NobodyIsToBeChosenWhereNobodySells) {
  (*stallRecord)->otherinfos.clear();
  stallsChanged();
  EXPECT_TRUE(reads("附近暂时没有人摆摊"));
  EXPECT_FALSE(reads("右侧选择玩家摊位"));
}

TEST_F(Stalls, AreFoundByWhatTheySell) {
  tap(search);
  EXPECT_TRUE(reads("请输入关键字"));
  // A stall is found if it sells any one of the words: 小桥流水 has the roses and 沐晚晴 the jade, and
  // both are listed.
  type(words, "玫瑰 温玉");
  // The first tap turns the button into the one that clears. The second follows at once and must
  // not throw away the result that the player hasn't seen yet.
  doubleTap(search);
  pass(0.2f);
  EXPECT_TRUE(lists("小桥流水") && lists("沐晚晴") && !lists("醉卧长安"));
  EXPECT_TRUE(reads("沐晚晴的摊位"));
  tap(search);
  EXPECT_TRUE(lists("醉卧长安")) << "all of them again";
  type(words, "青龙刀");
  tap(search);
  EXPECT_TRUE(reads("未搜索到符合条件的道具"));
  EXPECT_FALSE(lists("醉卧长安"));
  // The field is emptied while the result is still shown. The tap has to clear the result, not
  // complain about a missing word as it does when nothing has been searched for.
  shown(words)->find<Edit>(words)->write("");
  tap(search);
  EXPECT_TRUE(lists("醉卧长安")) << "it clears what was searched for, whatever is written there now";
}

TEST_F(Stalls, AreFilteredByTypeAndClass) {
  tap(typeFilter);
  tap("装备");
  EXPECT_TRUE(lists("云中鹤影") && !lists("小桥流水"));
  // A search goes through all stalls, not just those the filter left: the equipment filter hides
  // 小桥流水, yet 玫瑰 finds it and drops 云中鹤影.
  type(words, "玫瑰");
  tap(search);
  EXPECT_TRUE(lists("小桥流水") && !lists("云中鹤影")) << "words find what the filter has hidden";
  tap(search);
  // A filter narrows the list too, but the button has to go on offering a search, because only a
  // search is cleared with it.
  tap(typeFilter);
  tap("装备");
  EXPECT_TRUE(reads("搜索", *shown(search))) << "only what has been searched for is cleared there";
  tap(jobFilter);
  tap("法师");
  EXPECT_TRUE(reads("法师", *shown(jobFilter)));
  EXPECT_TRUE(lists("沐晚晴"));
  EXPECT_FALSE(lists("云中鹤影")) << "he sells armour for warriors only";
  // Leaving the page and coming back lists every keeper again, while the captions of the filters
  // keep the last choice.
  tap("我的摊位");
  tap("附近摊位");
  EXPECT_TRUE(lists("云中鹤影")) << "the filter is remembered, its result isn't";
  EXPECT_TRUE(reads("装备", *shown(typeFilter)));
}

TEST_F(Stalls, AFilterEndsWithItsPage) {
  // One finger rests on the tab while another opens the filter, and lifting the first then changes
  // the page under the open choice. The choice has to go with its page, and a tap where it was
  // must not set the filter, which still says 全部 afterwards.
  const Node* tab = withWords("我的摊位", stage());
  const Vec2 finger = tab->screenPoint(tab->centre());
  touchBegan(finger, 1);
  tap(typeFilter);
  touchEnded(finger, 1);
  pass(0.5f);
  EXPECT_FALSE(shows(typeFilter));
  tap("装备");
  tap("附近摊位");
  EXPECT_TRUE(reads("全部", *shown(typeFilter)));
}

TEST_F(Stalls, TheHeroOpensHisOwn) {
  constexpr Tag bag = "bag";
  constexpr Tag price = "price", ok = "ok";
  tap("我的摊位");
  tap(action);
  EXPECT_TRUE(reads("没有要上架出售的物品"));
  // Offers the whole stack for 240 in all. The first ok comes without a price and must leave the
  // question open, since the price is typed into the same one.
  const auto offerSteel = [&] {
    tapIn(row(bag, "龙纹钢"), 45549);
    tap(ok);
    EXPECT_TRUE(reads("请输入售价"));
    type(price, "240");
    tap(ok);
    pass(0.2f);
  };
  offerSteel();
  // The goods are chosen but the stall isn't open, so none of the eight places counts as taken
  // yet.
  EXPECT_TRUE(reads("0/8 未摆摊") && reads("售价：240"));
  tap("附近摊位");
  tap("我的摊位");
  EXPECT_TRUE(reads("售价：240")) << "what he has chosen stays chosen";

  const int steels = held(steel);
  // The same button opens and closes the stall, so its place is kept and touched twice. If the
  // second touch counted, the stall would be closed again 0.2 seconds after it was opened.
  const Vec2 button = shown(action)->screenPoint(shown(action)->centre());
  tapAt(button);
  pass(0.2f);
  touch(button);  // a second tap, before the player can have read the new caption
  pass(0.2f);
  EXPECT_TRUE(reads("1/8 摆摊中") && reads(" 收  摊 "));
  EXPECT_EQ(held(steel), 0) << "of " << steels << ": they are up for sale";
  tap(action);
  pass(0.2f);
  EXPECT_TRUE(reads("0/8 未摆摊") && reads("售价：240")) << "ready to be offered again";
  EXPECT_EQ(held(steel), steels);
  tap("售价：240");
  tap(confirm);
  EXPECT_TRUE(reads("摊位上还没有商品"));

  offerSteel();
  tap(action);
  // Read before any time passes, so the sale can't be part of it yet.
  const std::int64_t income = GetBaiTanGroupData()->ybret;
  pass(0.2f);
  tap("售价：240");
  EXPECT_TRUE(isOpen("CancelSell"));
  // A buyer comes every 45 seconds, so 46 are enough for one. He takes the only good, which also
  // closes the stall and the question about taking it back.
  pass(46);
  EXPECT_FALSE(isOpen("CancelSell")) << "there is nothing to take back any more";
  EXPECT_EQ(GetBaiTanGroupData()->ybret, income + 240) << "somebody has bought it";
  EXPECT_EQ(GetBaiTanGroupData()->ybret, player->character.stallIncome);
  EXPECT_FALSE(*IsBaiTaning);
  // The hero leaves the game altogether and enters again, so the record of the sale can only come
  // from the server.
  findScreen("BaitanMain")->close();
  leaveGame();
  endLogin();
  MapCls();
  enterPracticeWorld();
  PushUI(UI_BaitanMain());
  pass(0.5f);
  ASSERT_TRUE(GetBaiTanGroupData());
  ASSERT_EQ(GetBaiTanGroupData()->logs.size(), 1u) << "he can read of it later";
  EXPECT_EQ(GetBaiTanGroupData()->logs[0].costyb, 240);
}

// A text with anything but digits is refused whole. Reading just its beginning would turn 2万 into
// 2 and 1,000 into 1, and the stack would go for next to nothing. Full-width digits count as
// digits, so 1０００ is 1000.
TEST_F(Stalls, APriceIsTakenAsItIsWrittenOrNotAtAll) {
  int price = 0;
  PushUI(UI_SellItemsCFM(one(steel), [&price](int ingots) { price = ingots; }));
  EXPECT_TRUE(reads("整组物品的总价"));
  for (const char* words : {"2万", "1,000", "1 000", "2.5", "-5", "0"}) {
    shown("price")->find<Edit>("price")->write(words);
    tap(Tag("ok"));
    EXPECT_EQ(price, 0) << words;
    // The price alone wouldn't show that "0" was refused, because it would be 0 either way. The
    // window has to be open as well, and the next text needs it.
    ASSERT_TRUE(isOpen("SellItemsCFM")) << words;
  }
  EXPECT_TRUE(reads("售价只能是大于0的数字"));
  shown("price")->find<Edit>("price")->write("1０００");
  tap(Tag("ok"));
  EXPECT_EQ(price, 1000);
}

// The question follows the stack while it is open: two pieces more change the count shown, and
// taking steels + 2, which is all of them, closes it.
TEST_F(Stalls, ThePriceIsForTheStackAsItIsNow) {
  PushUI(UI_SellItemsCFM(one(steel), [](int) {}));
  const int steels = held(steel);
  ASSERT_TRUE(reads(std::to_string(steels), *findScreen("SellItemsCFM")->root()));
  alter(*player, [](PracticeCharacter& character) { give(character, {steel, 2}); });
  pass(0.1f);
  EXPECT_TRUE(reads(std::to_string(steels + 2), *findScreen("SellItemsCFM")->root()));
  alter(*player, [&](PracticeCharacter& character) { take(character, {steel, steels + 2}); });
  pass(0.1f);
  EXPECT_FALSE(isOpen("SellItemsCFM"));
}

TEST_F(Stalls, NobodyIsAskedAboutAGoodThatIsGone) {
  offer(one(steel), 360);
  tap("我的摊位");
  tap("售价：360");
  ASSERT_TRUE(isOpen("CancelSell"));
  alter(*player, [](PracticeCharacter& character) { take(character, {steel, held(steel)}); });
  pass(0.1f);
  EXPECT_FALSE(isOpen("CancelSell"));
}

// The stack grows between opening the question and naming the price. The price then covers the
// larger stack and the offer stands, unlike a stack that grows after its price was named.
TEST_F(Stalls, WhatHeFindsBeforeHeNamesAPriceIsSoldWithTheRest) {
  constexpr Tag bag = "bag";
  tap("我的摊位");
  tapIn(row(bag, "龙纹钢"), 45549);
  alter(*player, [](PracticeCharacter& character) { give(character, {steel, 2}); });
  pass(0.1f);
  type("price", "360");
  tap(Tag("ok"));
  pass(0.2f);
  EXPECT_TRUE(reads("售价：360"));
}

// Buying more of a good meets the two states of a stall. Before it opens, the offer is withdrawn,
// because its price was named for a smaller stack. Once it is open, the new pieces stay in the bag
// and the stall keeps its count.
TEST_F(Stalls, OnlyWhatLiesOnItIsSold) {
  constexpr int veinStone = 801054;
  // Needs at least one good on the stall, as it reads the first.
  const auto onStall = [] { return stallGoods()[0].item.dwCount; };
  const auto buy = [this](const char* good) {
    tap("附近摊位");
    tap(good);
    tap(confirm);
    pass(0.2f);
  };
  offer(one(steel), 360);
  EXPECT_EQ(stallGoods().size(), 1u);
  buy("龙纹钢");
  EXPECT_TRUE(stallGoods().empty()) << "the price was for fewer";

  offer(one(veinStone), 100);
  tap("我的摊位");
  tap(action);
  pass(0.2f);
  const int stones = onStall();
  buy("龙脉石");
  EXPECT_EQ(onStall(), stones) << "nobody gets those for the old price";
  EXPECT_EQ(held(veinStone), 10);
}

TEST_F(Stalls, NobodyPaysMoreThanAThingIsWorth) {
  const std::int64_t income = GetBaiTanGroupData()->ybret;
  offer(one(steel), 99'999'999);
  tap("我的摊位");
  tap(action);
  // Long enough for two buyers at 45 seconds each, and neither of them may take it.
  pass(100);
  EXPECT_EQ(GetBaiTanGroupData()->ybret, income);
  EXPECT_TRUE(*IsBaiTaning) << "it is still there";
}

TEST_F(Stalls, WhoHasSpentHisIngotsTodayComesAgainAndDoesntHaggle) {
  constexpr int earring = 903105;
  constexpr float secondsPerBuyer = 45;
  // Offers a new earring past the screens and returns what the buyer whispers, or an empty string
  // if he says nothing. The stall is dropped first so that only this earring is for sale, and it
  // is found as the last entry of the items, so new ids have to sort last.
  const auto offer = [](int price) {
    send(stalls::stDropTradeItem());
    alter(*player, [](PracticeCharacter& character) { give(character, {earring}); });
    stalls::stQueryAllTrade request;
    request.add_item64id(std::prev(player->character.items.end())->first);
    request.add_itemyb(price);
    send(request);
    pass(0.2f);
    const std::size_t before = chatData->msgList[chatTypes::whispered].size();
    passFrame(secondsPerBuyer);
    pass(0.2f);
    const auto& whispers = chatData->msgList[chatTypes::whispered];
    return whispers.size() > before ? whispers.back().szChatMsg : std::string();
  };
  const int worth = static_cast<int>(paidAtStalls(earring, 1));
  // Only ten ingots of the day's allowance will be left, so the earring has to be worth more than
  // that for the buyer to put it off.
  ASSERT_GT(worth, 10);
  hadFromOthers(player->character) = ingotsOfOthers - 10;
  EXPECT_THAT(offer(worth), HasSubstr("明天再来"));
  // The price is judged before the allowance: one ingot too many gets the usual haggling and not
  // the promise to come tomorrow.
  EXPECT_THAT(offer(worth + 1), HasSubstr("太贵了，" + std::to_string(worth) + "元宝我就买")) << "as on any other day";
  hadFromOthers(player->character) = 0;
  const std::int64_t before = player->character.stallIncome;
  EXPECT_EQ(offer(worth), "");
  EXPECT_EQ(player->character.stallIncome, before + worth);
}

// The blade is offered first, and then two other requests try to use it up, one taking it apart
// and one giving it to the clan. The server has to refuse both, or a good on the stall would no
// longer exist.
TEST_F(Stalls, WhatLiesOnItIsntSpentElsewhere) {
  reward(*player, {{items::dragonToothSabre}});
  pass(0.1f);
  const std::int64_t blade = one(items::dragonToothSabre).i64ItemID;
  stalls::stQueryAllTrade offer;
  offer.add_item64id(blade);
  offer.add_itemyb(1);
  send(offer);
  equipment::Decompose apart;
  apart.add_i64itemid(blade);
  send(apart);
  clan::GiveItems gift;
  clan::Portion& portion = *gift.add_items();
  portion.set_i64itemid(blade);
  portion.set_num(1);
  send(gift);
  pass(0.3f);
  EXPECT_EQ(player->character.stall.size(), 1u);
  EXPECT_TRUE(player->character.items.contains(blade));
}

TEST_F(Stalls, AGoldWeaponKeepsItsNameInTheRecords) {
  alter(*player, [](PracticeCharacter& character) {
    give(character, {items::armyBreakerSabre});
    // The newest item is the last one, and EatLevel is what makes it a gold weapon here. The log
    // has to carry it, since the check at the end looks at the logged item alone.
    std::prev(character.items.end())->second.EatLevel = 1;
  });
  stalls::stQueryAllTrade offer;
  offer.add_item64id(std::prev(player->character.items.end())->first);
  offer.add_itemyb(10);
  send(offer);
  pass(46);
  ASSERT_FALSE(GetBaiTanGroupData()->logs.empty());
  EXPECT_TRUE(CheckISGodWeapon(GetBaiTanGroupData()->logs[0].item));
}

// An empty answer about an earlier stall isn't the hero trying to open one, so the message for
// that case must not appear.
TEST_F(Stalls, WhoHadNoneIsToldNothingOfIt) {
  player->reply(stalls::PreviousStall());
  pass(0.1f);
  EXPECT_FALSE(reads("没有要上架出售的物品"));
}

TEST_F(Stalls, WhatHeMayOffer) {
  // Items that the shop buys can't be sold at stalls: it buys potions, but no horns
  constexpr int potion = 702001, summons = 703201, kingPiece = 803249;
  const auto offers = [](int baseId) { return std::ranges::count(getCanSellIemList(), baseId, &ItemRecord::dwBaseID) != 0; };
  EXPECT_TRUE(offers(steel) && offers(summons) && offers(kingPiece));
  EXPECT_FALSE(offers(potion));
  offer(one(kingPiece), 500);
  EXPECT_EQ(stallGoods().size(), 1u);
  // The change is made to the server's item. Once it reaches the client, the piece can't be sold
  // any more, and the offer already made for it has to go too.
  alter(*player, [id = one(kingPiece).i64ItemID](PracticeCharacter& character) { character.items[id]._Parm8 = 1; });
  pass(0.1f);
  EXPECT_FALSE(offers(kingPiece)) << "he has awakened it";
  EXPECT_TRUE(stallGoods().empty());
}

TEST_F(Stalls, AFullOneTakesNoMore) {
  const Items items = getCanSellIemList();
  // Nine goods are offered for eight places. The ninth is refused, and the first eight keep the
  // order in which they were offered.
  for (int i = 0; i < 9; ++i) offer(items[i], 100);
  tap("我的摊位");
  tap(action);
  pass(0.2f);
  EXPECT_TRUE(reads("8/8 摆摊中") && reads("摊位已满"));
  for (int i = 0; i < 8; ++i) EXPECT_EQ(stallGoods()[i].item.i64ItemID, items[i].i64ItemID) << "they stay in his order";
}

TEST_F(Stalls, IncomeIsTaxed) {
  struct {
    std::int64_t stored;
    int vip;
    // The tax is 8% below VIP 2 and 5% from there on, rounded up to a whole ingot: 8% of 101 is
    // 8.08, so 9 are kept and 92 paid, and a single ingot is lost entirely.
    const char *tax, *net;
  } cases[] = {{100, 1, "8(8%)", "92"}, {101, 1, "9(8%)", "92"}, {1, 1, "1(8%)", "0"}, {1280, 2, "64(5%)", "1216"}};
  for (const auto& [stored, vip, tax, net] : cases) {
    PlayerPool.getHero()->VIPLevel = vip;
    (*stallRecord)->ybret = stored;
    tap("交易记录");
    tap(action);
    EXPECT_TRUE(reads(std::string("交易税：") + tax) && reads(std::string("可获得元宝：") + net)) << stored;
    EXPECT_EQ(reads("VIP2只需缴纳5%交易税"), vip < 2);
    findScreen("BaiTan_YBGET")->close();
  }
  const std::int64_t ingots = PlayerPool.getHero()->dwZhuGold, allowed = InsuredInfo->tradelimit;
  tap(action);
  (*stallRecord)->ybret += 100;  // another player buys something while the question is open
  stallsChanged();
  // The question follows the record from 1280 to 1380, but the 100 were added on the client only.
  // What is paid is 1280 less 5%, which is 1216, and the trade limit grows by the same amount.
  EXPECT_TRUE(reads("储存元宝：1380"));
  tap(Tag("ok"));
  pass(0.2f);
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots + 1216);
  EXPECT_EQ(InsuredInfo->tradelimit, allowed + 1216);
  tap(action);
  EXPECT_TRUE(reads("没有元宝可提取"));
}

TEST_F(Stalls, AFortuneIsPaidOutInFull) {
  // Too much for a signed 32-bit number even after tax, as 92% of it is 2,760,000,000. It fails if
  // any step between the server and the hero's purse is narrower.
  constexpr std::int64_t fortune = 3'000'000'000;
  player->character.stallIncome = fortune;
  const std::int64_t ingots = hero().dwZhuGold;
  withdrawStallIncome();
  pass(0.2f);
  EXPECT_EQ(hero().dwZhuGold, ingots + fortune / 100 * (hero().VIPLevel < 2 ? 92 : 95));
}

// The button must not move when the result is empty, because the player taps the same place again
// to clear it.
TEST_F(Stalls, TheSearchStaysWhereItIsWhenNobodyIsFound) {
  const NodeRef button = shown(search);
  const Vec2 before = button->screenPoint({});
  type(words, "青龙刀");
  tap(search);
  EXPECT_TRUE(reads("暂无摊位") && !reads("私聊")) << "nobody is chosen";
  EXPECT_EQ(button->screenPoint({}), before);
}

}  // namespace
