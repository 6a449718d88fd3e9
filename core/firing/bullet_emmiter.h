// The one cartridge that a weapon feeds, chambers, fires and throws out. It stands for every cartridge in
// turn; what flies out is a loose shell of the pool.
#pragma once

#include "core/firing/bullet_pool.h"
#include "core/firing/primer.h"
#include "core/parts/detail_controller.h"

// The radius of a cartridge ahead of its rim; `scale` is that of the scene.
float girthOf(const Model& cartridge, float scale);

class BulletEmmiter : public DetailController, public Primer {
public:
    // In brackets: the words in which accounts of rules and refusals tell it.
    enum State {
        magazin,  // on top of the magazine ("on the magazine")
        zatvor,   // before the bolt, or in the chamber ("chambered", "in the chamber")
        emmited   // thrown out, or not there yet: the chamber is empty ("gone")
    };

    PART(BulletPool*, bulletPoolObj, "cases");
    PART(BulletShell*, Bullet, "shell");     // has the looks of the live and the spent cartridge
    FIELD(Object*, zatvorBounds);            // from the chamber to where the cartridge is thrown out
    FIELD(Object*, magazinBounds, nullptr);  // from its place on the magazine into the chamber
    FIELD(Object*, ZatvorBulletPos);         // on the bolt, before its face: it settles there
    FIELD(const Clip*, BulletFlyOutSound);
    // Where one falls out that finds no chamber before it, and how strongly, as a share of the usual force;
    // without it that one leaves through the port as well.
    FIELD(Object*, OpenBreechPort, nullptr);
    FIELD(float, openBreechForce, 1.0f, kFrom0);

    int state = emmited;
    bool isFired = false;

    int standing() const override { return state; }
    std::string stateName(int itsState) const override;
    // A live one is in the chamber.
    bool isChambered() const { return foundIn() == zatvor && !isFired; }
    bool isLive() const override { return isChambered(); }

    // The bolt that holds it.
    const DetailController* movesAfter() const override {
        return ZatvorBulletPos->parent()->get<DetailController>();
    }

    void measure() override;
    void onStart() override;
    void onAllDetach() override;
    void onAllAttach() override;
    void onUpdate() override;

    virtual void Fire();
    void takeBlow() override;
    void Unload();
    virtual void Emmit();
    void FallOut();
    virtual void OnMagazin();
    virtual void OnZatvor();
    bool isBulletFired() const { return isFired; }

protected:
    void show(const Model* cartridge);
    Vec3 boreAxis() const;
    float girth() const;
    // A way begins, or ends, so far ahead of where the scene tells it, as the bolt's face does.
    void shift(Object* point) const;

private:
    void leave();

    float faceAhead = 0;  // of the place told as the chamber, in a closed weapon
};
