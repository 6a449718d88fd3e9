/*
 * Copies the settings held by PrefsController into the engine's shared volume, display options and
 * materials. It can run again after a change, since the looks are copied afresh from their
 * variants.
 */
#include "start/applied_settings.h"

#include "catalogue/prefs_controller.h"
#include "engine/audio/sound.h"
#include "engine/render/display_options.h"
#include "engine/render/material.h"

namespace {

// The shared material takes its plain look, that of the material called so with a 0 behind, or its fine one,
// with a 1.
Material& takeLook(const std::string& name, bool isFine) {
    Material& material = *findMaterial(name);
    material = *findMaterial(name + (isFine ? '1' : '0'));
    // The copy brought the variant's name along; the shared material keeps its own.
    material.name = name;
    return material;
}

}  // namespace

void applySettings() {
    using Prefs = PrefsController;
    setListenerVolume(Prefs::audioVolume);
    constexpr int kSamples[] = {0, 2, 4, 8};
    // Level 2 gives 4 samples; a level outside 0 to 3 leaves the number as it was.
    if (Prefs::AntialiasingLevel >= 0 && Prefs::AntialiasingLevel < 4)
        displayOptions().samples = kSamples[Prefs::AntialiasingLevel];
    displayOptions().syncInterval = Prefs::VSync ? 1 : 0;

    takeLook("xrayBlackMaterial", Prefs::xRayHiQuality);
    takeLook("xrayGreenMaterial", Prefs::xRayHiQuality);
    Material& wood = takeLook("woodMaterial", Prefs::Glossiness);
    if (Prefs::tableTextureID < 0 || Prefs::tableTextureID > 2) return;
    // Comes after takeLook, which overwrites the whole material and its textures with it.
    wood.textures["_MainTex"] = "wood" + std::to_string(Prefs::tableTextureID);
    const bool isDark = Prefs::tableTextureID == 0 && !Prefs::Glossiness;
    findMaterial("skyBoxMaterial")->textures["_Tex"] = isDark ? "sky_BLACK" : "sky_ENV1";
}
