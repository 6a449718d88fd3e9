// The bolt carrier, with the jam it may suffer, and the charging handle that draws it back.
#pragma once

#include "core/mechanisms/action/slide.h"
#include "core/parts/part_of.h"

class m4a1GameController;

class m4a1Slide : public PartOf<m4a1GameController, Slide> {
public:
    enum Phase { inside, comingOut };

    FIELD(Object*, PreAttachedBounds);        // from the rear stop out of the receiver
    FIELD(Object*, handler2SlidePusher);      // of the charging handle: draws the carrier back,
    FIELD(Object*, handler2SlideBackPusher);  // and pushes it forward
    FIELD(float, jamPlace, 0.0f, kShare);     // how far open a jam leaves it; 0 where it never jams
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

    bool isJamed = false;
    int jamCondition = 300;  // the next jam comes after so many shots

    bool isWorking() const override;
    bool isSprung() const override;
    // Choose when the next jam comes: the first one after a long time, and others soon after a jam.
    void InitiateJam(bool isNotFirstTime);
    void PushByForwardAssist(float share) override;

protected:
    void describe(Legs& legs) override;
    void afterOnAllAttach() override;
    void afterOnAllDetach() override;
    void afterOnUpdate() override;
    void endRecoil() override;

private:
    bool canAttachTheSlide() const;

    float jamStop = 0;      // a jammed carrier closes so far
    bool isHooked = false;  // the charging handle has drawn it back, and takes it along forward, too
};

class m4a1Handler : public PartOf<m4a1GameController, DetailDetachable> {
public:
    enum Phase { inside, comingOut };

    FIELD(Object*, AttachedBounds);  // from where it is latched to where it has drawn the carrier fully back
    FIELD(Object*, PreAttachedBounds);                // on from there, out of the receiver
    FIELD(Object*, slide2HandlerPusher);              // of the carrier: takes the free handle along forward,
    FIELD(Object*, slide2HandlerBackPusher);          // and draws it back
    PART(DetailController*, lockObj, "handleLatch");  // its latch
    FIELD(const Clip*, soundIn);
    FIELD(const Clip*, soundOut);

protected:
    void describe(Legs& legs) override;
    void afterOnUpdate() override;
};
