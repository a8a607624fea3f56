/*
 * Works the settings screen by taps and checks the effect on the sound flag, the sounds asked for
 * and the hero's presence in the game.
 */
#include "screens/settings.h"

#include "client.h"
#include "engine/sound.h"
#include "world/roles.h"

namespace {

constexpr Tag silence = "silent", back = "leave", closeButton = "close";
constexpr Tag yes = "yes", no = "no";

struct Settings : Client {};

TEST_F(Settings, ArePutToUseAtOnceAndKept) {
  enterPracticeWorld();
  ASSERT_FALSE(NO_SOUND_EFFECT);
  PushUI(UI_Seting_Main());
  tap(silence);
  EXPECT_TRUE(NO_SOUND_EFFECT);
  tap(closeButton);
  // Clearing the flag by hand imitates a fresh start. It can only come back if the choice was
  // stored.
  NO_SOUND_EFFECT = false;
  applyChoices();  // at the next start on this device
  EXPECT_TRUE(NO_SOUND_EFFECT);
  PushUI(UI_Seting_Main());
  tap(silence);
  EXPECT_FALSE(NO_SOUND_EFFECT);
}

TEST_F(Settings, TheMusicComesBackWithTheSound) {
  enterPracticeWorld();
  playMusic("theme.wav", true);
  std::vector<std::string> asked;
  watchSounds([&](const std::string& sound) { asked.push_back(sound); });
  PushUI(UI_Seting_Main());
  tap(silence);
  // The music was named theme.wav, but the file asked for is theme.mp3.
  EXPECT_THAT(asked, testing::Not(testing::Contains("theme.mp3")));
  tap(silence);
  EXPECT_THAT(asked, testing::Contains("theme.mp3"));
  // The watcher refers to the local list asked, so it has to go before the test ends.
  watchSounds({});
}

TEST_F(Settings, LeadOutOfTheGameAfterAQuestion) {
  enterPracticeWorld();
  PushUI(UI_Seting_Main());
  tap(back);
  tap(no);
  EXPECT_TRUE(PlayerPool.getHero());
  tap(back);
  tap(yes);
  pass(0.2f);
  EXPECT_FALSE(PlayerPool.getHero());
  EXPECT_FALSE(isOpen("Seting_Main"));
}

}  // namespace
