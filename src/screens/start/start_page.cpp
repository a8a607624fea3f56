/*
 * Fills in what the pages built on StartPage share. Each page passes the numbers of its own
 * widgets in Parts, so that one constructor can serve different layouts, and the build settings
 * decide whether the logo is moved or hidden, which painting is used and whether the torches burn.
 */
#include "screens/start/start_page.h"

#include "base/colours.h"
#include "base/effects.h"
#include "base/looks.h"
#include "base/settings.h"

namespace {

constexpr int title = 1;  // on the logo

std::string publishingNotice() {
  const BuildSettings& build = UtiltityTool;
  return "抵制不良游戏，拒绝盗版游戏。注意自我保护，谨防受骗上当。适度游戏益脑，沉迷游戏伤身，合理安排时间，享受健康生活。\n"
         "著作权人：" + build.rightsHolder + " 出版单位名称：" + build.publishingUnit +
         "\n审批文号：" + build.approvalNumber + " 出版物号：" + build.publicationNumber +
         " 著作权登记号：" + build.softwareRegistration;
}

}  // namespace

StartPage::StartPage(std::string_view layout, const Parts& parts) : Page(layout) {
  write(parts.versions, "基准版本:" + std::to_string(UtiltityTool.baseVersion) +
                            " 最新版本:" + UtiltityTool.currentVersion);
  write(parts.notice, publishingNotice());

  const NodeRef logo = widget(parts.logo);
  write(title, UtiltityTool.appName);
  FUN_Shader_MIZI(logo);
  if (UtiltityTool.lowerLogo) logo->setPosition(198, 339);
  if (UtiltityTool.iosDebug) {
    logo->setVisible(false);
    picture(parts.painting, "res/UIEditor/OnCheckMode/cjbeijingtu.jpg");
  }

  // The two lights go with the flames, so they are hidden in a build without torches.
  if (UtiltityTool.torches) lightTorches(widget(parts.painting));
  else hide({parts.leftLight, parts.rightLight});
}

void lightTorches(NodeRef painting) {
  for (const float x : {227.f, 1115.f}) painting->add(Create_Particle("火焰1", 0.5f)).setPosition(x, 375);
}
