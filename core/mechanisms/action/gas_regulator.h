// The regulator of a gas system, with several settings. A touch turns it to the next one; when it can come
// out, a finger that holds it unscrews it instead.
#pragma once

#include "core/mechanisms/takedown/turned_part.h"

class GasRegulator : public TurnedPart {
public:
    FIELD(std::vector<float>, drives, kShare);  // how strongly a shot drives the action, for each setting
    FIELD(Vec3, settingTurn);                   // from one setting to the next
    FIELD(const Clip*, soundChange);

    RULE(Question, comesOut, toBeSaid);

    float drive() const { return drives[static_cast<size_t>(setting)]; }

    void created() override;
    void check(const Complaint& report) override;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override { set(0); }
    void afterOnAllDetach() override { set(0); }

private:
    void set(int next);

    Vec3 firstAngle{0};
    int setting = 0;
};
