#include "engine/audio/voices.h"

#include <algorithm>

#include "engine/audio/synth.h"

namespace {

constexpr int kVoices = 48;  // enough for automatic fire with its cases and echoes

constexpr int kLongestWait = 2 * kSampleRate;  // samples: a second, at twice the pitch

bool isPlaying(ALuint source) {
    ALint state = AL_STOPPED;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    return state == AL_PLAYING;
}

}  // namespace

Voices::Voices(const char* deviceName) : device(alcOpenDevice(deviceName)) {
    if (!device) return;
    context = alcCreateContext(device, nullptr);
    if (!alcMakeContextCurrent(context)) return;
    for (int i = 0; i < kVoices; ++i) {
        ALuint source = 0;
        alGenSources(1, &source);
        alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
        voices.push_back({source, nullptr});
    }
    alGenBuffers(1, &silence);
    const std::vector<int16_t> nothing(kLongestWait);
    alBufferData(silence, AL_FORMAT_MONO16, nothing.data(), kLongestWait * sizeof(int16_t), kSampleRate);
}

Voices::~Voices() {
    for (const Voice& voice : voices)
        alDeleteSources(1, &voice.source);
    for (const auto& [clip, buffer] : buffers)
        alDeleteBuffers(1, &buffer);
    if (silence) alDeleteBuffers(1, &silence);
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
}

void Voices::play(const Clip& clip, float volume, float pitch, float wait) {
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
    const ALuint source = voices.back().source;
    alSourceStop(source);
    alSourcei(source, AL_BUFFER, 0);
    // The silence has begun before, and its end comes when the clip is due.
    const int rest = std::clamp(static_cast<int>(wait * pitch * kSampleRate), 0, kLongestWait);
    const ALuint queue[] = {silence, buffer};
    alSourceQueueBuffers(source, 2, queue);
    alSourcei(source, AL_SAMPLE_OFFSET, kLongestWait - rest);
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
