#include "core/firing/flame_emmiter.h"

#include "catalogue/prefs_controller.h"
#include "core/parts/workbench.h"
#include "engine/platform/window.h"

COMPONENT(FlameEmmiter);

void FlameEmmiter::sceneStart() {
    audioVolume = 1;
    flashType = Default;
    onStart();
}

void FlameEmmiter::Fire() {
    FireFlameBegin();
    Vibrate();
}

void FlameEmmiter::Vibrate() {
    if (PrefsController::vibrateOnFire) vibrate();
}

void FlameEmmiter::FireFlameBegin() {
    AudioSource& source = *object->get<AudioSource>();
    source.pitch = isTimeDepended ? 1 - 0.25f * static_cast<float>(game->timeScaleLevel) : 1;
    ParticleSystem* const flames[] = {psDefault, psMuzzle, psSilencer};
    const Clip* const sounds[] = {soundDefault, soundMuzzle, soundSilent};
    if (flames[flashType]) flames[flashType]->play();
    // A muzzle device without a sound of its own sounds like the bare muzzle.
    source.playOneShot(sounds[flashType] ? sounds[flashType] : soundDefault, audioVolume);
    // Shots that follow each other closely share the end of the first.
    if (!isCallPending()) callLater(lifetime, [this] { FireFlameEnd(); });
}

void FlameEmmiter::FireFlameEnd() {
    for (ParticleSystem* flame : {psDefault, psMuzzle, psSilencer}) {
        if (flame && flame->isPlaying()) flame->stop();
    }
}
