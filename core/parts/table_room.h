// The room over the table in which fingers carry loose parts. It is larger for a long weapon.
#pragma once

#include "engine/scene/component.h"

// Sits on an upright box that is large enough for most weapons.
class TableRoom : public Component {
public:
    FIELD(std::vector<Object*>, growing);  // what is as much larger then: upright boxes, and what is seen

    void created() override;
};
