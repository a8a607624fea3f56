/*
 * Fills the parts that the start screens share: the painting with its lights, the versions, the
 * title and the legal notice. The functions keep no state; they take their values from the build
 * settings and write to widgets that the screen's layout must contain.
 */
#include "screens/start/backdrop.h"

#include "base/colours.h"
#include "base/effects.h"
#include "base/looks.h"
#include "base/settings.h"
#include "engine/picture.h"

namespace {

// Returns the game's name without the operator's remark, which begins with "*".
std::string gameName() { return UtiltityTool.appName.substr(0, UtiltityTool.appName.find('*')); }

std::string publishingNotice() {
  const BuildSettings& build = UtiltityTool;
  return "抵制不良游戏，拒绝盗版游戏。注意自我保护，谨防受骗上当。适度游戏益脑，沉迷游戏伤身，合理安排时间，"
         "享受健康生活。\n"
         "著作权人：" +
         build.rightsHolder + " 出版单位名称：" + build.publishingUnit + "\n审批文号：" + build.approvalNumber + " 出版物号：" +
         build.publicationNumber + " 著作权登记号：" + build.softwareRegistration;
}

}  // namespace

// A debug build for iOS gets another painting, but the flames depend on `torches` alone.
void preparePainting(const Widgets& screen) {
  if (UtiltityTool.iosDebug) screen.picture("painting", "res/UIEditor/OnCheckMode/cjbeijingtu.jpg");
  if (!UtiltityTool.torches) return;
  const NodeRef painting = screen.widget("painting");
  // The positions are measured within the painting, so the lights move with it. Another painting
  // needs other values.
  for (const float x : {227.f, 1115.f}) {
    Image& light = painting->addNew<Image>();
    light.wear("glow");
    light.setTint({255, 150, 60, 110});
    light.setAdditive(true);
    light.setSize({380, 380});
    // The glow's position lies 35 above that of its flame, which is at 375.
    light.setPosition(x, 410);
    painting->add(Create_Particle("火焰1", 0.5f)).setPosition(x, 375);
  }
}

void writeVersions(const Widgets& screen) {
  screen.write("versions", markup(20, "255-255-255-255", "基准版本:" + std::to_string(UtiltityTool.baseVersion) + " 最新版本:") +
                               markup(20, "0-255-0-255", UtiltityTool.currentVersion));
}

// An app name such as "Name*remark" appears as "Name". A name without "*" is shown whole, since
// `find()` then returns npos and `substr()` takes everything.
void writeTitle(const Widgets& screen) {
  const Ref<Image> logo = screen.widget<Image>("logo");
  screen.write("game name", findPicture(logo->path()) ? "" : gameName());  // an operator's logo contains the name
  writeVersions(screen);
  screen.write("legal notice", publishingNotice());
  FUN_Shader_MIZI(logo);
  if (UtiltityTool.lowerLogo) logo->setPosition(198, 339);
}
