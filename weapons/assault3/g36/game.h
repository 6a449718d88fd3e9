// The game of the G36 rifle: its parts, its steps and what must hold for each of them.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/carrier_group.h"
#include "core/mechanisms/action/gas_piston.h"
#include "core/mechanisms/action/rotating_bolt.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/action/swing_handle.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/fire_group.h"
#include "core/mechanisms/furniture/folding_stock.h"
#include "core/mechanisms/takedown/hinged_part.h"
#include "core/mechanisms/takedown/rail_part.h"
#include "core/parts/root_detail.h"
#include "weapons/assault3/g36/parts.h"

using g36Pin = WorkingPin;
using g36Buttstock = SideFoldingStock;
using g36Handguard = LatchedPart;
using g36Grip = LatchedPart;  // with the trigger group
using g36MagHousing = HungHousing;
using g36Mag = BoxMagazine;
using g36MagBullets = CartridgeSet;
using g36Piston = GasPiston;
using g36Slide = ThrownCarrier;
using g36Handler = SwingHandle;
using g36Bolt = RotatingBolt;
using g36BoltPin = WorkingPin;     // cam pin
using g36StrikerPin = WorkingPin;  // retains the firing pin
using g36Striker = CarriedStriker;
using g36Selector = FireSelector;
using g36Trigger = HookedTrigger;
using g36Hammer = SearedHammer;
using g36AutoSear = AutomaticSear;
using g36SlideStop = SlideStop;
using g36BulletEmmiter = FeedingEmmiter;

// Holds the rifle's parts and the helpers by which its rules address them as groups. The three
// loose pins are interchangeable, so a rule asks whether a hole is filled and not where a certain
// pin is. Three holes hold the rifle together and four store pins, so with three pins at least one
// store is empty at any time.
class g36GameCtrl : public GameController {
public:
    // The pins fit all of these. The stock keeps those that are out.
    enum Hole { rear, front, inHandguard, store1, store2, store3, store4 };

    FIELD(RootDetail*, G36Root);
    // A number tells only the pins apart, not their places: any of the three may sit in the rear
    // hole. Use isPinned for a question about a hole.
    FIELD(g36Pin*, PinObj1);
    FIELD(g36Pin*, PinObj2);
    FIELD(g36Pin*, PinObj3);
    FIELD(g36Buttstock*, buttstockObj);
    FIELD(g36Handguard*, handguardObj);
    FIELD(g36Grip*, gripObj);
    FIELD(g36Mag*, magazineObj);
    FIELD(MagazineCatch*, magLockObj);
    FIELD(g36MagHousing*, magHousingObj);
    // Typed as the general GasRod, so only that class's members can be reached through this field,
    // not those g36OpRod adds.
    FIELD(GasRod*, opRodObj);
    FIELD(g36Piston*, pistonObj);
    FIELD(g36Recoil*, recoilObj);
    FIELD(g36Slide*, slideObj);  // bolt carrier
    FIELD(g36Handler*, handlerObj);
    FIELD(g36Bolt*, boltObj);
    // This pin and boltPinObj share their class with the three pins above but belong to the
    // carrier group. They are not in pins() and don't count for isPinned.
    FIELD(g36StrikerPin*, strikerPinObj);
    FIELD(g36Striker*, strikerObj);
    FIELD(g36BoltPin*, boltPinObj);
    FIELD(g36Selector*, selectorObj);
    FIELD(g36Trigger*, triggerObj);
    FIELD(g36Hammer*, hammerObj);
    FIELD(Disconnector*, disconnectorObj);
    FIELD(g36AutoSear*, autoSearObj);
    FIELD(BulletFired*, BulletFiredObj);
    FIELD(g36BulletEmmiter*, BulletEmmiterObj);
    FIELD(g36SlideStop*, slideStopObj);
    FIELD(Extractor*, extractorObj);
    FIELD(Object*, barrelObj);

    void StartGame(GameMode mode) override;

protected:
    void describe() override;

private:
    // Built anew on each call from the current fields. The five pointers are passed by position,
    // so their order must match that of CarrierGroup.
    CarrierGroup carrierGroup() const { return {slideObj, boltObj, boltPinObj, strikerObj, strikerPinObj}; }
    // Returns a copy of the pointers, so changing the array doesn't change the fields.
    std::array<g36Pin*, 3> pins() const { return {PinObj1, PinObj2, PinObj3}; }
    // One of the three pins sits there.
    Condition isPinned(Hole hole) const;
    void describeSteps();
    void describeTouch();
    void describeLooks();
    void describeFurniture();
    void describeAction();
};
