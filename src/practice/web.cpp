// The account web API of the practice world, and what its statistics service knows besides the rankings of single features.
#include "practice/web.h"

#include <span>

#include "base/settings.h"
#include "base/text.h"
#include "practice/accounts.h"
#include "practice/game_server.h"

namespace {

// The numbers are sent to the client as they are, so their order matters.
enum State { fresh = 1, full, openingSoon, maintenance };
struct Server {
  int id;
  const char* name;
  State state;
};
// The newest stands last.
constexpr Server androidServers[] = {
    {1, "龙吟沧海", full},        {2, "剑荡八荒", full},   {3, "月照苍山", maintenance}, {4, "风起云涌", full},
    {5, "踏雪寻梅", full},        {6, "九霄云外", fresh},  {7, "长河落日", fresh},       {8, "青丘旧梦", fresh},
    {9, "烟雨江南", maintenance}, {10, "星垂平野", fresh}, {11, "一苇渡江", fresh},      {12, "凤舞九天", openingSoon},
};
constexpr Server iosServers[] = {{101, "云海仙踪", full}, {102, "昆仑问道", maintenance}, {103, "蓬莱初雪", fresh}};

// Joins the servers with semicolons and their fields with commas: id, address, port, name and
// state. Names must therefore contain neither sign.
std::string listOf(std::span<const Server> servers) {
  std::string list;
  for (const Server& server : servers)
    list += (list.empty() ? "" : ";") + std::to_string(server.id) + "," + practiceHost + ",7000," + server.name + "," +
            std::to_string(server.state);
  return list;
}

// A field of a request's form, as it was sent.
std::string_view field(std::string_view form, std::string_view name) {
  // Returns the value still encoded, and an empty view if the field is missing. As it is a view,
  // the form must outlive it.
  for (const Cell pair : Split(form, "&"))
    if (const Pieces parts = Split(pair, "="); parts[0].text() == name) return parts[1];
  return {};
}

std::string areasWithRoles(const HttpRequest& request) {
  // The field is still encoded, so the account's name is encoded for the comparison. The answer is
  // 1 only for an account that has characters.
  for (const auto& [name, account] : practiceAccounts())
    if (formEncode(name) == field(request.body, "account") && !account.characters.empty()) return "1";
  return "0";
}

constexpr char privacyPolicy[] =
    "</F01,20,255-255-255-255,noneF/>欢迎来到练习世界！\n"
    "这里的一切都只发生在您的设备上：您的账号、角色与游戏记录保存在本机，不会发送给任何人。\n"
    "删除游戏的存档文件夹，就会删除全部记录。";

// In this raw string, the line breaks within the texts are escapes of JSON, which the reader of
// the JSON resolves.
constexpr char notices[] = R"([
  {"title": "欢迎来到江湖", "text": "少侠，久候了。\n\n主城之中，城主、铁匠与药师都在等你。完成主线任务可以快速提升等级；路过仓库时，别忘了把用不上的东西存起来。\n\n这里是练习世界，充值一律不收真钱。\n\n祝你一路顺风。"},
  {"title": "限时活动预告", "text": "每日上午十时至晚间十一时，城中与野外会轮流开启限时活动，奖励丰厚。\n\n活动开始前，主界面上方会有提示，点击图标即可前往。"},
  {"title": "健康游戏忠告", "text": "抵制不良游戏，拒绝盗版游戏。\n注意自我保护，谨防受骗上当。\n适度游戏益脑，沉迷游戏伤身。\n合理安排时间，享受健康生活。"}
])";

// Makes an answer that is the same for each request. The text is built once, when the table below
// is set up, and copied each time.
std::function<std::string(const HttpRequest&)> say(std::string text) {
  return [text = std::move(text)](const HttpRequest&) { return text; };
}

// Constructing an entry is what registers its path; the array itself isn't read afterwards. The
// version is returned by a function rather than by say(), so it is read at the time of the
// request.
const Service services[] = {
    {"VAndroidApi/serverlist", say(listOf(androidServers))},
    {"VAndroidApi/serverlist_perview", say(listOf(androidServers) + ";" + listOf(iosServers))},
    {"VAppleApi/serverlist", say(listOf(iosServers))},
    {"VAndroidApi/guidarea/", say("10-11")},
    {"VAppleApi/guidarea/", say("-1")},
    {"VAndroidApi/verifyToken.php", say("1")},
    {"VAppleApi/QRcode/", say(R"({"status": "200", "loginuid": "1", "authinfo": "practice"})")},
    {"VAppleApi/PrivacyPolicy.txt", say(privacyPolicy)},
    {"VAndroidApi/clientVer.php", [](const HttpRequest&) { return UtiltityTool.currentVersion; }},
    {"VAppleApi/clientVer.php", [](const HttpRequest&) { return UtiltityTool.currentVersion; }},
    {"GetInfo/RoleListRet.php", areasWithRoles},
    {"GetInfo/Notices.json", say(notices)},
    {"GetInfo/TeamClientIP.php", say(std::string(matchHost) + ":7000")},
};

}  // namespace

// Registers the answer under its path. Whether the practice world is in use is checked at each
// request, not here, because the services are static objects constructed before a world can be
// chosen. Outside the practice world the answer is empty.
Service::Service(const std::string& path, std::function<std::string(const HttpRequest&)> answer) {
  answerLocally(path, [answer = std::move(answer)](const HttpRequest& request) {
    return UtiltityTool.practiceWorld() ? answer(request) : "";
  });
}
