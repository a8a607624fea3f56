/*
 * Lets the player choose a class, a sex and a name, and asks the server to create the hero. Taps
 * go through `choose()`, which keeps the choice in `job` and `sex` and redraws what depends on it.
 * `create()` sends both as numbers, so they are indexes into the tables and codes for the server
 * at once. A refusal leaves the page open for another try, while `worldOpen` closes it.
 */
#include "base/random.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/whole_frame.h"
#include "screens/kit/new_name.h"
#include "screens/start.h"
#include "screens/start/backdrop.h"
#include "state/session.h"
#include "world/figure.h"

namespace {

const std::string pictures = "res/UIEditor/Ostrel/chuangjue/";

// The models are paths for `Create_BoneAni()`. A class without a `maleAnimation` of its own uses
// "animation", as the female figures do.
struct Job {
  Tag button;
  const char *picture, *emblem, *description, *femaleModel, *maleModel, *maleAnimation = "animation";
};
// In the order of the classes' codes.
constexpr Job jobs[] = {
    {"warrior", "zhanzhan", "zhanshi.png", "近战，高攻，爆发力强，生命值高", "NvZhanShi/nvfashi3", "NanZhanShi/ZhanShi", "Dle"},
    {"mage", "fafa", "fashi.png", "远程，群攻，操作飘逸，防御高", "NvFaShi/nvfashi2", "NanFaShi/nanfashi2"},
    {"taoist", "daodao", "daoshi.png", "远程，辅助，宠物助战，生存能力强", "NvDaoShi/nvfashi1", "NanDaoShi/nanfashi1"},
};

// The order matters as it does for the classes: index 0 is female and 1 is male, in `choose()` and
// in the message to the server.
struct Sex {
  Tag button;
  const char *chosen, *other;
  int givenNames;  // mark of the sex's rows in the table of names
};
// The female button's pictures are the ones called "man".
constexpr Sex sexes[] = {{"female", "man.png", "manhei.png", 4}, {"male", "woman.png", "womanhei.png", 3}};
constexpr int surnames = 2;

// Picks at random among the rows with this mark. A full name is one part with the mark `surnames`
// and one with the mark of the sex.
std::string randomPart(int mark) {
  std::vector<TableRow> fitting;
  for (const TableRow row : mydb_playername_tbl)
    if (row["字库标识"] == mark) fitting.push_back(row);
  return anyOf(fitting)["字库内容"];
}

class CreateHero : public Page {
 public:
  // The sex is drawn before the body runs, because the first `choose()` passes it on. `choose()`
  // must come before `drawName()`, and the widgets must be filled before `enter()` moves them.
  CreateHero() : Page("设置角色"), sex(randomNumber(0, 1)) {
    preparePainting(*this);
    for (int i = 0; i < 3; ++i)
      onTap(jobs[i].button, [this, i] {
        // Tapping the present choice does nothing, so the figure isn't rebuilt and its animation
        // doesn't start again.
        if (i != job) choose(i, sex);
      });
    for (int i = 0; i < 2; ++i)
      onTap(sexes[i].button, [this, i] {
        if (i != sex) choose(job, i);
      });
    onTap("dice", [this] { drawName(); });
    onTap("create", [this] { create(); });
    onTap("back", [this] {
      leaveGame();
      close();
      PushUI(UI_Login());
    });
    listen(characterRefused, [](int message) { PushMsg(message); });
    listen(worldOpen, [this] { close(); });
    write("back text", "返回登陆");
    setWaiting(false);
    choose(randomNumber(0, 2), sex);
    drawName();
    enter();
  }

 private:
  // Sets both values, so a caller that changes one passes the other as it is. The name stays, even
  // if the sex changes; the dice draws one that fits.
  void choose(int newJob, int newSex) {
    job = newJob;
    sex = newSex;
    const auto show = [&](Tag tag, const std::string& file) { picture(tag, pictures + file); };
    // The chosen class has the plain picture and the others the one with "1": for the mage,
    // "fafa.png" beside "zhanzhan1.png" and "daodao1.png". Comparing addresses works because the
    // loop goes over the table's own entries by reference.
    for (const Job& each : jobs) show(each.button, std::string(each.picture) + (&each == &jobs[job] ? ".png" : "1.png"));
    for (const Sex& each : sexes) show(each.button, &each == &sexes[sex] ? each.chosen : each.other);
    show("emblem", jobs[job].emblem);
    write("description", jobs[job].description);

    const bool female = sex == 0;
    // On the first call the stand is still empty, so there is no old figure to replace.
    if (!widget("stand")->children().empty()) nextFrameIsWhole();  // no frame without a figure
    widget("stand")->removeChildren();
    const Held<Figure> figure = Create_BoneAni(female ? jobs[job].femaleModel : jobs[job].maleModel);
    // Anchored at the middle of its lower edge, the figure stands centred on the stand whatever
    // its width.
    figure->setAnchor({0.5f, 0});
    figure->setPosition(widget("stand")->size().width / 2, 0);
    figure->play(female ? "animation" : jobs[job].maleAnimation);
    widget("stand")->add(figure);
  }

  void drawName() { widget<Edit>("name")->write(randomPart(surnames) + randomPart(sexes[sex].givenNames)); }

  // The name is checked as typed and converted for the message afterwards. The button waits from
  // before the sending until the request ends, which prevents a second request meanwhile.
  void create() {
    const std::string name = widget<Edit>("name")->text();
    if (const std::string_view reason = whyRefused(name); !reason.empty()) return PushMsg(reason);
    setWaiting(true);
    const Sent sent = sentBy([&] { SendMsg_1_9(utf2asc(name), sex, LOGIN_DATA.server, job); });
    // The result is ignored here: the button comes back either way, and `characterRefused` brings
    // the reason for a refusal.
    sent.whenEnded(whileOpen([this](bool) { setWaiting(false); }));
  }

  void setWaiting(bool waiting) {
    grey("create", waiting);
    write("create text", waiting ? "正在创建..." : "创建角色");
  }

  // Lets all widgets slide to their places, and then shows the hero and enables the buttons.
  void enter() {
    struct Slide {
      Vec2 from;
      std::vector<Tag> widgets;
    };
    // Each widget is first moved away by `from` and then slides back by the opposite, so it ends
    // where the layout has it. The emblem starts 200 to the right and moves by -200.
    for (const auto& [from, widgets] :
         {Slide{{0, 200}, {"name box"}}, Slide{{200, 0}, {"emblem", "description", "female", "male"}},
          Slide{{0, -200}, {"back", "warrior", "mage", "taoist", "create"}}})
      for (const Tag tag : widgets) {
        widget(tag)->moveBy(from.x, from.y);
        widget(tag)->run(moveBy(1, from * -1).ease(Ease::exponentialOut));
      }
    widget("shade")->moveBy(0, -400);
    widget("shade")->run(moveBy(2, {0, 400}));
    widget("stand")->setOpacity(0);
    // The hero fades in from second 2 to second 3, when the lock below ends as well.
    widget("stand")->run(sequence({wait(2), call(nextFrameIsWhole), fadeIn(1)}));
    // Copies `this` and nothing else, so the timer can keep its own copy after `enter()` has
    // returned.
    const auto lock = [this](bool locked) { enable({"back", "warrior", "mage", "taoist", "create", "female", "male"}, !locked); };
    lock(true);
    after(3, [lock] { lock(false); });
  }

  int job = 0, sex;
};

Slot<CreateHero> page;

}  // namespace

NodeRef UI_CreateHero() { return page.open(); }
