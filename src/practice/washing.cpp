// Washing: gives a position of the equipment three random attributes.
#include "state/washing.h"

#include "base/random.h"
#include "practice/belongings.h"
#include "practice/daily_tasks.h"
#include "practice/growing.h"
#include "practice/player.h"
#include "proto/equipment.pb.h"
#include "state/items.h"

namespace {

// Returns random attributes. The only attack among them is that of the hero's class.
Attributes roll(const PracticeCharacter& character) {
  // Each kind has a unit that the roll multiplies. The class number is added to the first attack
  // attribute, which relies on the attack attributes following one another in the order of the
  // classes.
  const std::pair<int, int> kinds[] = {{ATAT_HP, 60},        {ATAT_PHYDC_MAX + character.job, 5},
                                       {ATAT_PHYDEF_MAX, 4}, {ATAT_MAGICDEF_MAX, 4},
                                       {ATAT_DAODEF_MAX, 4}, {ATAT_NICE, 3},
                                       {ATAT_BIGHIT, 3}};
  Attributes rolled;
  // A kind drawn twice overwrites its value and doesn't enlarge the map, so the loop goes on until
  // there are three different kinds.
  while (rolled.size() < 3) {
    const auto [type, unit] = anyOf(kinds);
    // At level 80 the factor lies between 20 and 80, so ATAT_HP gets 1200 to 4800.
    rolled[type] = std::int64_t{unit} * randomNumber(character.level / 4, character.level);
  }
  return rolled;
}

// Holds two sets of attributes for each position: the present one and a rolled one that awaits the
// player's decision. Washing pays for and replaces the rolled set; keeping moves it into the
// present one. Both are saved at each change, so an undecided roll outlasts the session.
class Basin {
 public:
  explicit Basin(Player& player) : player(player), kept(player.character.grown[washedPositions]) {
    // Saved keys hold position and attribute: 3012 is attribute 12 of position 3.
    for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position)
      for (const auto& [key, value] : kept)
        if (key / 1000 == position) positions[position].now[key % 1000] = value;
    for (const auto& [key, value] : rolled) positions[key / 1000].rolled[key % 1000] = value;
    // Looking up a position also creates it, even without attributes. answer() depends on this, as
    // it ignores positions that aren't in the map.
    for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position)
      if (positions[position].now.empty() && player.character.veteran) keep(position, roll(player.character));
    tell();
  }

  void answer(const equipment::Wash& request) {
    const auto position = positions.find(request.position());
    if (position == positions.end()) return;
    Washed& washed = position->second;
    if (request.keep()) {
      // The exchange empties the rolled set while handing it over. If nothing was rolled, the
      // present attributes stay.
      if (!washed.rolled.empty()) keep(position->first, std::exchange(washed.rolled, {}));
      // Writing an empty set erases the saved roll; otherwise it would come back at the next
      // start.
      keep(rolled, position->first, {});
      return tell();
    }
    // Payment comes before the roll, so a refusal leaves an earlier undecided roll untouched.
    if (const Refusal refusal = pay(player, washingCosts()); refusal != Refusal::none) return tell(refusal);
    doesTask(DailyTask::washing);
    washed.rolled = roll(player.character);
    keep(rolled, request.position(), washed.rolled);
    tell();
  }

 private:
  // Changes the saved and the present attributes together. The static overload below writes to a
  // saved map alone and also serves the rolled ones.
  void keep(int position, const Attributes& attributes) {
    keep(kept, position, attributes);
    positions[position].now = attributes;
  }
  static void keep(std::map<int, int>& kept, int position, const Attributes& attributes) {
    // The old entries must go first, since the new attributes may be of other kinds and wouldn't
    // overwrite them.
    std::erase_if(kept, [=](const auto& entry) { return entry.first / 1000 == position; });
    for (const auto& [type, value] : attributes) kept[position * 1000 + type] = static_cast<int>(value);
  }
  void tell(Refusal refusal = Refusal::none) const {
    equipment::Washed told;
    told.set_errorcode(static_cast<int>(refusal));
    for (const auto& [position, washed] : positions) {
      equipment::Washed::Position& each = *told.add_positions();
      each.set_position(position);
      each.mutable_now()->insert(washed.now.begin(), washed.now.end());
      each.mutable_rolled()->insert(washed.rolled.begin(), washed.rolled.end());
    }
    player.reply(told);
  }

  Player& player;
  // Values by position * 1000 + attribute: the present ones, and rolled ones that the player hasn't accepted yet.
  std::map<int, int>&kept, &rolled = player.character.grown["washed anew"];
  std::map<int, Washed> positions;
};

const Feature washing{[](Player& player) {
  player.on<equipment::Wash>(
      [basin = std::make_shared<Basin>(player)](const equipment::Wash& request) { basin->answer(request); });
}};

}  // namespace
