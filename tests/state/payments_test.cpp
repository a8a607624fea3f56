// What the publisher's SDKs are told about payments and characters.
#include <nlohmann/json.hpp>

#include "base/bridge.h"
#include "base/settings.h"
#include "client.h"
#include "engine/pause.h"
#include "screens/start.h"
#include "state/session.h"
#include "state/shop.h"
#include "world/roles.h"

namespace {

using nlohmann::json;
using testing::ElementsAre;
using testing::IsEmpty;

// Stands in for the platform's bridge and notes what reaches it. Windows and iOS payments come as
// JSON text and are parsed at once, so malformed text fails there, while Android gets a struct.
struct Device : Bridge {
  std::vector<json> bought;  // on Windows and iOS
  std::vector<std::string> told;
  std::vector<AndroidPayment> paid;
  void TV_SDKPay(const std::string& record) override { bought.push_back(json::parse(record)); }
  void gamePay(const std::string& record) override { bought.push_back(json::parse(record)); }
  void Pay(const AndroidPayment& payment) override { paid.push_back(payment); }
  void TV_SDKCollectionData(const std::string& record) override { told.push_back(record); }
  // Shortened to the kind of report and the level, so "3 86" is report 3 at level 86.
  void collectGameInfo(const AndroidRole& role) override {
    told.push_back(std::to_string(role.report) + " " + std::to_string(role.level));
  }
};

struct Payments : Client {
  Payments() {
    UtiltityTool.sdk = "tolvek";
    auto own = std::make_unique<Device>();
    // The bridge takes ownership in the next line, so the pointer has to be fetched before the
    // move. It is valid only while this bridge stays set.
    device = own.get();
    setBridge(std::move(own));
  }
  // The platform has to be set first, because entering the world already reports the character to
  // the SDK. The name and area are set afterwards and go into the payments' custom text.
  void enter(Platform platform) {
    UtiltityTool.targetPlatform = platform;
    enterPracticeWorld();
    PlayerPool.getHero()->fullname = "[S3]阿龙";
    LOGIN_DATA.AreaID = "5";
  }
  Device* device;
};

TEST_F(Payments, GoToTheWindowsSdk) {
  enter(Platform::windows);
  ASSERT_EQ(device->told.size(), 1u);
  EXPECT_EQ(json::parse(device->told[0])["rolelevel"], PlayerPool.getHero()->dwLevel);

  // Ingots (元宝) are counted at ten to the yuan, so 188 yuan give 1880, while a card or a gift pack
  // counts as 1. The code is the kind passed to doPaySDK: 10 for the third case.
  const struct {
    int payId, kind;
    std::string name;
    int yuan, number;
    std::string code;
  } cases[] = {
      {7, 1, "月卡", 45, 1, "1"}, {12, 1, "元宝", 188, 1880, "1"}, {3, 10, "元宝", 98, 980, "10"}, {403, 1, "礼包3", 68, 1, "1"}};
  for (const auto& [payId, kind, name, yuan, number, code] : cases) {
    doPaySDK(payId, kind);
    const json record = device->bought.back();
    EXPECT_EQ(record["productName"], name);
    EXPECT_EQ(record["price"], yuan);
    EXPECT_EQ(record["productNumber"], number);
    EXPECT_THAT(record["cutsomInfo"].get<std::string>(), testing::StartsWith("[S3]阿龙|5|" + code + "|"));
  }
  doPaySDK(77);  // nothing is sold under this number
  EXPECT_EQ(device->bought.size(), std::size(cases));
  // These bytes aren't valid UTF-8, and json::parse in Device throws on such text. The order must
  // still arrive readable, with its 60 ingots.
  PlayerPool.getHero()->fullname = "\xB0\xA2\xC1\xFA";  // GBK
  doPaySDK(1);
  EXPECT_EQ(device->bought.back()["productNumber"], 60);
}

TEST_F(Payments, GoToTheAndroidActivity) {
  enter(Platform::android);
  EXPECT_THAT(device->told, ElementsAre("1 85"));
  ++PlayerPool.getHero()->dwLevel;
  // The second call finds the level unchanged and must not report it again.
  heroChanged();
  heroChanged();
  EXPECT_THAT(device->told, ElementsAre("1 85", "3 86"));

  // Product 1 is ingots and 2 is anything else. The custom text ends with a code for the kind of
  // goods and the area, which is 5 here.
  for (const auto& [payId, product, custom] :
       {std::tuple(7, 2, "[S3]阿龙|2-5"), {12, 1, "[S3]阿龙|5-5"}, {403, 2, "[S3]阿龙|4-5"}, {1, 1, "[S3]阿龙|1-5"}}) {
    doPaySDK(payId);
    EXPECT_EQ(device->paid.back().product, product);
    EXPECT_EQ(device->paid.back().custom, custom);
    EXPECT_EQ(device->paid.back().payId, std::to_string(payId));
  }
  UtiltityTool.baseVersion = 692;
  // The loop's last order was also number 1. Without this call the next one would count as its
  // repetition and be held back.
  payBack();
  doPaySDK(1);
  EXPECT_EQ(device->paid.back().payId, "");
}

TEST_F(Payments, GoToTheIosController) {
  // Written before the world is entered. The name 礼包3 expected for 403 refers to row 3 of this
  // table.
  writeTable("huodonglibao", "编号,类型,金额\n3,4,68\n2,6,30\n");
  enter(Platform::iPhone);
  for (const auto& [payId, name, code] :
       {std::tuple(7, "卡1", "2"), {8, "卡2", "2"}, {12, "元宝", "5"}, {403, "礼包3", "3"}, {602, "元宝", "1"}}) {
    doPaySDK(payId);
    EXPECT_EQ(device->bought.back()["PN"], name);
    EXPECT_THAT(device->bought.back()["CUS"].get<std::string>(), testing::EndsWith(std::string("-") + code));
  }
}

TEST_F(Payments, ASecondTapOrdersNothingMore) {
  enter(Platform::iPhone);
  Node& button = G_UILayer().addNew<Node>();
  button.setSize({100, 100});
  button.setPosition(button.parent()->centre());
  button.onTap([] { doPaySDK(7); });
  // Both taps come with no time between them, so only the first may order.
  const auto tapTwice = [&] { tap(button), tap(button); };
  tapTwice();
  EXPECT_EQ(device->bought.size(), 1u);
  doPaySDK(8);  // this is another order
  EXPECT_EQ(device->bought.size(), 2u);
  // Three seconds after the order a repetition is still held back. Seven seconds after it, it goes
  // through, and again only once for two taps.
  pass(3);
  tapTwice();
  EXPECT_EQ(device->bought.size(), 2u);
  pass(4);  // the player has cancelled, and the SDK doesn't report that
  tapTwice();
  EXPECT_EQ(device->bought.size(), 3u);
  // Once the SDK has reported back, the same goods can be ordered without waiting.
  payBack();
  tapTwice();
  EXPECT_EQ(device->bought.size(), 4u);
}

TEST_F(Payments, WhatIsSoldOnceIsOrderedAgainWhenThePlayerSaysThatHeHasntPaid) {
  enter(Platform::iPhone);
  bool held = false;
  // The last argument tells whether the player already has what he ordered. It is asked again each
  // time, so changing held below changes the answer.
  const auto buy = [&] { doPaySDK(8, 1, [&] { return held; }); };
  buy();
  buy();
  EXPECT_FALSE(isOpen("CommonTipBox")) << "the second half of a double tap asks nothing";
  pass(6);        // the player has cancelled, and the SDK doesn't report that
  skipTime(300);  // the SDK's window covered the client
  pass(0.1f);
  // The order is old enough to be no double tap, but the goods haven't come. So the client asks
  // first and orders only on the tap below.
  buy();
  EXPECT_EQ(device->bought.size(), 1u);
  tap("重新购买");
  EXPECT_EQ(device->bought.size(), 2u);
  payBack();  // the server reports the payment later
  pass(20);
  buy();
  EXPECT_EQ(device->bought.size(), 2u);
  held = true;  // it arrives while the question is open
  tap("重新购买");
  EXPECT_EQ(device->bought.size(), 2u);
  pass(0.1f);
  // With the goods received the earlier order is settled, and this one goes out without a
  // question.
  buy();
  EXPECT_EQ(device->bought.size(), 3u);
}

TEST_F(Payments, AnOrderIsRememberedWhenTheConnectionGetsLostMeanwhile) {
  enter(Platform::iPhone);
  const std::string buyer = PlayerPool.getHero()->fullname;
  const auto buy = [] { doPaySDK(8, 1, [] { return false; }); };
  buy();
  pass(6);
  // The same buyer is asked first, so the count stays at 1. Another character on the same client
  // has ordered nothing, so his order goes out at once and makes 2.
  for (const auto& [name, ordered] : {std::pair(buyer, 1u), {std::string("another one"), 2u}}) {
    g_SkipServer(lastGameServer().address, lastGameServer().port);
    // Waits up to ten seconds for the hero to stand on a map again. His name is set only after
    // that, and before buying, since the order is remembered by it.
    for (int tenths = 0; tenths < 100 && !Map_GetNowMapData().MapID; ++tenths) pass(0.1f);
    PlayerPool.getHero()->fullname = name;
    buy();
    EXPECT_EQ(device->bought.size(), ordered);
  }
}

}  // namespace
