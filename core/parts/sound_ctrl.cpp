#include "core/parts/sound_ctrl.h"

void SoundCtrl::PlaySound(const Clip* audioClip, float volume) {
    if (!audioClip) return;
    isAbleToPlay.emplace(audioClip, true);
    audioSource->playOneShot(audioClip, volume);
}

void SoundCtrl::tryPlaySound(const Clip* audioClip, float volume) {
    if (!audioClip) return;
    bool& latch = isAbleToPlay.emplace(audioClip, true).first->second;
    if (latch) audioSource->playOneShot(audioClip, volume);
    latch = false;
}

void SoundCtrl::setCanPlay(const Clip* audioClip, bool canPlay) {
    if (audioClip) isAbleToPlay[audioClip] = canPlay;
}

bool SoundCtrl::isAllowedToPlay(const Clip* audioClip) const {
    const auto found = isAbleToPlay.find(audioClip);
    return found != isAbleToPlay.end() && found->second;
}
