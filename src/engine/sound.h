// Plays music and sound effects by their paths. For a ".wav" path, an ".mp3" of the same name, which the operator ships, is
// preferred to our own ".wav". Missing sounds and devices without sound are ignored.
#pragma once
#include <functional>
#include <string>
#include <string_view>

extern bool NO_SOUND_EFFECT;  // while set, no sound starts; those that play can still be stopped
void silenceAll(bool);        // sets it and stops all sounds; false starts the music again

void playMusic(std::string_view path, bool loop = false);  // replaces the present music
void pauseMusic();
void resumeMusic();
void stopMusic();

void playEffect(std::string_view path, bool loop = false);
void PlayOnlyOneEffect(std::string_view path);  // for voices: replaces the one that is still speaking
void stopEffects();

// The device has got or lost loudspeakers or headphones. `lost`: those that played are gone, and others take over.
void soundDevicesChange(bool lost);

// Calls the function for each sound that is to be played, even if the device has no sound. For tests.
void watchSounds(std::function<void(const std::string& path)>);
