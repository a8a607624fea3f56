#include "engine/sound.h"

#include <SDL_mixer.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "own_files.h"

namespace {

// Plays sounds without an audio device.
class Sounds : public testing::Test, protected OwnFiles {
 protected:
  Sounds() {
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
    std::string silence;
    for (int frame = 0; frame < 400; ++frame) silence += std::string("\xFF\xFB\x90\xC4", 4) + std::string(413, '\0');
    write("sound/click.mp3", silence);
    write("sound/other.mp3", silence);
    watchSounds([this](const std::string& path) { asked.push_back(path); });
  }
  static int playing() { return Mix_Playing(-1); }
  std::vector<std::string> asked;
};

TEST_F(Sounds, OfWavPathsTheMp3PlaysAndMissingOnesAreSilent) {
  playEffect("sound/click.wav");
  EXPECT_EQ(playing(), 1);
  playEffect("sound/missing.wav");
  playMusic("sound/missing.wav");
  EXPECT_EQ(playing(), 1);
  EXPECT_FALSE(Mix_PlayingMusic());
  EXPECT_THAT(asked, testing::ElementsAre("sound/click.mp3", "sound/missing.mp3", "sound/missing.mp3"));
  EXPECT_THAT(problems, testing::IsEmpty());
}

TEST_F(Sounds, BrokenOnesAreToldByTheirFile) {
  write("sound/broken.mp3", "no sound at all");
  playEffect("sound/broken.mp3");
  playEffect("sound/broken.mp3");
  playMusic("sound/broken.mp3");
  EXPECT_THAT(problems, testing::ElementsAre(testing::HasSubstr("sound/broken.mp3: not a sound"),
                                             testing::HasSubstr("sound/broken.mp3: not a sound")));
}

TEST_F(Sounds, OurOwnStandInForTheOperators) {
  write("sound/own.wav",
        std::string("RIFF\x2C\x08\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x22\x56\0\0\x44\xAC\0\0\2\0\x10\0data\x08\x08\0\0", 44) +
            std::string(2056, '\0'));
  playEffect("sound/own.mp3");
  EXPECT_EQ(playing(), 1);
}

TEST_F(Sounds, GoOnWithTheNextDeviceWhenTheirsIsGone) {
  playMusic("sound/other.mp3", true);
  playEffect("sound/click.mp3");
  soundDevicesChange(/*lost=*/true);
  EXPECT_TRUE(Mix_PlayingMusic());
  playEffect("sound/click.mp3");
  EXPECT_EQ(playing(), 1);
}

TEST_F(Sounds, AVoiceReplacesTheOneBefore) {
  playEffect("sound/click.wav", true);
  PlayOnlyOneEffect("sound/click.mp3");
  PlayOnlyOneEffect("sound/other.mp3");
  EXPECT_EQ(playing(), 2);
  stopEffects();
  EXPECT_EQ(playing(), 0);
}

TEST_F(Sounds, MusicPausesAndCanBeStoppedWhileSoundIsOff) {
  playMusic("sound/click.wav", true);
  EXPECT_TRUE(Mix_PlayingMusic());
  pauseMusic();
  EXPECT_TRUE(Mix_PausedMusic());
  resumeMusic();
  EXPECT_FALSE(Mix_PausedMusic());
  NO_SOUND_EFFECT = true;
  playEffect("sound/click.wav");
  playMusic("sound/other.wav");
  EXPECT_EQ(playing(), 0);
  EXPECT_TRUE(Mix_PlayingMusic());
  stopMusic();
  EXPECT_FALSE(Mix_PlayingMusic());
}

}  // namespace
