// Gives a part its weapon's own controller, through which it reaches its siblings.
#pragma once

//   class APS_spusk : public PartOf<APSGameController, DoubleActionTrigger> { ... weapon().safetyObj ... };
template <class Weapon, class Base>
class PartOf : public Base {
protected:
    Weapon& weapon() const { return static_cast<Weapon&>(*this->game); }
};
