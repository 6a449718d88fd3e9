// Gives a part its weapon's own controller, through which it reaches its siblings.
#pragma once

//   class PM_zatvor : public PartOf<PMGameController, StatefulPart> { ... weapon().objSkoba ... };
template <class Weapon, class Base>
class PartOf : public Base {
protected:
    Weapon& weapon() const { return static_cast<Weapon&>(*this->game); }
};
