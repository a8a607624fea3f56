/*
 * Plays small files from a folder of the test's own on SDL's dummy audio driver and asks SDL_mixer
 * what is playing. Effects and music are counted apart: playing covers the effect channels, and
 * Mix_PlayingMusic tells of the music. The fixture also records the paths that watchSounds
 * reports, which show what a request was turned into. The last test stands alone and measures the
 * frequencies in a built sound file.
 */
#include "engine/sound.h"

#include <SDL_mixer.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <complex>
#include <numbers>

#include "own_files.h"

namespace {

// Plays sounds without an audio device.
class Sounds : public testing::Test, protected OwnFiles {
 protected:
  Sounds() {
    // Has to come before the audio device is opened, since SDL chooses the driver then.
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
  const std::string within = folder.substr(folder.rfind('/') + 1);  // the folders above may have the player's name
  // Three attempts leave two reports, so one of them stays quiet.
  EXPECT_THAT(problems, testing::ElementsAre(testing::StartsWith(within + "/sound/broken.mp3: not a sound"),
                                             testing::StartsWith(within + "/sound/broken.mp3: not a sound")));
}

TEST_F(Sounds, OurOwnStandInForTheOperators) {
  // The length of 44 is given because the header has zero bytes, at which a plain C string would
  // end. The request below names an mp3 that was never written, and the wav plays in its place.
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
  // Unlike the music, the effect from before isn't carried over to the next device, so the count
  // is 1 and not 2.
  EXPECT_EQ(playing(), 1);
}

TEST_F(Sounds, CanBeStoppedAfterTheirDeviceIsGone) {
  playEffect("sound/click.mp3");
  soundDevicesChange(/*lost=*/true);
  stopEffects();
  playEffect("sound/click.mp3");
  EXPECT_EQ(playing(), 1);
}

TEST_F(Sounds, AVoiceReplacesTheOneBefore) {
  playEffect("sound/click.wav", true);
  PlayOnlyOneEffect("sound/click.mp3");
  PlayOnlyOneEffect("sound/other.mp3");
  // The plain effect goes on beside the voices, of which the second has ended the first: 1 + 1.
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

TEST(OwnSounds, AreInTune) {
  SDL_AudioSpec form;
  Uint8* data = nullptr;
  Uint32 size = 0;
  ASSERT_TRUE(SDL_LoadWAV(BUILT_RESOURCES "/sound/kaiqiyinxiao.wav", &form, &data, &size));
  const auto* samples = reinterpret_cast<const Sint16*>(data);
  // Multiplies the samples by a unit vector that turns at the given frequency. What the sound has
  // at that frequency adds up, and the rest largely cancels out.
  const auto loudness = [&](double frequency) {
    std::complex<double> sum;
    for (Uint32 i = 0; i < size / 2; ++i)
      sum += std::polar(1., 2 * std::numbers::pi * frequency * i / form.freq) * static_cast<double>(samples[i]);
    return std::abs(sum);
  };
  // Each note must stand out against frequencies 1.5 percent beside it, about a quarter of a
  // semitone: 440 against 433.4 and 446.6.
  for (const double note : {440., 587.33})
    for (const double beside : {0.985, 1.015}) EXPECT_GT(loudness(note), 1.2 * loudness(beside * note)) << note;
  SDL_FreeWAV(data);
}

}  // namespace
