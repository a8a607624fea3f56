// Music and effects by their paths. A ".wav" path plays the ".mp3" of the same name, which the operator ships, or
// else our own ".wav"; a sound that is missing is passed over in silence, and so is everything on a device without sound.
#pragma once
#include <functional>
#include <string>
#include <string_view>

extern bool NO_SOUND_EFFECT;  // nothing begins to play; what plays can still be stopped
void silenceAll(bool);         // sets it, ends what plays, and brings the music back with the sound

void playMusic(std::string_view path, bool loop = false);  // in place of the music before
void pauseMusic();
void resumeMusic();
void stopMusic();

void playEffect(std::string_view path, bool loop = false);
void PlayOnlyOneEffect(std::string_view path);  // a voice: it replaces the one that still speaks
void stopEffects();

// Sees every sound that is asked for, whether it can be heard or not; for tests.
void watchSounds(std::function<void(const std::string& path)>);
