/*
 * Takes the screen for a new hero from its opening to the request it sends and the answer that
 * comes back. The fixture signs in, opens the screen and notes each request in wanted, next to a
 * reply in held that isn't sent until answer() releases it. So a test decides when the server
 * speaks, or leaves it silent. Most buttons open about three seconds after the screen does, so
 * tests that use them wait for that first.
 */
#include "base/messages.h"
#include "base/text.h"
#include "engine/image.h"
#include "proto/login.pb.h"
#include "start_client.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr Tag nameField = "name", newName = "dice", createButton = "create", backButton = "back", female = "female",
              male = "male", warrior = "warrior", mage = "mage", taoist = "taoist";

// The test acts as the game server.
class CreateHero : public StartClient {
 protected:
  CreateHero() {
    // The server has to be there before DoLoginGame connects to it, and the login result can be
    // sent only after the short wait, when the connection has filled client.
    serveLocally("server", [this](std::unique_ptr<Stream> stream) {
      client.emplace(std::move(stream));
      client->on<login::CreateRole>([this](const login::CreateRole& role) {
        wanted.push_back(role);
        // The reply reads result when it is released, not when the request arrives.
        held.push_back(client->later([this] { tell<login::CreateRoleResult>(result); }));
      });
    });
    signIn({"甲", "token", "sign"});
    LOGIN_DATA.address = "server";
    DoLoginGame("甲", 12);
    pass(0.1f);
    tell<login::LoginResult>(0);
    pass(0.1f);
    PushUI(UI_CreateHero());
  }
  template <class Result>
  void tell(int code) {
    Result result;
    result.set_errorcode(code);
    client->reply(result);
  }
  // Answers the latest request.
  void answer(int code) {
    // The code is set before the reply runs, because the reply picks it up from there. At least
    // one request must have come.
    result = code;
    held.back()();
    pass(0.3f);
  }
  void create(const std::string& name) {
    shown(nameField)->find<Edit>(nameField)->write(name);
    tap(createButton);
    pass(0.1f);
  }

  std::optional<Answers> client;
  std::vector<login::CreateRole> wanted;
  std::vector<std::function<void()>> held;
  int result = 0;
};

TEST_F(CreateHero, OpensItsButtonsOnceTheHeroStands) {
  // The hero hasn't finished his entrance yet. The dice are the one button that works already, so
  // they aren't among those checked below.
  pass(2.5f);
  const std::string first = text(nameField);
  EXPECT_FALSE(first.empty());
  for (const int button : {createButton, backButton, female, male, warrior, mage, taoist})
    EXPECT_FALSE(shown(button)->touchable()) << button;
  bool another = false;
  // A new name may happen to equal the old one, so one throw proves nothing and up to twenty are
  // allowed.
  for (int i = 0; i < 20 && !another; ++i) {
    tap(newName);
    another = text(nameField) != first;
  }
  EXPECT_TRUE(another);
  pass(0.6f);
  create("青衫客");
  EXPECT_EQ(wanted.size(), 1u);
}

TEST_F(CreateHero, ShowsAndCreatesWhatIsChosen) {
  pass(3.1f);
  const struct {
    int job, sex;
    const char* figure;
  } cases[] = {{warrior, female, "warrior_female"}, {mage, female, "mage_female"}, {taoist, female, "taoist_female"},
               {taoist, male, "taoist_male"},       {mage, male, "mage_male"},     {warrior, male, "warrior_male"}};
  for (const auto& [job, sex, figure] : cases) {
    const std::string name = text(nameField);
    tap(sex);
    tap(job);
    EXPECT_EQ(text(nameField), name);
    const Node& hero = *shown(Tag("stand"))->children().at(0);
    EXPECT_THAT(dynamic_cast<const Image&>(*hero.children().back()).path(), testing::HasSubstr(figure));
  }
  // The last case chosen was the male warrior, which the request has to carry as sex 1 and job 0.
  create("青衫客");
  ASSERT_EQ(wanted.size(), 1u);
  EXPECT_EQ(asc2utf(wanted[0].name()), "青衫客");
  EXPECT_NE(wanted[0].name(), "青衫客") << "the server has a code page of its own";
  EXPECT_EQ(wanted[0].sex(), 1);
  EXPECT_EQ(wanted[0].job(), 0);
  EXPECT_EQ(wanted[0].zoneid(), 12);
}

TEST_F(CreateHero, SaysWhatIsWrongWithAName) {
  constexpr const char *empty = "名字不能为空字符，请重新输入", *blank = "名字不能包含空格字符，请重新输入",
                       *tooLong = "名字长度不能超过5个汉字，请重新输入", *unknown = "名字含有无法使用的字符，请重新输入";
  const struct {
    const char *name, *refusal;
  } cases[] = {{"", empty},      {"一二 三", blank}, {"一二　三", blank}, {"一二三四五六", tooLong}, {"abcdefghijk", tooLong},
               {"剑😀", unknown}};
  pass(3.1f);
  for (const auto& [name, refusal] : cases) {
    create(name);
    EXPECT_TRUE(reads(refusal)) << name;
    pass(0.5f);
    const NodeRef field = shown(nameField);
    EXPECT_FALSE(G_MsgLayer().childNamed("message")->covers(field->screenPoint(field->centre()))) << "he wants to change it";
    pass(2.5f);
  }
  EXPECT_THAT(wanted, IsEmpty());
  for (const char* name : {"一二三四五", "abcdefghij"}) {
    create(name);
    // The name is refused as taken so that the screen accepts another one. While a request is
    // open, the next would be ignored.
    answer(1);
  }
  EXPECT_EQ(wanted.size(), 2u);
}

TEST_F(CreateHero, WaitsForTheAnswer) {
  pass(3.1f);
  create("青衫客");
  create("青衫客");
  EXPECT_EQ(wanted.size(), 1u);
  answer(1);
  EXPECT_TRUE(reads("这个名字已经有人使用，请换一个"));

  create("黑衣客");
  // After three seconds the screen still waits, so 白衣客 isn't sent. After about six it gives up and
  // says so, and the same name goes out as the third request.
  pass(3);
  create("白衣客");
  EXPECT_EQ(wanted.size(), 2u);
  pass(3);  // the answer is lost
  EXPECT_TRUE(reads("没有回应"));
  create("白衣客");
  EXPECT_EQ(wanted.size(), 3u);

  // Answers the third request, so the hero who enters is 白衣客 and not the one whose answer was
  // lost.
  answer(0);
  EXPECT_FALSE(isOpen("CreateHero"));
  EXPECT_TRUE(GetVisibleUI_Loading());
  EXPECT_EQ(LOGIN_DATA.szName, "白衣客");
}

TEST_F(CreateHero, LeadsBackToTheLogin) {
  pass(3.1f);
  tap(backButton);
  EXPECT_FALSE(isOpen("CreateHero"));
  EXPECT_TRUE(isOpen("Login"));
  pass(1);
  EXPECT_TRUE(isOpen("Login")) << "leaving is no lost connection";
}

}  // namespace
