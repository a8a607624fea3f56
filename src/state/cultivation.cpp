/*
 * Describes the features in which the hero grows, each as a Growing whose small functions find the
 * table row for a place and level and read from it what the step gives and, for most features,
 * what it costs. Some also name a hero level or a condition that opens a place. Messages about
 * gems write the levels of the gem feature and then report the change through hasGrown. The
 * requests at the end only send: they change no level themselves, so the state moves on when a
 * message from the server is handled.
 */
#include "state/cultivation.h"

#include <algorithm>

#include "base/globals.h"
#include "base/messages.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "proto/activities.pb.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "proto/logic.pb.h"
#include "proto/pet.pb.h"
#include "state/amounts.h"
#include "state/known_rows.h"
#include "state/magic_circles.h"
#include "world/after_image.h"

namespace {

// The arguments of a lookup follow the order of these columns: gemSteps(position, socket, level)
// finds one step of one socket.
const TableIndex gemSteps{mydb_gem_tbl, {"部位", "编号", "等级"}}, starSteps{mydb_shengxing_tbl, {"部位", "等级"}},
    prayerSteps{mydb_shenqifu_tbl, {"部位", "等级"}};

// Columns for each class, in the order of the classes.
using ClassColumns = const char* const[3];
// The columns are a template argument, so that gives<ofOffices> is a plain function without a
// capture and fits the same field as classAttributes. The job is used as an index unchecked and
// must be 0 to 2.
template <ClassColumns& columns>
Attributes gives(const TableRow& row, int job) {
  return getAttrsByStr(row[columns[job]]);
}
constexpr ClassColumns ofInnerPower{"战士内功属性", "法师内功属性", "道士内功属性"};
constexpr ClassColumns ofOffices{"官职属性战", "官职属性法", "官职属性道"};
constexpr ClassColumns ofPatterns{"后端属性战", "后端属性法", "后端属性道"};

// The price: gold, and either another resource ("1-4600|5-460") or a number of items, which may be of several kinds.
std::vector<Cost> starCosts(const TableRow& row) {
  static const Table mydb_ziyuanleixing_tbl{"ziyuanleixing"};  // kinds of resources
  // With "1-4600|5-460", entries[0] brings 4600 gold, and resource holds kind 5 and amount 460.
  // The second entry counts only if the row names no items.
  const Pieces entries = Split(row["消耗资源"], "|"), resource = Split(entries[1], "-");
  const Cost gold{GRT_GOLD, Split(entries[0], "-")[1].integer()};
  if (!row["消耗材料"]) {
    if (resource[0]) knowsRow(mydb_ziyuanleixing_tbl, "ziyuanleixing", resource[0]);
    return {gold, {mydb_ziyuanleixing_tbl[int(resource[0])]["物品ID"], resource[1].integer()}};
  }
  Cost items{.needed = row["需求道具数量"]};
  // Each item pushes the one before it into others: "11|12|13" leaves 13 in item, and 11 and 12 in
  // others. The test keeps a zero, such as an unset item, out of that list.
  for (const Cell item : Split(row["消耗材料"], "|"))  // the last one is shown, and where to get more of it
    if (const int before = std::exchange(items.item, item)) items.others.push_back(before);
  return {items, gold};
}

// The row of a pattern's step. The steps are the pattern's rows, up to the highest level and star that the global table allows.
TableRow patternStep(int place, int step) {
  static const TableIndex patterns{mydb_wuxingzhanwen_tbl, {"类型"}};
  // Places count from 0 but the types in the table from 1. The step is the position among the rows
  // of that type, so the order of the rows matters; a step outside them gives an empty row.
  const std::vector<TableRow>& steps = patterns.all(place + 1);
  if (step < 0 || step >= static_cast<int>(steps.size())) return {};
  const int level = steps[step]["等级"], star = steps[step]["星级"];
  // Pairs compare the level first, and the star only if the levels are equal. With a limit of
  // level 3 and star 5, level 2 with star 9 exists, but level 3 with star 6 doesn't.
  const bool exists = std::pair(level, star) <=
                      std::pair<int, int>(globalValue(Global::highestPatternLevel), globalValue(Global::highestPatternStar));
  return exists ? steps[step] : TableRow();
}

// For requests without fields: the type of the message alone says what is wanted.
template <class Request>
void ask() {
  send(Request());
}

// Serves both messages about gems, since they share the fields pos, index and lev. Position 2 and
// socket 3 are stored at 2 * 4 + 3 = 11, the place that the rules of gems take apart again. A
// position or socket out of range is dropped, as it would land on another gem's place or outside
// the levels.
template <class Message>
void takeGem(const Message& gem) {
  if (gem.pos() >= 0 && gem.pos() < gemPositions && gem.index() >= 0 && gem.index() < gemSockets)
    levelsOf(gems.rules.function)[gem.pos() * gemSockets + gem.index()] = countOf(gem.lev());
}
const On<dungeons::stPlayerGemUpdate> gemsTold{[](const dungeons::stPlayerGemUpdate& told) {
  // All gems are stored before hasGrown is called, once, so that listeners don't see half of the
  // message.
  for (const dungeons::PlayerGem& gem : told.infos()) takeGem(gem);
  hasGrown(gems.rules.function, 0);
}};
const OnRecord<equipment::AfterImageSet> imageSet{[](const equipment::AfterImageSet& told) {
  *weaponAfterImage = told.on();
  afterImageChanged();
}};
const On<dungeons::stQueryGemRet> gemRaised{[](const dungeons::stQueryGemRet& told) {
  // The clamp keeps the number within one block of messages: code 7 gives 815007, and code 1500
  // gives 815999.
  const int message = 815'000 + std::clamp(told.thecode(), 0, 999);
  // The gem is taken only on code 0, while the message is shown either way. hasGrown gets 0 on
  // success and the message's number on failure.
  if (told.thecode() == 0) takeGem(told);
  PushMsg(message);
  hasGrown(gems.rules.function, told.thecode() ? message : 0);
}};

}  // namespace

const Growing innerPower{{
    .function = features::innerPower,
    .row = [](int, int level) { return mydb_neigong_tbl[level]; },
    .gives = gives<ofInnerPower>,
    .costs =
        [](const TableRow& row) {
          return std::vector<Cost>{{GRT_GOLD, row["金币消耗"].integer()}, {GRT_NEIGONG, row["修为经验消耗"].integer()}};
        },
    .heroLevel = [](const TableRow& row) { return int(row["激活等级"]); },
    .title = "内功名称",
}};

const Growing meridians{{
    .function = features::meridians,
    .row = [](int, int level) { return mydb_jingmai_tbl[level]; },
    .gives = classAttributes,
    .costs = [](const TableRow& row) { return std::vector<Cost>{{GRT_ZHENQI, row["真气消耗"].integer()}}; },
    .title = "经脉名称",
    .boost = byEyeOf<5>,
}};

std::vector<SkillLearnt> skillsOfMeridians(int job, int steps) {
  constexpr int ofClass[] = {11100, 21000, 31000};
  // Before the first step there is no level of its own to read, so row 1 serves for 0 steps too.
  // The column must hold four levels: three for the skills that the classes share, and the last
  // for the class's own, such as 21000 for job 1.
  const Pieces levels = Split(mydb_jingmai_tbl[std::max(steps, 1)]["前端技能等级"], "|");
  return {{3001, levels[0]}, {3002, levels[1]}, {3003, levels[2]}, {ofClass[std::clamp(job, 0, 2)], levels[3]}};
}

const Growing reincarnation{{
    .function = features::reincarnation,
    .row = [](int, int level) { return mydb_zhuansheng_tbl[level]; },
    .gives = classAttributes,
    .costs =
        [](const TableRow& row) {
          return std::vector<Cost>{{GRT_EXP, row["消耗经验"].integer()}, {GRT_SOUL, row["消耗魂魄"].integer()}};
        },
    .heroLevel = [](const TableRow& row) { return int(row["人物等级"]); },
}};

const Growing officialRank{{
    .function = features::officialRanks,
    .row = [](int, int level) { return mydb_office_tbl[level + 1]; },
    .gives = gives<ofOffices>,
    .costs = [](const TableRow&) { return std::vector<Cost>(); },
}};

const Growing dragonSoul{{
    .function = features::dragonSoul,
    .row = [](int, int level) { return mydb_longhun_tbl[level]; },
    .gives = classAttributes,
    .costs = [](const TableRow& row) { return std::vector<Cost>{{GRT_LONGHUN, row["消耗龙魂值"].integer()}}; },
    .title = "名称",
}};

// Socket 0 at level 1 speaks for the whole position, whatever socket is meant.
int gemPositionOpens(int position) { return gemSteps(position, 0, 1)["解锁等级"]; }
// A place packs position and socket: place 11 is position 2, socket 3. An empty row asks for hero
// level 0, without a lookup by its missing position.
const Growing gems{{
    .function = features::gems,
    .places = gemPositions * gemSockets,
    .row = [](int place, int level) { return gemSteps(place / gemSockets, place % gemSockets, level); },
    .gives = classAttributes,
    .costs =
        [](const TableRow& row) {
          return std::vector<Cost>{{GRT_GOLD, row["消耗金币"].integer()}, {GRT_GEMRES, row["消耗精魄"].integer()}};
        },
    .heroLevel = [](const TableRow& row) { return row ? gemPositionOpens(row["部位"]) : 0; },
    .unlocked =
        [](int place) {
          constexpr int wanted = 30;  // levels that the three other sockets need together
          // For place 11, socket is 3 and first is 8, so places 8 to 10 are added up: levels 10,
          // 12 and 8 just open the core. The other sockets pass at the first test.
          const int socket = place % gemSockets, first = place - socket;
          return socket != coreSocket || gems.level(first) + gems.level(first + 1) + gems.level(first + 2) >= wanted;
        },
}};

const Growing stars{{
    .function = features::stars,
    .places = 8,
    .row = [](int place, int level) { return starSteps(place, level); },
    .gives = classAttributes,
    .costs = starCosts,
}};

const Growing luck{{
    .function = features::blessing,
    .places = 2,
    .row =
        [](int place, int level) {
          // The table holds nine rows for each place, one after the other: luck in 1 to 9, ward
          // from 10 on. Without the check, level 10 of luck would read the first row of ward.
          constexpr int levels = 9;
          return level >= 1 && level <= levels ? mydb_bless_tbl[place * levels + level] : TableRow();
        },
    .gives =
        [](const TableRow& row, int) {
          constexpr int ofWard = 10;
          return Attributes{{row.key() >= ofWard ? ATAT_WARD : ATAT_LUCK, row["幸运值"].integer()}};
        },
    .costs = [](const TableRow& row) { return std::vector<Cost>{{row["消耗物品"], row["消耗数量"].integer()}}; },
    .best = highestEver,
}};

const Growing holyPrayer{{
    .function = features::holyPrayer,
    .places = 4,
    .row = [](int place, int level) { return prayerSteps(place, level); },
    .gives = classAttributes,
    .costs = [](const TableRow& row) { return std::vector<Cost>{costOf(row["消耗道具"])}; },
    .heroLevel = [](const TableRow& row) { return row ? int(prayerSteps(row["部位"], 1)["解锁等级"]) : 0; },
    // Special places need a number of levels of the other places.
    .unlocked =
        [](int place) {
          // Whether a place is special is read from its first level, so it doesn't depend on how
          // far the place has grown.
          const auto isSpecial = [](int of) { return prayerSteps(of, 1)["是否特殊部位"] > 0; };
          int others = 0;
          for (int other = 0; other < holyPrayer.rules.places; ++other)
            if (!isSpecial(other)) others += holyPrayer.level(other);
          // The threshold stands in the row of the next step, so it can rise from step to step.
          // Special places don't count towards it; ordinary ones are open at once.
          return !isSpecial(place) || holyPrayer.next(place)["特殊部位解锁等级"] <= others;
        },
}};

const Growing battlePatterns{{
    .function = features::battlePatterns,
    .places = 6,
    .row = patternStep,
    .gives = gives<ofPatterns>,
    .costs =
        [](const TableRow& row) {
          return std::vector<Cost>{{GRT_GOLD, row["金币消耗"].integer()}, costOf(row["秘银消耗"]), costOf(row["战纹消耗"])};
        },
    .unlocked =
        [](int place) {
          // The last place never counts as unlocked, so only places 0 to 4 can be raised
          // themselves.
          constexpr int yinYang = 5;
          return place != yinYang;
        },
}};

void SendMsg_2_108() { ask<logic::GrowInnerPower>(); }
void SendMsg_19_16() { ask<about_pet_pb::GrowMeridians>(); }
void send_msg_2_116() { ask<logic::Reincarnate>(); }
void SendMsg_28_64() { ask<activities::Promotion>(); }
void SendMsg_28_65() { ask<activities::DailySalary>(); }
void send_msg_2_166() { ask<logic::GrowDragonSoul>(); }
void send_msg_2_168() { ask<logic::ExchangeDragonSoul>(); }
// Takes position and socket apart, not the combined place of gems: place 11 is sent as 2 and 3.
void sendQueryGem(int position, int socket) {
  dungeons::stQueryGem query;
  query.set_pos(position);
  query.set_index(socket);
  send(query);
}
void send_msg_3_107(int position) {
  equipment::StarUp up;
  up.set_position(position);
  send(up);
}
// weaponAfterImage stays as it is until imageSet hears from the server.
void send_msg_3_109(bool on) {
  equipment::AfterImage image;
  image.set_on(on);
  send(image);
}
void sendHolyWish(int position) {
  activities::stHolyWishUP wish;
  wish.set_hwpos(position);
  send(wish);
}
// The type is the place plus one, as in patternStep.
void sendGlyphUpgrade(int type) {
  dungeons::stSEGlyphUpgrade upgrade;
  upgrade.set_ntype(type);
  send(upgrade);
}
// Returns what send gives, so that the caller can follow the request. The track is one above the
// place of luck: place 0 is track 1.
Sent send_msg_20_36(int level, int track) {
  dungeons::Bless bless;
  bless.set_level(level);
  bless.set_track(track);
  return send(bless);
}
