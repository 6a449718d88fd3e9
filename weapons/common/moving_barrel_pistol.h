// What the games of pistols have alike whose slide leaves the frame forwards, with the barrel and the recoil
// spring in it.
#pragma once

#include "core/game/game_controller.h"
#include "core/mechanisms/action/rail_slide.h"
#include "core/mechanisms/action/slide_stop.h"
#include "core/mechanisms/feeding/magazine.h"
#include "core/mechanisms/fire_control/double_action.h"

class MovingBarrelPistol : public GameController {
public:
    PART(BoxMagazine*, magObj, "magazine");
    FIELD(RailSlide*, slideObj);
    FIELD(SlideStop*, slideStopObj);
    FIELD(SlideInsert*, barrelObj);
    FIELD(SlideInsert*, recoilObj, nullptr);  // where it comes out

protected:
    // Of barrel and spring, the first one named comes out of the slide first, and goes in last. A barrel that
    // comes out alone is both.
    void describe(SlideInsert* firstOut, SlideInsert* lastOut);
    using GameController::describe;

private:
    void describeSteps(const SlideInsert* firstOut, const SlideInsert* lastOut);
};

// Pistols whose barrel moves with the slide, with a hammer.
class HammerPistol : public MovingBarrelPistol {
public:
    FIELD(DoubleActionHammer*, hammerObj);
    FIELD(DoubleActionTrigger*, triggerObj);

protected:
    void describe(SlideInsert* firstOut, SlideInsert* lastOut);
    using GameController::describe;
    // The slide stop is also the pin that keeps the slide on, and a lever on the frame locks hammer, trigger
    // and slide. What else must hold for a hand on the pin to draw the slide to its mark is told here.
    void keepOnPin(FireSelector* safety, const Condition& mayDraw = {});
    // A lever of the frame keeps the slide on, and the safety lets the hammer down.
    void keepOnLever(TakeDownLever* lever, DecockingSafety* safety);
    // Until the trigger is nearly pulled a block keeps the firing pin back.
    Condition isPinFree() const;
};
