// Lets a panel of the menu come and go.
#pragma once

#include "engine/scene/component.h"

class GUIPanelAniCtrl : public Component {
public:
    FIELD(Vec2, slidesFrom, Vec2(0));   // where it comes from, in units beside its place
    FIELD(float, staysFor, 0, kFrom0);  // seconds, until it goes by itself; 0: it stays

    GUIPanelAniCtrl();

    void ShowPanel();
    void HidePanel();

    void created() override;
    void frameUpdate() override;

private:
    void place();

    Vec3 home{0};
    float age = 0;  // seconds since it was shown
};
