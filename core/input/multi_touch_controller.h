// Turns fingers or the mouse into grabs of parts and, while no part is held, into moves of the camera.
#pragma once

#include <optional>

#include "engine/platform/input.h"
#include "engine/scene/component.h"
#include "engine/scene/sight.h"

class Camera;
class DetailController;
class GameController;

class MultiTouchController : public Component {
public:
    // How broad it is, as a fraction of the picture's height.
    static constexpr float kFingertip = 0.03f;

    // What the two finger slots hold; the mouse uses the first. A part that hands its finger on writes here.
    DetailController* touchedDetail_1 = nullptr;
    DetailController* touchedDetail_2 = nullptr;

    // A part, and where a finger takes hold of it.
    struct Hold {
        DetailController* part = nullptr;
        Vec3 point{0};
        float away = 0;  // of that from the finger's middle, in pixels
    };
    // What a finger takes whose middle comes down there, of all that is seen or felt within its reach: the
    // part nearest to the middle. A small one counts as a little nearer, one that a tutorial wants moved next
    // as half a fingertip nearer, and the frame, which can't be moved, as farther than all others.
    Hold takenAt(Vec2 screenPoint, float reach = kFingertip / 2) const;

    // The part that was seen where a finger came down last, though that may have taken another one.
    DetailController* pressedOn() const { return pressed; }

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
    // button all the way, but doesn't work a screw out.
    void letGo(int finger, Vec2 screenPoint);
    void letGoOfWhatHasFollowed();
    void release(DetailController*& slot);
    // The mouse has but one pointer. A part that has to be held while another one is moved stays in the hand
    // for a while after the mouse has left it.
    void keepForMouse(DetailController*& slot, Vec3 place);
    void holdForMouse();
    DetailController*& slotOf(int finger) { return finger == 1 ? touchedDetail_1 : touchedDetail_2; }
    // The part that a finger takes on that thing: it, or what carries it. One that only its catch or its
    // handle moves is taken by that.
    DetailController* takenOn(const Object& thing) const;
    Hold drawnAlong(const Ray& ray) const;
    Hold feltAlong(const Ray& ray) const;
    // Of which the least is taken: how far away it counts as, in pixels.
    float costOf(const Hold& hold) const;
    // A tutorial wants it moved next, or the part that it holds.
    bool isWanted(const DetailController& part) const;
    // The part itself, or the one that a tutorial wants on which it rides.
    DetailController* meantBy(DetailController& part) const;
    // The ghosts show what is next also through the part in which it lies, or through the frame. Pressed
    // there it is taken itself.
    Hold shownThrough(const Hold& hold, Vec2 screenPoint) const;
    // There is a tutorial that leads.
    bool isGuided() const;
    DetailController* seenAt(Vec2 screenPoint) const;
    // Take hold of it; the game then begins.
    void grab(int finger, Vec2 screenPoint);
    // The finger that holds a part has gone on to there.
    void drag(int finger, Vec2 screenPoint);
    // Where its part can't go that way, the finger takes the one that can: on which that one sits, or which
    // lies under it.
    void takeWhatFollows(int finger, Vec3 place);
    // It pulls along a small lever that lies on a slide: that is no way to turn it. A long pull takes the
    // slide; until then neither moves.
    bool isMeantForSlide(int finger, Vec3 place);
    void takeInstead(int finger, DetailController& other);
    std::vector<DetailController*> under(const Hold& hold) const;
    Vec3 GetTouchToMovePlanePoint(Vec2 screenPoint) const;
    bool isFree() const { return !touchedDetail_1 && !touchedDetail_2; }

    GameController* game = nullptr;
    const Camera* eye = nullptr;
    std::unique_ptr<Sight> sight;
    // How a finger has taken hold of its part, which has not moved since.
    struct Grip {
        Hold hold;
        Vec3 start{0};  // of the finger, on the table
        Vec3 place{0};  // of the part, and its turn
        Quat turn = kNoRotation;
    };
    Grip grips[2];
    struct Kept {
        DetailController* part = nullptr;
        Vec3 place{0};  // of the mouse when it left, on the table
        int step = 0;   // so many had been done
        int frames = 0;
    } kept;
    int stepAtPress = 0;            // so many had been done when a part was last taken
    int pressedFor = 0;             // frames since then
    std::optional<Vec2> leftAt[2];  // where the fingers have left whose parts still follow
    const DetailController* lastReleased = nullptr;
    DetailController* pressed = nullptr;
    bool wasByTouch = false;
    bool isMousePanning = false;  // pressed beside all parts
    // The fingers that are down: one that was on a part when the game ended doesn't go on with the picture.
    bool isForCamera = false;
    int touch1ID = 0;
    int touch2ID = 0;
    Vec2 mouseLastPos{0};  // where the last pan step ended
};
