#include "engine/audio/voices.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>

#include <algorithm>
#include <iterator>

#include "engine/audio/synth.h"

namespace {

constexpr int kVoices = 48;           // enough for automatic fire with its cases and echoes
constexpr double kLongestWait = 1.5;  // seconds
constexpr double kTimeToFall = 0.9;
constexpr double kPortion = 0.025;  // about as much a device mixes at a time: so far like pictures differ
constexpr size_t kHalves = 5;       // of a second, that tell what is needed

bool isPlaying(ALuint source) {
    ALint state = AL_STOPPED;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    return state == AL_PLAYING;
}

}  // namespace

void Lead::heed(double time, double mixed) {
    const double needed = mixed - time;
    if (mixed >= halfEnds) {
        most.push_front(needed);
        if (most.size() > kHalves) most.pop_back();
        halfEnds = mixed + 0.5;
    }
    most.front() = std::max(most.front(), needed);
    // What is needed again and again: a slow picture, or two of them, say nothing about the next ones.
    std::deque<double> sorted = most;
    std::ranges::sort(sorted);
    const double enough = *std::prev(std::ranges::upper_bound(sorted, sorted[sorted.size() / 2] + kPortion));
    // It falls evenly, for a burst may be heard.
    const double fallen = heeded == kNever ? enough : lead - excess * (mixed - heeded) / kTimeToFall;
    lead = std::max({enough, needed, fallen});
    excess = lead > enough ? std::max(excess, lead - enough) : 0;
    heeded = mixed;
}

Voices::Voices(ALCdevice* opened, const ALCint* format) : device(opened) {
    if (!device) return;
    context = alcCreateContext(device, format);
    if (!alcMakeContextCurrent(context)) return;
    for (int i = 0; i < kVoices; ++i) {
        Voice voice{};
        alGenSources(1, &voice.source);
        alGenBuffers(1, &voice.silence);
        alSourcei(voice.source, AL_SOURCE_RELATIVE, AL_TRUE);
        voices.push_back(voice);
    }
}

Voices::~Voices() {
    for (const Voice& voice : voices) {
        alDeleteSources(1, &voice.source);
        alDeleteBuffers(1, &voice.silence);
    }
    for (const auto& [clip, buffer] : buffers)
        alDeleteBuffers(1, &buffer);
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
}

double Voices::mixed() const {
    ALCint64SOFT nanoseconds = 0;
    alcGetInteger64vSOFT(device, ALC_DEVICE_CLOCK_SOFT, 1, &nanoseconds);
    return 1e-9 * static_cast<double>(nanoseconds);
}

void Voices::happensAt(double time) {
    if (voices.empty()) return;
    lead.heed(time, mixed());
    happening = time;
}

void Voices::play(const Clip& clip, float volume, float pitch) {
    if (voices.empty()) return;
    ALuint& buffer = buffers[&clip];
    if (!buffer) {
        alGenBuffers(1, &buffer);
        alBufferData(buffer, AL_FORMAT_MONO16, clip.samples.data(),
                     static_cast<ALsizei>(clip.samples.size() * sizeof(int16_t)), kSampleRate);
    }

    auto voice =
        std::find_if(voices.begin(), voices.end(), [](const Voice& v) { return !isPlaying(v.source); });
    if (voice == voices.end()) voice = voices.begin();
    std::rotate(voice, voice + 1, voices.end());
    voices.back().clip = &clip;
    const auto [source, silence, its] = voices.back();
    alSourceStop(source);
    alSourcei(source, AL_BUFFER, 0);
    // A source that begins within a buffer would fade in, and lose what a click is made of.
    const double wait = std::clamp(happening + lead.now() - mixed(), 0.0, kLongestWait);
    if (const auto samples = static_cast<size_t>(wait * pitch * kSampleRate)) {
        const std::vector<int16_t> nothing(samples);
        alBufferData(silence, AL_FORMAT_MONO16, nothing.data(),
                     static_cast<ALsizei>(samples * sizeof(int16_t)), kSampleRate);
        alSourceQueueBuffers(source, 1, &silence);
    }
    alSourceQueueBuffers(source, 1, &buffer);
    alSourcef(source, AL_GAIN, volume);
    alSourcef(source, AL_PITCH, pitch);
    alSourcePlay(source);
}

void Voices::setVolume(float volume) {
    if (!voices.empty()) alListenerf(AL_GAIN, volume);
}

std::vector<const Clip*> Voices::playing() const {
    std::vector<const Clip*> clips;
    for (const Voice& voice : voices) {
        if (isPlaying(voice.source)) clips.push_back(voice.clip);
    }
    return clips;
}
