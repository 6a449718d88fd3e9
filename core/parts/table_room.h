// The room over the table in which fingers carry loose parts. It is larger for a long weapon.
#pragma once

#include "engine/scene/component.h"

// Sits on an upright box that reaches beyond the picture of most weapons: fingers carry parts all over it.
class TableRoom : public Component {
public:
    static constexpr const char* name = "tableArea";

    FIELD(Vec2, enoughFor);                // the width and depth of a weapon that needs no larger table
    FIELD(std::vector<Object*>, growing);  // what is as much larger then: upright boxes, and what is seen

    // How a part is heard that falls on the table, by what most of it is made of and, if that is metal, by
    // its mass; it may say itself how it sounds.
    FIELD(const Clip*, soundWoodenFall);
    FIELD(const Clip*, soundPlasticFall);
    FIELD(const Clip*, soundLightFall);
    FIELD(const Clip*, soundMediumFall);
    FIELD(const Clip*, soundHeavyFall);
    FIELD(float, lightUpTo, kAbove0);
    FIELD(float, mediumUpTo, kAbove0);

    const Clip* soundOfFall(const Object& part, float mass) const;

    void created() override;
};
