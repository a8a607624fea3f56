/*
 * Keeps track of the inscription slots that a hero has unlocked and of the item that sits in each.
 * Three requests change them: unlocking a group of slots for experience or items, putting an item
 * in or taking it out, and pouring energy into an item that is in a slot. An item in a slot lives
 * in character.inscribed under the slot's row and not among character.items, so embedding moves
 * the record between the two maps. Each request ends in answer(), which sends the refusal code and
 * the slots concerned.
 */
#include "state/inscriptions.h"

#include <algorithm>

#include "practice/belongings.h"
#include "practice/growing.h"
#include "practice/player.h"
#include "proto/equipment.pb.h"
#include "state/amounts.h"

namespace {

class Scribe {
 public:
  explicit Scribe(Player& player) : player(player), character(player.character), kept(character.grown["inscriptions"]) {
    // begin() fills the record, so a veteran gets these slots only while nothing is kept.
    if (kept.empty() && character.veteran) begin();
    std::vector<int> all;
    for (const auto& [row, unlocked] : kept) all.push_back(row);
    answer(InscriptionAct{}, all);
  }

  // Unlocks what is still locked of one group, all or nothing: a single slot above the hero's
  // level refuses the request before anything is charged.
  void unlock(const equipment::stUnlockInscription& request) {
    std::vector<int> rows;
    std::int64_t price = 0;
    int brush = 0, brushes = 0;
    for (const TableRow& slot : slotsOf(request.pageindex())) {
      if (slot["孔位编组"] != request.holegroupindex() || kept.contains(slot.key())) continue;
      if (slot["解锁孔位所需角色等级"] > character.level) return answer(InscriptionAct::unlocked, {}, Refusal::notPossible);
      rows.push_back(slot.key());
      price = sumOf(price, slot["解锁孔位所需经验"]);
      const Cost cost = costOf(slot["解锁孔位所需道具"]);
      // The charge names one kind of item, that of the last slot, for the whole group: three slots
      // at 2 each cost 6 of it.
      brush = cost.item;
      brushes += static_cast<int>(cost.needed);
    }
    const Stack cost = request.type() == 2 ? Stack{brush, brushes} : Stack{GRT_EXP, price};
    if (rows.empty()) return answer(InscriptionAct::unlocked, {}, Refusal::alreadyHad);
    if (const Refusal refusal = charge(player, {cost}); refusal != Refusal::none)
      return answer(InscriptionAct::unlocked, {}, refusal);
    for (const int row : rows) kept[row] = 1;
    answer(InscriptionAct::unlocked, rows);
    reward(player, {{GRT_EXP, 0}});  // the hero's next level may have waited for this page
  }

  void embed(const equipment::stEmbedInscription& request) {
    const int row = request.index();
    const auto item = character.items.find(request.itemi64id());
    if (!kept.contains(row) || (request.actiontype() == 0 && item == character.items.end()))
      return answer(InscriptionAct::embedded, {}, Refusal::notPossible);
    const std::map<int, ItemRecord> before = character.inscribed;
    const Refusal refusal = trade(player, [&](PracticeCharacter&) {
      if (const auto held = character.inscribed.extract(row)) character.items[held.mapped().i64ItemID] = held.mapped();
      if (request.actiontype() == 0) character.inscribed[row] = character.items.extract(item).mapped();
      return Refusal::none;
    });
    // trade() can refuse after the act has changed the slots, so they are put back from the copy.
    if (refusal != Refusal::none) character.inscribed = before;
    answer(InscriptionAct::embedded, {row}, refusal);
  }

  void enhance(const equipment::EnhanceInscription& request) {
    const auto held = character.inscribed.find(request.index());
    if (held == character.inscribed.end()) return answer(InscriptionAct::enhanced, {}, Refusal::notThere);
    alter(player, [&item = held->second, all = request.mode() == 1](PracticeCharacter& character) {
      std::int64_t& pool = character.resources[energyPool(item)];
      for (bool more = true; more && !isFullyEnhanced(item);) {
        // _Parm4 is the energy poured towards the next step and _Parm5 the steps reached. With a
        // pool of 100, 30 poured and 100 needed, 70 go in, the step rises and 30 remain. If the
        // next step needs 150, mode 1 pours these 30 too and stops, as the step didn't rise.
        const auto poured = std::min<std::int64_t>(pool, energyNeeded(item) - item._Parm4);
        pool -= poured;
        item._Parm4 += static_cast<int>(poured);
        const bool risen = item._Parm4 >= energyNeeded(item);
        if (risen) {
          item._Parm4 = 0;
          ++item._Parm5;
        }
        more = all && risen;
      }
    });
    answer(InscriptionAct::enhanced, {request.index()});
  }

 private:
  // Gives a veteran the first page, without its last group, and fills most of its slots.
  void begin() {
    constexpr int first = 1, lastGroup = 6;
    for (const TableRow& slot : slotsOf(first)) {
      if (slot["孔位编组"] == lastGroup) continue;
      const int row = slot.key();
      kept[row] = 1;
      const SlotKind kind = kindOf(slot, character.job);
      // Rows divisible by 4 stay unlocked but empty. Of the others, an inscription in row 9 starts
      // with 9 % 7 * 3 = 6 steps.
      if (row % 4 == 0 || kind.takes == SlotKind::nothing) continue;
      const std::int64_t id = character.id * 100'000 + ++character.lastItem;
      character.inscribed[row] = {.i64ItemID = id, .dwBaseID = kind.ordinary};
      if (kind.takes == SlotKind::inscription) character.inscribed[row]._Parm5 = row % 7 * 3;
    }
  }

  void tell(equipment::Inscriptions& answer, int row) const {
    equipment::Inscriptions::Slot& slot = *answer.add_slots();
    slot.set_row(row);
    slot.set_unlock(true);
    if (const auto held = character.inscribed.find(row); held != character.inscribed.end())
      *slot.mutable_item() = itemMessage(held->second);
  }
  // tell() marks a row as unlocked without checking, so callers pass rows that are in kept.
  void answer(InscriptionAct act, const std::vector<int>& rows, Refusal refusal = Refusal::none) const {
    equipment::Inscriptions told;
    told.set_act(static_cast<int>(act));
    told.set_errorcode(static_cast<int>(refusal));
    for (const int row : rows) tell(told, row);
    player.reply(told);
  }

  Player& player;
  PracticeCharacter& character;
  std::map<int, int>& kept;
};

const Feature inscriptions{[](Player& player) {
  const auto scribe = std::make_shared<Scribe>(player);
  player.on<equipment::stUnlockInscription>([scribe](const equipment::stUnlockInscription& request) { scribe->unlock(request); });
  player.on<equipment::stEmbedInscription>([scribe](const equipment::stEmbedInscription& request) { scribe->embed(request); });
  player.on<equipment::EnhanceInscription>([scribe](const equipment::EnhanceInscription& request) { scribe->enhance(request); });
}};

}  // namespace
