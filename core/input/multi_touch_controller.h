// Turns fingers or the mouse into grabs of parts and, while no part is held, into moves of the camera.
#pragma once

#include <optional>
#include <utility>

#include "core/input/grasp.h"
#include "core/parts/fingers.h"
#include "engine/platform/input.h"
#include "engine/scene/component.h"

class Camera;
class DetailController;
class Exercise;

class MultiTouchController : public Component, public Fingers {
public:
    bool keeps(const DetailController& part) const override { return kept.part == &part; }
    void give(int finger, DetailController& part) override;

    // What a finger takes that comes down there.
    using Hold = Grasp::Hold;
    Hold takenAt(Vec2 screenPoint, float reach = Grasp::kFingertip / 2) const {
        return grasp->takenAt(screenPoint, reach);
    }

    bool isTapping(const DetailController& part) const override;
    bool isAskedFor(const DetailController& part) const override;
    bool isMereTap(const DetailController& part) const override;
    bool isTapInVain(const DetailController& part) const override;
    bool isUnasked(const DetailController& part) const override {
        return &part == unasked[0] || &part == unasked[1];
    }
    std::optional<int> askedOf(const DetailController& part) const override;

    void onStart();
    void onUpdate();  // once a frame, before the parts move

    // What the user has in hand, or had last.
    const DetailController* lastHeld() const;

private:
    void OnHandheld();
    void OnDesktop();
    // Beside the parts. With touch control on the mouse is one finger, too.
    bool doesOneFingerPan() const;
    void panByTouches();
    void zoomByTouches();
    void touchParts();
    // From the mouse to fingers, or back.
    void changeOver();
    // Those on the scene: one that came down on a button is meant for that alone.
    std::vector<Touch> fingers() const;
    // The finger has left there. It lets go once the part has followed it to that place; a click presses a
    // button all the way, but doesn't work out a screw, or whatever else comes off.
    void letGo(int finger, Vec2 screenPoint);
    // It has only tapped on what the other finger has freed: that one still has the part.
    bool givesBack(int finger);
    void letGoOfWhatHasFollowed();
    void release(DetailController*& slot);
    // The mouse has but one pointer. A part that has to be held while another one is moved stays in the hand
    // for a while after the mouse has left it.
    void keepForMouse(DetailController*& slot, Vec3 place);
    void holdForMouse();
    // ... as it is needed for that one, or for any.
    bool isToBeKept(DetailController& part, DetailController* moved) const;
    DetailController*& slotOf(int finger) { return finger == 1 ? touchedDetail_1 : touchedDetail_2; }
    // A finger has it, and came down no longer ago than a tap lasts.
    bool isJustTaken(const DetailController& part) const;
    // The finger clicks on where it has just clicked.
    bool clicksAgain(Vec3 place) const;
    // ... on a lever, and that would go back to where it was: of a double click one is enough.
    bool wouldTakeBack(const DetailController& part, Vec3 place) const;
    // What a hand has just missed that comes down on bare table.
    Hold justMissed(Vec2 screenPoint) const;
    // Take hold of it; the game then begins.
    void grab(int finger, Vec2 screenPoint);
    // The finger that holds a part has gone on to there.
    void drag(int finger, Vec2 screenPoint);
    // Where it leads its part from there. One that only trembles leads nothing for which a lesson has no use.
    Vec3 whereLed(DetailController& part, Vec3 hand) const;
    // Where its part can't go that way, the finger takes the one that can: on which that one sits, or which
    // lies under it.
    void takeWhatFollows(int finger, Vec3 place);
    // It has pressed on the body of a part that its catch holds. Only its way tells whether it means that:
    // until then nothing moves.
    bool isMeantForCatch(int finger, Vec3 place);
    // It pulls along a small lever that lies on a slide, which is no way to turn it; or in free firing at
    // what the part is stowed in. A long pull that way takes the carrier; until then neither moves.
    bool isMeantForCarrier(int finger, Vec3 place);
    // Whoever is led and misses the way of his part doesn't mean one that nobody has asked for.
    bool mayTakeInstead(const DetailController& other) const;
    void takeInstead(int finger, DetailController& other);
    Vec3 GetTouchToMovePlanePoint(Vec2 screenPoint) const;

    Exercise* game = nullptr;
    const Camera* eye = nullptr;
    std::unique_ptr<Grasp> grasp;
    // How a finger has taken hold of its part, which has not moved since.
    struct Grip {
        Hold hold;
        Vec3 start{0};                                      // of the finger, on the table
        std::pair<Vec3, Quat> stand{Vec3(0), kNoRotation};  // of the part: its place, and its turn
        int leg = 0;                                        // ... and where that was on its way
        int frames = 0;                                     // since the finger came down
        std::vector<DetailController*> under = {};          // which may be barred while it is held
        std::optional<Vec3> heldBefore = {};  // by the other finger, which had freed it, and was there
        // Since then, by more than so many units.
        bool hasMoved(const DetailController& part, float slack = 0) const;
    };
    Grip grips[2];
    struct Kept {
        DetailController* part = nullptr;
        Vec3 place{0};  // of the mouse when it left, on the table
        int step = 0;   // so many had been done
        int frames = 0;
        bool hasServed = false;  // another part has been moved meanwhile
    } kept;
    Grip lastPress;                           // its frames count from when that part was let go
    int stepAtPress = 0;                      // so many had been done when a part was last taken
    const DetailController* unasked[2] = {};  // taken, though a tutorial had no use for it
    std::optional<Vec2> leftAt[2];            // where the fingers have left whose parts still follow
    DetailController* lastReleased = nullptr;
    bool wasTapped = false;  // that one
    bool wasByTouch = false;
    bool isMousePanning = false;  // pressed beside all parts
    // The fingers that are down: one that was on a part when the game ended doesn't go on with the picture.
    bool isForCamera = false;
    int touch1ID = 0;
    int touch2ID = 0;
    Vec2 mouseLastPos{0};  // where the last pan step ended
};
