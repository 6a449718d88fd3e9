// What fires the single-action revolver: a hammer with three notches, which a thumb cocks, and its trigger.
#pragma once

#include "core/mechanisms/fire_control/hammer.h"
#include "core/mechanisms/fire_control/trigger.h"
#include "core/parts/part_of.h"

class coltsaaGameCtrl;

class coltsaaHammer : public PartOf<coltsaaGameCtrl, NotchedHammer> {
public:
    enum Notch { down, safety, halfCock, cocked };

    FIELD(Vec3, SafeAngle);
    FIELD(Vec3, HalfCockAngle);
    FIELD(Vec3, CockedAngle);
    FIELD(const Clip*, soundOnSafe);
    FIELD(const Clip*, soundOnHalfCock);
    FIELD(const Clip*, soundCock);

    // It lies in one of the notches below the last, which then hold the trigger too.
    bool isBlockingTrigger() const;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { beginOnNotch(down); }
    void afterOnAllDetach() override { beginOnNotch(halfCock); }
    void afterOnUpdate() override;
    Vec3 limitAngle() const override;

private:
    static constexpr float kNone = 360;
    // How far it is drawn back from the notch that would catch it, in degrees; `kNone` without one.
    float aboveNotch() const;

    bool hasWayToNotch = false;  // let go, it is heard falling into that
};

class coltsaaTrigger : public PartOf<coltsaaGameCtrl, Trigger> {
public:
    FIELD(Vec3, onCockedAngle);  // where a cocked hammer lets it rest
    FIELD(Vec3, blockedAngle);   // as far as it goes while the hammer lies in a notch

protected:
    Vec3 restAngle() const override;
    Vec3 limitAngle() const override;
};
