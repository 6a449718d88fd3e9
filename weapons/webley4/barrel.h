// The barrel, which tips down on its hinge, and what that takes along: the lock that holds it shut, the
// extractor, and the lever that keeps the cylinder on its axis.
#pragma once

#include "core/mechanisms/cylinder/cylinder.h"
#include "core/mechanisms/levers/selector.h"
#include "core/mechanisms/takedown/hinged_receiver.h"
#include "core/parts/part_of.h"

class webleyGameCtrl;

class webleyBarrel : public PartOf<webleyGameCtrl, HingedReceiver> {
protected:
    void describe(Legs& legs) override;
    void onAttachPhase(int nextPhase) override;
    void afterOnUpdate() override;
};

// Pushed aside it lets the barrel go. An open barrel keeps it off its rest, and it keeps the hammer up.
class webleyBarrelLock : public PartOf<webleyGameCtrl, DetailFixed> {
public:
    enum State { latched, pushed };

    FIELD(Curve, curveOnBarrel, kShare);  // where it rests, by how far the barrel is open
    FIELD(Curve, curveOnHammer);          // the angle of the hammer that lies on it, by how far it is pushed

    // The barrel has just closed, and has pushed it aside.
    void giveWay() { object->setLocalEuler(toAngle); }

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    Vec3 rest{0};
};

// It rises as the barrel opens. Near the end of that it trips and snaps back; it is caught again when the
// barrel closes.
class webleyExtractorLever : public PartOf<webleyGameCtrl, DetailFixed> {
public:
    webleyExtractorLever() { needs({"moveBoundsObj"}); }

    FIELD(Curve, curveConnected, kShare);  // how far it is lifted, by how far the barrel is open
    FIELD(const Clip*, soundDisConnect);

    bool isConnected = true;

protected:
    void afterOnAllAttach() override { begin(true); }
    void afterOnAllDetach() override { begin(false); }
    void afterOnUpdate() override;

private:
    void begin(bool connected);
};

// It stays with the frame while the barrel tips: only then can it be raised.
class webleyCylCamLever : public PartOf<webleyGameCtrl, LockLever> {
protected:
    void afterOnStart() override { raised = toAngle.y; }
    void afterOnUpdate() override;

private:
    float raised = 0;
};

// It is drawn off its axis to the rear, as far as the frame leaves room behind the open barrel.
class webleyCyl : public PartOf<webleyGameCtrl, Cylinder> {
public:
    FIELD(Curve, curve_p3, kShare);  // how far, by how far the barrel is open

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;

private:
    float reach = 1;
};
