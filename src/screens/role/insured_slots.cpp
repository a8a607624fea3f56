/*
 * Lays a frame over each slot it is given and shows from InsuredInfo which pieces are insured and
 * what the others would cost. A tap on a frame changes nothing by itself: it opens a question, and
 * only consent sends the position. The new state shows when update is called again, which redraws
 * the frames and counts the pieces at risk. The slots belong to the panel, and the view only
 * alters their icons while it lives.
 */
#include "screens/role/insured_slots.h"

#include <algorithm>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/part.h"
#include "screens/kit/tip_box.h"
#include "state/insurance.h"
#include "state/king_equipment.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, green{22, COLOR_RICH::Green}, orange{22, COLOR_RICH::Orange},
    red{22, COLOR_RICH::Red}, yellow{22, COLOR_RICH::Yellow}, yellow26{26, COLOR_RICH::Yellow};

std::string askFor(int position, std::int64_t cost) {
  // Both kinds of equipment share one numbering: kingPositions itself is the king's slot 0,
  // kingPositions + 2 his slot 2.
  const std::string_view place =
      position < Insurance::kingPositions ? EquipPosString[position] : kingSlotLooks[position - Insurance::kingPositions].name;
  const std::string name = orange(place);
  if (InsuredInfo->positions.contains(position))
    return white("您将") + red("取消") + white("对") + name + white("部位进行投保，") + name + white("掉落时将不受到保护。");
  const std::string_view colour = InsuredInfo->totalPremium >= cost ? COLOR_RICH::Green : COLOR_RICH::Red;
  return white("您将对") + name + white("部位进行投保，") + name + white("掉落时，将消耗") +
         markup(22, colour, std::to_string(cost) + "投保资金") + white("使您的") + name + white("免于掉落。");
}

std::string rulesText() {
  return yellow26("规则说明") + white("\n1.通过点击装备部位进行投保，成功投保后，角色死亡时将消耗一定") + yellow("投保资金") +
         white(
             "来使您的装备免于掉落。\n2.更换部位装备，投保将延续至新佩戴的部位。\n3."
             "交易额度可以通过充值增加。");
}

}  // namespace

struct InsuranceView::Frame : Widgets {
  Frame(int position, NodeRef slot) : Widgets("投保格"), position(position), slot(slot) {
    onTap("frame", [this] {
      const std::optional<ItemRecord> item = Insurance::pieceAt(this->position);
      if (!item) return;
      const std::optional<std::int64_t> cost = Insurance::costOf(*item);
      if (!cost) return PushMsg("该装备不可投保");
      // The message carries only the position, whether it insures or cancels. So the question
      // compares the present state with that at the tap and gives no text once they differ, as
      // consent would then mean the opposite. The captures are copies, because the box may outlive
      // this frame.
      const auto question = [position = this->position, insured = isInsured(), cost = *cost] {
        return InsuredInfo->positions.contains(position) == insured ? askFor(position, cost) : "";
      };
      PushUI(UI_CommonTipBox(question, {.onOk = [position = this->position] { send_InsuredPosMsg(position); }}));
    });
    addPart(slot->parent(), *this, 3);
  }
  ~Frame() override { root().remove(); }

  bool isInsured() const { return InsuredInfo->positions.contains(position); }

  // Draws the frame of the slot's piece. Returns false if the piece could be insured but isn't.
  bool draw() {
    const std::optional<ItemRecord> item = Insurance::pieceAt(position);
    root().setVisible(item.has_value());
    slot->setVisible(item.has_value());
    if (!item) return true;
    const std::optional<std::int64_t> cost = Insurance::costOf(*item);
    CItemIcon& icon = iconIn(slot);
    icon.setNumber();
    icon.setLook(cost ? Look::plain : Look::grey);
    widget("frame")->setOpacity(cost ? 255 : 0);
    // An insured piece shows a green price even if the fund is too small: with a fund of 500 and a
    // price of 800 it is red before insuring, green after.
    const bool affordable = isInsured() || (cost && InsuredInfo->totalPremium >= *cost);
    picture("frame", isInsured() ? "res/UIEditor/Ostrel/toubao/green.png" : "res/UIEditor/Ostrel/toubao/red.png");
    write("price", cost ? markup(19, affordable ? COLOR_RICH::Green : COLOR_RICH::Red, *cost) : "");
    return isInsured() || !cost;
  }

  const int position;
  NodeRef slot;
};

InsuranceView::InsuranceView(const Widgets& panel, const std::vector<std::pair<int, NodeRef>>& worn) : Widgets("投保面板") {
  for (const auto& [position, slot] : worn) frames.push_back(std::make_unique<Frame>(position, slot));
  onTap("rules", [this] { showTip(widget("rules"), rulesText(), 400); });
  const NodeRef host = panel.widget("pages");
  addPart(host->parent(), *this);
  // The view hangs beside the host, not in it, so the host's origin is converted to the
  // coordinates of their common parent.
  root().setPosition(host->toParent()({0, 0}));
  update();
}

InsuranceView::~InsuranceView() {
  // Only the look is set back. The numbers that draw cleared and the visibility it set remain
  // until the slots are drawn again.
  for (const auto& frame : frames) iconIn(frame->slot).setLook(Look::plain);
  root().remove();
}

void InsuranceView::update() {
  // The predicate also draws, so it has to run for each frame. A search that stops at the first
  // piece at risk would leave the rest undrawn.
  const auto unsafe = std::ranges::count_if(frames, [](const auto& frame) { return !frame->draw(); });
  write("fund", yellow("投保资金：") + green(static_cast<double>(InsuredInfo->totalPremium)) + orange("元宝"));
  write("safety words",
        unsafe ? orange("您的部分装备未启用保护，角色死亡将有掉落装备的风险。") : green("您的装备已全部投保，非常安全。"));
  picture("safety", unsafe ? "res/UIEditor/Ostrel/toubao/hong.png" : "res/UIEditor/Ostrel/toubao/lv.png");
  std::string text;
  for (const std::string& loss : InsuredInfo->dropItemLog) text += loss + "\n\n";
  // With this the text is never empty, so the first update differs from the empty shownLosses and
  // does write the list.
  if (text.empty()) text = "暂无掉落记录";
  // An unchanged list isn't written again, so that it keeps its scrolled place.
  if (text != shownLosses) list("losses").write(shownLosses = text);
}
