#include "engine/sound.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <map>
#include <memory>
#include <optional>
#include <utility>

#include "engine/change.h"
#include "engine/files.h"
#include "engine/log.h"

bool NO_SOUND_EFFECT = false;

namespace {

constexpr int voiceChannel = 0;

std::function<void(const std::string&)> watcher;

// Sound files are read into memory: Windows couldn't replace an open file in an update, and SDL never closes a broken one.
struct SoundFile {
  explicit SoundFile(const std::string& path) : content(SDL_LoadFile(path.c_str(), &size), SDL_free) {}
  SDL_RWops* open() const { return SDL_RWFromConstMem(content.get(), static_cast<int>(size)); }
  std::size_t size = 0;
  std::unique_ptr<void, decltype(&SDL_free)> content;
};

Mix_Music* music = nullptr;
// As long as the music plays; never destroyed, since SDL's thread may play until the process has ended.
auto& musicFile = *new std::optional<SoundFile>;
std::string melody;  // the music that loops, also while the sound is off

std::optional<bool> opened;                 // whether there is a device; empty until a sound needs one
std::map<std::string, Mix_Chunk*> effects;  // stay in memory: they are short and often played

bool openDevice() {
  static const bool started = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
  if (started && SDL_GetNumAudioDevices(0) == 0) {
    debugLog("no sound: this device has no loudspeakers");
    return false;
  }
  if (!started || Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) != 0) {
    debugLog("no sound: ", SDL_GetError());
    return false;
  }
  Mix_AllocateChannels(32);
  Mix_ReserveChannels(1);
  return true;
}

// Opens the device with the first sound, so that it doesn't slow down the start.
bool ready() {
  if (!opened) opened = openDevice();
  return *opened;
}

// The file to play, or "" for none. Our own sounds replace missing ones of the operator.
std::string wanted(std::string_view path) {
  std::string name(path);
  for (std::size_t at; (at = name.find(".wav")) != name.npos;) name.replace(at, 4, ".mp3");
  if (watcher) watcher(name);
  if (NO_SOUND_EFFECT) return {};
  std::string file = findFile(name);
  if (file.empty() && name.ends_with(".mp3")) file = findFile(name.substr(0, name.size() - 4) + ".wav");
  return file.empty() || !ready() ? std::string() : file;
}

void reportNoSound(const std::string& file) { reportProblem(nameInLog(file), ": not a sound: ", Mix_GetError()); }

void play(std::string_view path, int channel, bool loop) {
  const std::string file = wanted(path);
  if (file.empty()) return;
  const auto [known, isNew] = effects.try_emplace(file);
  if (isNew && !(known->second = Mix_LoadWAV_RW(SoundFile(file).open(), true))) reportNoSound(file);
  if (known->second) Mix_PlayChannel(channel, known->second, loop ? -1 : 0);
}

void endMusic() {
  if (!music) return;
  Mix_HaltMusic();
  Mix_FreeMusic(std::exchange(music, nullptr));
  musicFile.reset();
}

// The next sound opens a device again, which may need the effects in another form.
void closeDevice() {
  endMusic();
  if (opened.value_or(false)) Mix_CloseAudio();
  for (const auto& [file, effect] : std::exchange(effects, {})) Mix_FreeChunk(effect);
  opened.reset();
}

void playMelody() {
  if (!melody.empty()) playMusic(std::string(melody), true);
}

}  // namespace

void silenceAll(bool silent) {
  if (!changeTo(NO_SOUND_EFFECT, silent)) return;
  if (silent) closeDevice();  // an open one costs power even in silence
  else playMelody();
}

void playMusic(std::string_view path, bool loop) {
  melody = loop ? path : "";
  const std::string file = wanted(path);
  if (file.empty()) return;
  endMusic();
  musicFile.emplace(file);
  music = Mix_LoadMUSType_RW(musicFile->open(), file.ends_with(".mp3") ? MUS_MP3 : MUS_WAV, true);
  if (music) Mix_PlayMusic(music, loop ? -1 : 0);
  else reportNoSound(file);
}
void pauseMusic() {
  if (music && !NO_SOUND_EFFECT) Mix_PauseMusic();
}
void resumeMusic() {
  if (music && !NO_SOUND_EFFECT) Mix_ResumeMusic();
}
void stopMusic() {
  melody.clear();
  endMusic();
}

void playEffect(std::string_view path, bool loop) { play(path, -1, loop); }
void PlayOnlyOneEffect(std::string_view path) { play(path, voiceChannel, false); }
void stopEffects() {
  if (opened.value_or(false)) Mix_HaltChannel(-1);  // SDL would crash here after it has closed a device
}

void soundDevicesChange(bool lost) {
  if (opened.value_or(true) && !lost) return;
  closeDevice();
  playMelody();
}

void watchSounds(std::function<void(const std::string&)> watch) { watcher = std::move(watch); }
