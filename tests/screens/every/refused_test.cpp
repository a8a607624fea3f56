// A refusal leaves the player where he was. What he has opened closes when he has got what he asked for.
#include "tour.h"

namespace {

struct Case {
  const char* screen;
  Tag button;
  bool asks = false;  // whether a question comes first
};
constexpr Case cases[] = {
    {"SubFB", "challenge"},   {"SoulCircle_Map", "enter", true}, {"Escort", "start"},
    {"GuildDonation", "yes"}, {"GovernmentItemBuy", "take"},     {"ItemGet", "take"},
};

class Refused : public Tour, public testing::WithParamInterface<Case> {
 protected:
  ~Refused() override { Server::mood = Server::serves; }
};

TEST_P(Refused, HeStaysWhereHeWas) {
  const auto& [name, button, asks] = GetParam();
  enterPracticeWorld();
  PushUI(findScreen(name)->openSample());
  pass(0.5f);
  for (const Server::Mood mood : {Server::refuses, Server::serves}) {
    Server::mood = mood;
    const int before = Server::requests();
    tap(*findScreen(name)->root()->find(button));
    if (asks) tap(Tag("yes"));
    EXPECT_GT(Server::requests(), before);
    pass(2);
    EXPECT_EQ(isOpen(name), mood == Server::refuses);
  }
}
INSTANTIATE_TEST_SUITE_P(, Refused, testing::ValuesIn(cases), [](const auto& info) { return std::string(info.param.screen); });

}  // namespace
