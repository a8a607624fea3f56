// The relations of the hero's guild to others, and its warehouse.
#include "screens/guilds.h"
#include "base/messages.h"
#include "base/red_dots.h"
#include "base/server_clock.h"
#include "client.h"
#include "engine/list.h"
#include "engine/pages.h"
#include "player.h"
#include "proto/clan.pb.h"
#include "proto/guild.pb.h"
#include "state/diplomacy.h"
#include "state/guild.h"
#include "state/guild_applicants.h"
#include "state/guild_warehouse.h"
#include "world/roles.h"

namespace {

constexpr Tag yes = "yes", no = "no", box = "silence";

class Guilds : public Client {
 protected:
  Guilds() { enterPracticeWorld(); }

  // Looks through the pages that the client has received. A guild that isn't on any of them counts
  // as normal, just like one without a relation.
  static GuildRelation relationTo(std::string_view name) {
    for (const auto& [page, guilds] : ClanDiplomacyInfo->pages)
      for (const ClanDiplomacyEntry& guild : guilds)
        if (guild.sClanName == name) return guild.nStatus;
    return GuildRelation::NORMAL;
  }
};

TEST_F(Guilds, AreMarkedAsEnemiesFoughtAndForgiven) {
  PushUI(UI_ClanDiplomacy());
  pass(0.2f);
  EXPECT_TRUE(reads("今日剩余宣战次数：3"));
  EXPECT_FALSE(withWords("设为敌对", *rowOf("九州盟"))) << "there is a war with them";
  // About 70 minutes of the war are left. Two values are accepted because a minute may end while
  // the page opens.
  EXPECT_TRUE(reads("01:09:", *rowOf("九州盟")) || reads("01:10:", *rowOf("九州盟")));

  tapIn("凌霄殿", "设为敌对");
  EXPECT_TRUE(reads("是否将凌霄殿设为敌对行会"));
  // He ticks the box but says no, so his wish not to be asked doesn't count and the same question
  // comes again. Only with the yes further down does it hold for the next guild.
  tap(box);
  tap(no);
  EXPECT_EQ(relationTo("凌霄殿"), GuildRelation::NORMAL);
  tapIn("凌霄殿", "设为敌对");
  tap(box);
  tap(yes);
  pass(0.1f);
  EXPECT_EQ(relationTo("凌霄殿"), GuildRelation::AGAINST);
  tapIn("沧浪亭", "设为敌对");
  EXPECT_EQ(relationTo("沧浪亭"), GuildRelation::AGAINST) << "he has said not to be asked again";
  tapIn("凌霄殿", "解除敌对");
  EXPECT_TRUE(reads("是否解除对凌霄殿的敌对状态？")) << "that is another question";
  tap(yes);
  pass(0.1f);
  EXPECT_EQ(relationTo("凌霄殿"), GuildRelation::NORMAL);

  tap("宣  战");
  pass(0.2f);
  EXPECT_TRUE(reads("后\n可进行宣战", *rowOf("烟雨楼"))) << "not so soon again";
  // He has forgiven this guild, so it is missing among the hostile ones.
  EXPECT_FALSE(reads("凌霄殿"));
}

TEST_F(Guilds, TheirOwnIsNoEnemy) {
  PushUI(UI_ClanDiplomacy());
  pass(0.2f);
  EXPECT_TRUE(withWords("设为敌对", *rowOf("凌霄殿")));
  // The hero is moved into a guild from the list, which turns its row into that of his own guild.
  for (const ClanDiplomacyEntry& guild : ClanDiplomacyInfo->pages[0])
    if (guild.sClanName == "凌霄殿") PlayerPool.getHero()->ClanID = guild.nClanID;
  diplomacyChanged();
  EXPECT_FALSE(withWords("设为敌对", *rowOf("凌霄殿")));
}

TEST_F(Guilds, OnlyTheMasterOfAStrongGuildGoesToWar) {
  // The first case has the level but not the rank, and the second the rank but not the level. The
  // third meets both and gets the question about going to war.
  struct {
    int rank, level;
    const char* answer;
  } cases[] = {{guildPower::viceLeader, 5, "您不是会长，没有权限这么做"},
               {guildPower::leader, 1, "行会等级达到2级才可对其他行会进行宣战"},
               {guildPower::leader, 2, "击杀该行会成员将不再增加角色PK值"}};
  PushUI(UI_ClanDiplomacy(hostileGuilds));
  pass(0.2f);
  for (const auto& [rank, level, answer] : cases) {
    guildDetail->btClanPower = rank;
    guildDetail->dwLevel = level;
    tapIn("问剑山庄", "宣战");
    EXPECT_TRUE(reads(answer)) << rank << ' ' << level;
  }
}

TEST_F(Guilds, APageIsThereWhenThePlayerTurnsToIt) {
  PushUI(UI_ClanDiplomacy());
  pass(0.2f);
  Pages& pages = *shown("guilds")->find<Pages>("guilds");
  EXPECT_EQ(pages.count(), 3) << "fourteen guilds";
  // Pages count from 0, so the second one has been loaded while the first is still shown.
  EXPECT_TRUE(ClanDiplomacyInfo->pages.contains(1)) << "he sees it while he turns";
  pages.turnTo(1);
  pass(0.5f);
  EXPECT_TRUE(reads("醉花阴"));
  pages.turnTo(2);
  pass(0.5f);
  EXPECT_TRUE(reads("桃花源"));
}

TEST_F(Guilds, AWarsReportCanBeReadToTheEnd) {
  PushUI(UI_ClanDiplomacy(presentWar));
  pass(0.2f);
  EXPECT_TRUE(reads("会   长：\t醉卧长安") && reads("杀敌数：\t27") && reads("战争结束时间："));
  // 4300 seconds are a little over 71 minutes, more than the 70 the war still has.
  server.set(server.clock() + 4300);
  pass(1.5f);
  EXPECT_FALSE(hasRedDot("UI_ClanDiplomacy"));
  EXPECT_TRUE(reads("杀敌数：\t27") && reads("00:00")) << "he sees how it ended";
  // The report of a finished war stays as long as he is looking at it. After turning to another
  // page and back it is gone.
  tap("宣  战");
  tap("战事热点");
  pass(0.2f);
  EXPECT_TRUE(reads("本行会当前没有战事"));
}

TEST_F(Guilds, AWarIsKnownWhoeverHasDeclaredIt) {
  server.set(server.clock() + 4300);  // the first war is over
  pass(1.5f);
  PushUI(UI_ClanDiplomacy(presentWar));
  pass(0.2f);
  ASSERT_TRUE(reads("本行会当前没有战事"));
  // A guild with which there was neither war nor enmity, so the war must become known from the
  // declaration alone.
  constexpr int strangers = 103;
  clan::SetRelation declaration;
  declaration.set_nclanid(strangers);
  declaration.set_state(static_cast<int>(GuildRelation::FIGHT));
  send(declaration);  // the other guild wasn't marked as hostile before
  pass(0.5f);
  EXPECT_TRUE(hasRedDot("UI_ClanDiplomacy"));
  EXPECT_TRUE(reads("行   会：\t凌霄殿"));
}

TEST_F(Guilds, AWarBeginsWhenTheServerSaysSo) {
  PushUI(UI_ClanDiplomacy(hostileGuilds));
  pass(0.2f);
  clan::Relation told;
  // The same message is sent twice, first with an error. The refused one must leave the row as it
  // was, although it names a war and its end.
  told.set_err(1);
  told.set_clanid(102);
  told.set_type(static_cast<int>(GuildRelation::FIGHT));
  // 7230 seconds are two hours and half a minute, so the row shows 02:00 whatever time the test
  // itself takes.
  told.set_ntimes(server.time() + 7230);
  player->reply(told);
  pass(0.1f);
  EXPECT_TRUE(reads("敌对", *rowOf("问剑山庄"))) << "it was refused";
  told.clear_err();
  player->reply(told);
  pass(0.1f);
  EXPECT_TRUE(reads("交战中", *rowOf("问剑山庄")) && reads("02:00:", *rowOf("问剑山庄")));
}

TEST_F(Guilds, TheListOfAllKnowsThatAWarIsOver) {
  PushUI(UI_ClanDiplomacy());
  pass(0.2f);
  EXPECT_TRUE(reads("交战中", *rowOf("九州盟")));
  server.set(server.clock() + 4300);
  pass(1.2f);
  // After the war they are enemies still, not neutral: the button offers to end the hostility.
  EXPECT_TRUE(reads("解除敌对", *rowOf("九州盟")));
}

class GuildStore : public Guilds {
 protected:
  static constexpr Tag bagGrid = "give items", storeGrid = "take items", give = "give", giveCover = "give cover", all = "all",
                       sortButton = "sort";
  // Counts pieces, not stacks: a stack of 320 adds 320.
  static int stored(int baseId) {
    int count = 0;
    for (const ItemRecord& item : *guildWarehouse) count += item.dwBaseID == baseId ? item.dwCount : 0;
    return count;
  }
  static int held(int baseId) { return PackageInfo.getBagItemNumNotInBaiTan(baseId); }
  // Scrolls to the cell before tapping it, since one further down may lie outside the visible
  // part, and leaves a moment before and after.
  void tapCell(Tag grid, int index) {
    List& list = *shown(grid)->find<List>(grid);
    list.toRow(index);
    pass(0.05f);
    tap(*list.at(index));
    pass(0.05f);
  }
  // Finds an item's cell in the bag grid by sorting the items that can be given as the grid does,
  // by type and then by id. An item that isn't there yields the number of items, a cell past the
  // last one.
  int placeOf(int baseId) {
    Items items = getBagGuildContributeList();
    std::ranges::stable_sort(items, {},
                             [](const ItemRecord& item) { return std::pair(typeOrder(item.dwBaseID), item.dwBaseID); });
    return static_cast<int>(std::ranges::find(items, baseId, &ItemRecord::dwBaseID) - items.begin());
  }
};

TEST_F(GuildStore, PartOfAStackIsGivenAndTakenBack) {
  constexpr int stone = 801001;
  PushUI(UI_GuildRepository());
  pass(0.2f);
  EXPECT_TRUE(reads("仓库容量 12/100"));
  const int before = held(stone), inStore = stored(stone);
  tapCell(bagGrid, placeOf(stone));
  ASSERT_TRUE(isOpen("GuildRepositorySetNum"));
  EXPECT_TRUE(reads("会长和副会长捐献时不增加个人贡献"));
  // The choice starts at one piece, so a single plus makes it two.
  tap(Tag("plus"));
  tap(yes);
  pass(0.2f);
  EXPECT_EQ(held(stone), before - 2);
  EXPECT_EQ(stored(stone), inStore + 2);

  tapCell(storeGrid, 4);
  EXPECT_TRUE(reads("会长和副会长提取时不消耗个人贡献"));
  // The master's name is no longer the hero's, so the open window has to turn from the leader's
  // note to the price in contribution.
  guildDetail->szMasterName = "";
  guildChanged();
  EXPECT_TRUE(reads("共有粗炼石*320") && reads("消耗个人贡献：2"));
  tap(yes);
  pass(0.2f);
  // Two were given and one was taken back.
  EXPECT_EQ(held(stone), before - 1);

  tapCell(storeGrid, 4);  // while the player chooses, others take pieces of the same stack
  // Three taps raise the choice from 1 to 4.
  for (int taps = 0; taps < 3; ++taps) tap(Tag("plus"));
  // One piece of the 320 has been taken, which leaves a stack of 319 to be found by its count.
  const ItemRecord stack = *std::ranges::find(*guildWarehouse, 319, &ItemRecord::dwCount);
  const auto takeElsewhere = [stack](int count) {
    ItemRecord portion = stack;
    portion.dwCount = count;
    // The request is sent past the window, which stays open as it would if another member had
    // taken the pieces.
    Send_6_60_Msg({portion});
    pass(0.2f);
  };
  // 319 - 300 = 19 are left, and the choice of 4 still fits. Once 17 more are gone only 2 remain,
  // so the choice is cut to 2. When the last ones go, the window closes.
  takeElsewhere(300);
  EXPECT_TRUE(reads("4/19"));
  takeElsewhere(17);
  EXPECT_TRUE(reads("2/2"));
  takeElsewhere(2);
  EXPECT_FALSE(isOpen("GuildRepositorySetNum"));
}

TEST_F(GuildStore, ManyItemsAreGivenAtOnce) {
  PushUI(UI_GuildRepository());
  pass(0.2f);
  const auto offered = getBagGuildContributeList().size(), inStore = guildWarehouse->size();
  // The first tap on this button only starts the marking. Once something is marked, the next one
  // asks whether to give it.
  tap(give);
  EXPECT_FALSE(shown(give)->touchable()) << "nothing is marked yet";
  tapCell(bagGrid, 0);
  tapCell(bagGrid, 1);
  // A second tap on a marked cell takes the mark away, so one of the two remains.
  tapCell(bagGrid, 0);
  EXPECT_TRUE(reads("已选择1/" + std::to_string(offered)));
  tap(all);
  EXPECT_TRUE(reads("已选择" + std::to_string(offered) + "/"));
  // With everything marked, the same button clears the marks.
  tap(all);
  tapCell(bagGrid, 0);
  tapCell(bagGrid, 1);
  tap(give);
  EXPECT_TRUE(reads("可增加个人贡献：") && reads("勾选的物品总数：2"));
  EXPECT_TRUE(reads("会长和副会长捐献时不增加个人贡献")) << "he leads it";
  tap(yes);
  pass(0.2f);
  EXPECT_EQ(getBagGuildContributeList().size(), offered - 2);
  EXPECT_EQ(guildWarehouse->size(), inStore + 2);
  // Giving also ends the marking, so the cover that goes with it has disappeared.
  EXPECT_FALSE(shows(giveCover));

  tap(give);
  tap(giveCover);
  // Two taps a second apart aren't a double tap. The third follows the second at once, and that
  // pair ends the marking.
  pass(1);
  tap(giveCover);
  EXPECT_TRUE(shows(giveCover)) << "that were two taps";
  tap(giveCover);
  EXPECT_FALSE(shows(giveCover));
}

TEST_F(GuildStore, OfManyItemsAsManyAreGivenAsFindRoom) {
  constexpr int capacity = 100, free = 3;
  // The character's own store is filled to 97 with copies of its first item before the page opens,
  // which leaves room for three.
  std::vector<ItemRecord>& store = player->character.guildStore;
  while (store.size() < capacity - free) store.push_back(store.front());
  PushUI(UI_GuildRepository());
  pass(0.2f);
  const auto offered = getBagGuildContributeList().size();
  ASSERT_GT(offered, free);
  // Starts the marking, marks everything, asks to give and confirms.
  for (const Tag button : {give, all, give, yes}) tap(button);
  pass(0.2f);
  EXPECT_EQ(store.size(), capacity);
  // Three items have found room and the rest has stayed in the bag, with a message that the
  // warehouse is full.
  EXPECT_EQ(getBagGuildContributeList().size(), offered - free);
  EXPECT_TRUE(reads("仓库已满，请先清理仓库", G_MsgLayer()));
}

TEST_F(GuildStore, ManyItemsGoWithoutAQuestionOnceHeHasSaidSo) {
  constexpr Tag take = "take";
  // Taps a button and tells whether the question came up.
  const auto asks = [this](Tag button) {
    tap(button);
    pass(0.2f);
    return isOpen("GuildRepositorySure");
  };
  constexpr int stone = 801001;
  PushUI(UI_GuildRepository());
  pass(0.2f);
  tap(give);
  tapCell(bagGrid, placeOf(stone));
  EXPECT_TRUE(asks(give));
  // The whole stack is marked, so the sum is the number of pieces times the contribution for one.
  EXPECT_TRUE(reads("可增加个人贡献：" + std::to_string(held(stone) * contributionFor(stone))));
  // As he says no, the ticked box is forgotten and the question returns. Ticked with a yes, it
  // holds for giving but not for taking.
  tap(box);
  tap(no);
  EXPECT_TRUE(asks(give)) << "he has said no";
  tap(box);
  tap(yes);
  pass(0.5f);
  EXPECT_EQ(held(stone), 0);
  tap(give);
  tapCell(bagGrid, 0);
  EXPECT_FALSE(asks(give));
  tap(take);
  EXPECT_FALSE(shows(sortButton)) << "what he marks stays where it is";
  tapCell(storeGrid, 0);
  EXPECT_TRUE(asks(take)) << "that is another question";
}

TEST_F(GuildStore, NothingIsGivenOnceOneOfTheItemsHasGone) {
  PushUI(UI_GuildRepository());
  pass(0.2f);
  // In bag order the first item is the one in cell 0, which is marked below.
  const ItemRecord first = inBagOrder(getBagGuildContributeList()).front();
  tap(give);
  tapCell(bagGrid, 0);
  tapCell(bagGrid, 1);
  tap(give);
  // One of the two marked items leaves the bag while the question is open.
  Send_6_55_Msg({first});
  pass(0.3f);
  // Counted after that item has gone: the second one is still there and must not be given on its
  // own.
  const auto left = getBagGuildContributeList().size();
  tap(yes);
  pass(0.3f);
  EXPECT_TRUE(reads("物品已发生变更，请刷新后重新选择！"));
  EXPECT_FALSE(shows(giveCover));
  EXPECT_EQ(getBagGuildContributeList().size(), left);
}

TEST_F(GuildStore, OfAStackThatShrinksBehindTheQuestionHeTakesTheRest) {
  constexpr int stone = 801001, rest = 5;
  constexpr Tag take = "take";
  PushUI(UI_GuildRepository());
  pass(0.2f);
  tap(take);
  tapCell(storeGrid, 4);
  tap(take);
  ItemRecord others = *std::ranges::find(*guildWarehouse, 320, &ItemRecord::dwCount);
  // 315 of the 320 pieces go to others, which leaves 5 of the stack that was marked whole.
  others.dwCount -= rest;
  Send_6_60_Msg({others});
  pass(0.3f);
  const int before = held(stone);
  tap(yes);
  pass(0.3f);
  EXPECT_EQ(held(stone), before + rest);
}

TEST_F(GuildStore, HeTakesWhatAFasterMemberHasLeft) {
  constexpr Tag take = "take";
  // Opens the question, lets another member take the first item of the store and then says yes.
  // Tells whether the hero hears that the items have changed.
  const auto confirmAfterHim = [&] {
    const ItemRecord first = inBagOrder(*guildWarehouse).front();
    tap(take);
    Send_6_60_Msg({first});
    pass(0.3f);
    tap(yes);
    pass(0.3f);
    return reads("物品已发生变更，请刷新后重新选择！");
  };
  PushUI(UI_GuildRepository());
  pass(0.2f);
  const auto before = guildWarehouse->size();
  tap(take);
  tapCell(storeGrid, 0);
  tapCell(storeGrid, 1);
  EXPECT_FALSE(confirmAfterHim());
  // One item went to the other member and one to the hero. Taking does what is still possible, so
  // the loss of one item doesn't stop it.
  EXPECT_EQ(guildWarehouse->size(), before - 2);
  // The first two cells have stayed empty, so the first item of the store is now in cell 2. It is
  // the only one marked, and nothing is left once it is gone.
  tapCell(storeGrid, 2);
  EXPECT_TRUE(confirmAfterHim()) << "nothing is left";
}

TEST_F(GuildStore, OfAStackThatShrinksBehindTheQuestionHeGivesTheRest) {
  constexpr int stone = 801001, rest = 5;
  PushUI(UI_GuildRepository());
  pass(0.2f);
  tap(give);
  tapCell(bagGrid, placeOf(stone));
  tap(give);
  const Items bag = PackageInfo.getBagList();
  ItemRecord others = *std::ranges::find(bag, stone, &ItemRecord::dwBaseID);
  others.dwCount -= rest;
  Send_6_55_Msg({others});
  pass(0.3f);
  // The rest must be exactly what the hero holds, so this also makes sure that there was no second
  // stack.
  ASSERT_EQ(held(stone), rest);
  tap(yes);
  pass(0.3f);
  EXPECT_EQ(held(stone), 0);
}

TEST_F(GuildStore, ItemsKeepTheirCellsUntilTheyAreSorted) {
  PushUI(UI_GuildRepository());
  pass(0.2f);
  List& grid = *shown(storeGrid)->find<List>(storeGrid);
  const auto isEmpty = [&](int cell) { return !grid.at(cell)->find("icon")->visible(); };
  // Twelve stacks fill the first twelve cells. Taking one must leave a hole at its place and not
  // shift the ones behind it.
  Send_6_60_Msg({(*guildWarehouse)[9]});  // a member takes a stack out of the first line
  pass(0.2f);
  int gap = 0;
  while (gap < 12 && !isEmpty(gap)) ++gap;
  // If the others had moved up, the empty cell would be the last of the twelve, number 11.
  EXPECT_LT(gap, 11) << "the others have moved";
  tap(sortButton);
  pass(0.2f);
  EXPECT_FALSE(isEmpty(gap));
  // Sorting closes the hole, so the empty cell is now at the end.
  EXPECT_TRUE(isEmpty(11));
  EXPECT_TRUE(reads("冷却（20秒）"));
  findScreen("GuildRepository")->close();
  // The wait goes on while the page is closed: 20 - 8 leaves 12 seconds, or 11 if one has just
  // ended.
  pass(8);
  PushUI(UI_GuildRepository());
  EXPECT_TRUE(reads("冷却（12秒）") || reads("冷却（11秒）"));
  pass(12.5f);
  EXPECT_TRUE(shown(sortButton)->touchable() && reads("整理"));
}

TEST_F(Guilds, MayTakeAnotherNameWhileHeLooks) {
  PushUI(UI_guildHallPanel());
  PlayerPool.getHero()->szClanName = "新月楼";
  heroChanged();
  EXPECT_TRUE(reads("新月楼", *findScreen("guildHallPanel")->root()));
}

TEST_F(Guilds, WhoeverIsThrownOutSeesNothingOfTheirsAnyMore) {
  PushUI(UI_guildHallPanel());
  PushUI(UI_guildAppPanel());
  PushUI(UI_GuildRepository());
  // Makes him leader first, so that the fall to a plain member below is a change and not what he
  // was anyway.
  guildDetail->btClanPower = guildPower::leader;
  pass(0.2f);
  EXPECT_FALSE(ClanDiplomacyInfo->info.empty());
  // Without a guild id he belongs to none, and whatever the client keeps of theirs has to go.
  PlayerPool.getHero()->ClanID = 0;
  heroChanged();
  EXPECT_TRUE(ClanDiplomacyInfo->info.empty()) << "their war isn't his";
  for (const char* screen : {"guildHallPanel", "guildAppPanel", "GuildRepository"}) EXPECT_FALSE(isOpen(screen)) << screen;
  EXPECT_EQ(guildHall_getGuildDetail().btClanPower, guildPower::member);
  EXPECT_TRUE(guildApplicants->empty());
}

TEST_F(GuildStore, ALeaverIsAskedNothingMoreInTheirName) {
  // A page, the question that stands over it, and the steps that lead from one to the other.
  const struct {
    const char *page, *question;
    std::function<void()> leadTo;
  } cases[] = {{"ClanDiplomacy", "CommonTipBox4", [this] { tapIn("凌霄殿", "设为敌对"); }},
               {"GuildRepository", "GuildRepositorySetNum", [this] { tapCell(bagGrid, placeOf(801001)); }},
               {"GuildRepository", "equipMain", [this] { tapCell(storeGrid, 0); }},
               {"GuildRepository", "GuildRepositorySure",
                [this] {
                  tap(give);
                  tap(all);
                  tap(give);
                }},
               {"GuildBossPage", "GuildBossTips", [] { PushUI(findScreen("GuildBossTips")->openSample()); }}};
  for (const auto& [page, question, leadTo] : cases) {
    SCOPED_TRACE(question);
    PushUI(findScreen(page)->openSample());
    pass(0.3f);
    leadTo();
    ASSERT_TRUE(isOpen(question));
    // Keeps the guild's id while he is out of it, to take him back in for the next case.
    const int guild = std::exchange(PlayerPool.getHero()->ClanID, 0);
    heroChanged();
    EXPECT_FALSE(isOpen(question) || isOpen(page));
    PlayerPool.getHero()->ClanID = guild;
    heroChanged();
    // Leaving has reset his rank, and the next case needs the leader again, by rank as well as by
    // name.
    guildDetail->btClanPower = guildPower::leader;
    guildDetail->szMasterName = PlayerPool.getHero()->fullname;
  }
}

TEST_F(Guilds, ShowTheirMembersAsTheyAreByNow) {
  int asked = 0;
  // The nth request is answered with n members, so the name that has newly appeared tells which
  // answer the page shows.
  player->on<clan::QueryMembers>([&asked](const clan::QueryMembers&) {
    ++asked;
    guild::Members told;
    for (int i = 0; i < asked; ++i) told.add_members()->set_szname("m" + std::to_string(i));
    player->reply(told);
  });
  PushUI(UI_guildHallPanel());
  pass(0.2f);
  EXPECT_TRUE(reads("m0") && !reads("m1"));
  // An answered application and a change of rank each make the client ask again. With the first
  // opening that makes three requests and no more.
  player->reply(guild::Applicants());  // the applicant has been accepted
  pass(0.2f);
  EXPECT_TRUE(reads("m1"));
  guild::GuildDetail risen;
  risen.set_btclanpower(guildPower::elder);
  player->reply(risen);
  pass(0.2f);
  EXPECT_TRUE(reads("m2"));
  EXPECT_EQ(asked, 3);
}

TEST_F(Guilds, ShowTheirMembersHoweverLateTheyAreTold) {
  std::function<void()> answer;
  player->on<clan::QueryMembers>([&](const clan::QueryMembers&) {
    // The answer is kept back until the test calls it.
    answer = player->later([] {
      guild::Members told;
      told.add_members()->set_szname("m0");
      player->reply(told);
    });
  });
  // The old list is emptied, so that the name can only come from the late answer.
  guildMembers->clear();
  PushUI(UI_guildHallPanel());
  pass(5.2f);  // the client has stopped waiting
  ASSERT_TRUE(answer);
  answer();
  pass(0.2f);
  EXPECT_TRUE(reads("m0"));
}

TEST_F(Guilds, HaveTheirNewMemberOnTheListThatWasOnItsWayWhenHeJoined) {
  int asked = 0;
  std::function<void()> answer;
  player->on<clan::QueryMembers>([&](const clan::QueryMembers&) {
    ++asked;
    answer = player->later([] { player->reply(guild::Members()); });
  });
  PushUI(UI_guildHallPanel());
  pass(0.2f);
  // The applicants change while the first request is still open. The client doesn't ask twice at
  // once but remembers to ask again.
  player->reply(guild::Applicants());
  pass(0.2f);
  EXPECT_EQ(asked, 1);
  answer();
  pass(0.2f);
  // The list that was on its way may lack the new member, so its arrival leads to the second
  // request. After that one is answered there is no reason for a third.
  EXPECT_EQ(asked, 2);
  answer();
  pass(0.2f);
  EXPECT_EQ(asked, 2);
}

TEST_F(Guilds, TheirLeadersAnswerWhoWantsToJoin) {
  constexpr int icon = 9563;
  // The icon is there because somebody is waiting. It has to disappear with the last applicant.
  tap(icon);
  const auto waiting = guildApplicants->size();
  // After the first tap the next applicant moves up under the finger, and only one may be
  // accepted.
  doubleTap("accept");
  pass(0.5f);
  EXPECT_EQ(guildApplicants->size(), waiting - 1) << "the second tap isn't meant for who has moved up";
  tapIn("红袖添香", "拒绝");
  EXPECT_FALSE(reads("红袖添香", G_UILayer()));
  // Somebody joins the list right before the button for all is touched. That touch was meant for
  // the shorter list and must not take effect, while a later tap does.
  guildApplicants->push_back({.onlyid = 999, .name = "m1"});
  guildApplicantsChanged();
  const NodeRef all = shown("accept all");
  touch(all->screenPoint(all->centre()));
  pass(0.2f);
  EXPECT_GT(guildApplicants->size(), 1u) << "nor does it take in who has just asked";
  tap("全部同意");
  pass(0.2f);
  EXPECT_TRUE(reads("暂时没有人申请加入行会"));
  EXPECT_FALSE(shows(icon));
  const auto isMember = [](std::string_view name) { return std::ranges::count(*guildMembers, name, &GuildMember::name) > 0; };
  // Those who were accepted are now among the members, and the one who was refused isn't.
  EXPECT_TRUE(isMember("一剑霜寒"));
  EXPECT_TRUE(isMember("小桥流水"));
  EXPECT_FALSE(isMember("红袖添香"));
}

TEST_F(Guilds, WhoHasLostTheLeadWhileHeWasAskedIsToldSo) {
  PushUI(UI_ClanDiplomacy());
  pass(0.2f);
  tapIn("凌霄殿", "设为敌对");
  // He loses his rank between the question and the answer, so the right has to be checked again at
  // the yes.
  guildDetail->btClanPower = guildPower::member;
  guildChanged();
  tap(yes);
  pass(0.2f);
  EXPECT_TRUE(reads("您不是会长，没有权限这么做"));
  EXPECT_EQ(relationTo("凌霄殿"), GuildRelation::NORMAL);

  PushUI(findScreen("GuildBossTips")->openSample());
  // This window is meant for the guild's master and closes as soon as the master is somebody else.
  guildDetail->szMasterName = "";
  guildChanged();
  EXPECT_FALSE(isOpen("GuildBossTips"));
}

TEST_F(GuildStore, APieceOfEquipmentNeitherCostsNorBringsItsLeaderContribution) {
  PushUI(UI_GuildRepository());
  pass(0.2f);
  const std::int64_t before = guildDetail->contribution;
  // In bag order the first item is the one in cell 0, and the test relies on it being a piece of
  // equipment.
  const ItemRecord piece = inBagOrder(*guildWarehouse).front();
  ASSERT_TRUE(mydb_item_equip_tbl.has(piece.dwBaseID));
  const int had = held(piece.dwBaseID);
  tapCell(storeGrid, 0);
  // Equipment opens its own description with a button for taking it, instead of the window that
  // asks for a number.
  tap("提取");
  pass(0.5f);
  EXPECT_EQ(held(piece.dwBaseID), had + 1);
  tapCell(bagGrid, placeOf(piece.dwBaseID));
  tap("捐献");
  pass(0.2f);
  EXPECT_EQ(held(piece.dwBaseID), had);
  // Compared after the piece has been taken out and given back, with the hero as the guild's
  // leader.
  EXPECT_EQ(guildDetail->contribution, before);
}

TEST_F(GuildStore, WhatAnotherHasTakenMeanwhileIsToldToBeGone) {
  PushUI(UI_GuildRepository());
  pass(0.2f);
  tapCell(storeGrid, 0);
  ASSERT_TRUE(isOpen("equipMain"));
  // The store is emptied behind the open description, so its button refers to an item that no
  // longer exists.
  guildWarehouse->clear();
  guildWarehouseChanged();
  tap("提取");
  EXPECT_TRUE(reads("物品已发生变更"));
}

}  // namespace
