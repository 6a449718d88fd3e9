// The trigger of a pistol whose sear holds a striker.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/mechanisms/fire_control/striker.h"

// Its pull draws the striker a little further back, then lets it go. It comes forward only while the sear
// holds that, so before the slide is drawn back it lies at the rear.
class StrikerTrigger : public Trigger {
public:
    FIELD(Striker*, striker);
    FIELD(Slide*, slide);
    FIELD(float, draws, 0.0f);          // so far it draws the striker back, as a share of that one's way
    FIELD(float, releasePull, 0.9f);    // so far pulled, it lets it go,
    FIELD(float, connectsBelow, 0.2f);  // and once the slide has cut it off it has to come forward so far
    // The blade in its face: out at `fromAngle`, pressed at `toAngle`.
    FIELD(DetailController*, bladeObj, nullptr);
    // As far as it goes without the blade, if that stops it. Its second collider is the place beside that.
    FIELD(Vec3, blockedAngle, kNowhere);
    FIELD(const Clip*, soundConnect);

    void onTouchDown(Vec3 touch_position, Vec3 pivot_point, int touchIndex) override;

protected:
    Vec3 restAngle() const override { return striker->isCocked ? toAngle : fromAngle; }
    Vec3 limitAngle() const override;
    void afterOnStart() override;
    void afterOnAllAttach() override;
    void afterOnUpdate() override;

private:
    static constexpr Vec3 kNowhere{-1};

    bool isDisconnected = false;  // by the slide, until it is let go
    bool isBladePressed = false;  // by the finger that holds it
};
