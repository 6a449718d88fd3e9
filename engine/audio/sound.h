// Sounds: short clips, played over one another, each with its own volume and pitch.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

// A recording of kSampleRate, shared by name and held in memory.
struct Clip {
    std::string name;
    std::vector<int16_t> samples;       // one channel
    std::vector<Clip> otherTakes = {};  // the same thing recorded again; each time another one is played
};

// The clip of that name from the program's sounds, or null when there is none.
const Clip* findClip(std::string_view name);

// Start the clip. Without a sound device nothing is heard and nothing fails. The device opens beside the
// program when sound is first used here; what is played before it answers is not heard.
void playClip(const Clip& clip, float volume, float pitch);

// What is played from now on happens at that time, in seconds, by the game's own clock: steps that are done
// late or several at once sound as evenly as they follow each other there.
void soundsHappenAt(double time);

// The recording of it that comes next: never the one that came before.
const Clip& nextTake(const Clip& clip);

// Told of every clip as it starts, when set: so tests hear without a sound device.
extern std::function<void(const Clip& clip, float volume, float pitch)> onClipPlayed;

// The volume of everything, 0 to 1.
void setListenerVolume(float volume);
float listenerVolume();
