// Components that follow the language: a picture, and the page about the current weapon.
#pragma once

#include "engine/scene/component.h"

class PictureView;
struct Picture;

// On an object with a PictureView: shows one picture in English and another one in all other languages.
class i18nImage : public Component {
public:
    FIELD(const Picture*, image_ru);
    FIELD(const Picture*, image_en);

    void Refresh();
    void sceneStart() override;

private:
    PictureView* image = nullptr;
};

// On an object with a Text.
class i18nWeaponInfo : public Component {
public:
    void Refresh();
    void sceneStart() override { Refresh(); }
};
