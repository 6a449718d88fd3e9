// The lever that chooses how a weapon fires, and what the fire control asks of it.
#pragma once

#include "core/mechanisms/levers/selector.h"

// What the fire control asks of the part that chooses how a weapon fires.
class FireMode {
public:
    enum State { safe, single, automatic, burst };

    virtual ~FireMode() = default;
    virtual int fireMode() const = 0;
};

// It is a lever that chooses how its weapon fires, or whether.
bool setsFire(const DetailController& part);

// A weapon has those of its places whose angles are given. At each it clicks in, out of the finger's hold;
// one that goes on round takes it further.
class FireSelector : public Selector, public FireMode {
public:
    FIELD(Vec3, safeAngle, kNoAngle);
    FIELD(Vec3, singleAngle, kNoAngle);
    FIELD(Vec3, autoAngle, kNoAngle);
    FIELD(Vec3, burstAngle, kNoAngle);
    // Where it stands when a game begins: with the weapon assembled, and taken apart.
    FIELD(std::string, atStart, "safe");
    FIELD(std::string, atStartStripped, "safe");

    int fireMode() const override { return foundIn(); }
    // It is moved for the trigger's sake: to whatever that then fires.
    bool isAsGoodAsOn(int leg) const override { return leg != safe && fireMode() != safe; }
    void onTouch(Vec3 touch_position) override;
    void check(const Complaint& report) override;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { begin(atStart); }
    void afterOnAllDetach() override { begin(atStartStripped); }

private:
    void begin(const std::string& place);
};
