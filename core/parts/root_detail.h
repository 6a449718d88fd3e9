// The weapon's frame. It lies on the table and can be turned over, with all that is on it.
#pragma once

#include <functional>
#include <map>
#include <optional>

#include "core/parts/detail_controller.h"
#include "engine/scene/footprint.h"

class RootDetail : public DetailController {
public:
    // How high its pivot lies once it is turned over. The loader works it out from the drawing, unless a part
    // that would hold it up moves out of the way then: the scene tells it.
    FIELD(float, turnedHeight, 0.0f, kFrom0);

    // So far something flies from it in games with shots: then that is in the picture, whichever side is up.
    FIELD(Object*, flightView, nullptr);

    bool isFlipped = false;
    // ... as conditions find it: while another side is foretold, on that.
    bool isFoundFlipped() const { return foretoldSide.value_or(isFlipped); }

    // The pose is turned over, or back, at once, and all that lies on the table goes round with it: it stays
    // in view. Fingers let go; loose parts lie on the table again.
    void Flip();
    // The right way up, and right on the table.
    void lieAsAtFirst();
    // Where what lay at that place when the game began lies now.
    Vec3 placeNow(Vec3 placeAtFirst) const {
        return isFlipped ? acrossTheMiddle(placeAtFirst) : placeAtFirst;
    }
    // It lies on that part, which has just been put on it, where that reaches further down than all others.
    void makeRoomFor(const DetailController& part);
    // How high the assembled weapon reaches, whichever side is up.
    float top() const { return height + turnedHeight; }

    // Do that to it, or to what it is on, while what lies loose on the table stays where it is.
    void moveAlone(const std::function<void()>& move);

    // The room that it takes on the table, without what a hand puts on it.
    const Footprint& footprint() const;

    void created() override;
    void onStart() override;
    void onGameStart() override;
    void physicsUpdate() override;
    void onAllDetach() override { lieAsAtFirst(); }
    void onAllAttach() override { lieAsAtFirst(); }

private:
    // How a loose part lay with either side of the weapon up, and where it was put down last.
    struct Lain {
        std::optional<Vec3> place[2];
        Quat turn[2] = {kNoRotation, kNoRotation};
        Vec3 putAt{0};
    };

    void turnTo(bool flipped);
    // So high it lies by what is on the weapon now.
    float heightToLie() const;
    // Whether that is on the weapon, and on nothing that has come off.
    bool carries(const Object* thing) const;
    void lift(float by);
    void layAsBefore(const std::vector<DetailController*>& loose);
    void goAcrossTheMiddle();
    Vec3 acrossTheMiddle(Vec3 place) const { return {2 * middle - place.x, place.y, place.z}; }

    friend class Foretold;
    mutable std::optional<bool> foretoldSide;
    mutable Footprint room;
    mutable unsigned roomSince = 0;  // so often had anything in the scene moved then
    std::map<const DetailController*, Lain> lain;
    float middle = 0;  // of all that lies on the table, from left to right
    float height = 0;  // of its pivot, the right way up
    float raised = 0;  // by what has been put on
    float lies = 0;    // its height without that
};
