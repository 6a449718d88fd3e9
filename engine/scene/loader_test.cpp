/*
 * Checks the loader through small scenes written as text, and copying and timed calls on scenes
 * made by hand. Sample is the component that most of them are about: its fields cover the kinds of
 * value and the limits that a scene can set. Some tests load a clean scene and compare places with
 * the drawing; others load damaged text and look for each message with its file and line. The
 * expected lines are counted in the raw strings, so a line added to such a text shifts them.
 */
#include "engine/scene/loader.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/scene/collider.h"
#include "engine/scene/model_view.h"
#include "testing/scene_text.h"

// Stands for a weapon's part: something of every kind that a scene can set.
class Sample : public Component {
public:
    // Makes `press` known by name, so that an action such as `lever.press 2` finds it.
    Sample() { offer("press", &Sample::press); }

    // Has no default and so is required. That is why nearly every Sample below is given a path,
    // even where the test is about something else.
    FIELD(Object*, path);
    FIELD(Object*, place, nullptr);
    FIELD(Vec3, openAngle, 0.0f);
    // Above 0 means that 0 itself is refused, as the damaged cases below check.
    FIELD(float, speed, 1, kAbove0);
    FIELD(int, count, 1, Range{1, 9});
    // Unlike kShare, which lets 0 through, this one wants more than 0; both end at 1.
    FIELD(float, way, 1, kSomeShare);
    FIELD(std::vector<float>, shares, std::vector<float>(), kShare);
    // The limit holds for the second number of each point only: [3, 0] is fine though 3 is above
    // 1, while [3, 1.1] is refused.
    FIELD(Curve, sharesOnWay, Curve(), kShare);
    FIELD(Curve, curve, Curve());
    // Points to the component and not to its object, so naming an object without a Sample is a
    // mistake.
    FIELD(Sample*, partner, nullptr);
    FIELD(Object*, tip, nullptr);
    FIELD(Object*, pointerObj, nullptr);
    // The name in quotes is the usual part, tried after the names made from the field's own. The
    // three fields with `pointer` check that order and the leaving out.
    PART(Object*, tipObj, "pointer", nullptr);
    PART(Object*, needleObj, "pointer", nullptr);
    PART(Object*, noNeedleObj, "pointer", nullptr);
    FIELD(std::vector<Object*>, rounds, std::vector<Object*>());
    FIELD(std::vector<Action>, actions, std::vector<Action>());

    void press(int by) { pressed += by; }
    int pressed = 0;
};
// Lets `class: Sample` in a scene find the type by its name.
COMPONENT(Sample);

namespace {

using testing::HasSubstr;
}  // namespace

// One clean scene for nearly all that a part can be told. The lever starts turned by 90 degrees,
// so that mixing up its axes with the frame's would show.
TEST(Loader, TurnsADrawingIntoPartsThatRideOnEachOther) {
    const SceneText loaded(R"(
scale: 100
axes: {x: forward, z: up}
points: {muzzle: [150, 10]}
parts:
  frame:
    at: [50, 0]
    table: [0, 0]
    fromAngle: [0, 0, 180]
    shape: {material: steel, box: [0..100, -20..0, 20]}
    class: Sample
    path: {at: [50, 0], to: [60, 0]}
  lever:
    class: Sample
    at: [70, 10]
    angle: openAngle
    openAngle: [0, 90, 0]
    count: 9
    way: 1
    shares: [0, 1]
    sharesOnWay: [[0, 1], [3, 0]]
    points: {rest: [0, 0], pulled: {at: [-20, 0], zone: 30}, off: [-20, 30]}
    path: rest > pulled > off
    place: muzzle
    partner: frame
    noNeedleObj: ~
    rounds:
      - {count: 3, at: [80, 10], step: [0, -5]}
      - {count: 3, at: [80, -5], step: [0, -5], bend: 90, zigzag: [2, 0]}
    actions: [lever.press 2]
    curve: [[0, 0], [1, 5]]
  tip: {on: lever, at: [80, 10]}
  pointer: {on: lever, at: [80, 10], facing: [0, 1]}
)");
    // Shows the mistakes themselves when it fails, and stops before the objects are looked up.
    ASSERT_TRUE(loaded.report.isClean()) << loaded.report.toText();
    Object* frame = loaded.scene->find("frame");
    Object* lever = loaded.scene->find("lever");
    const Sample* sample = lever->get<Sample>();
    // The frame lies on its right side: forward is to the left, and up away from the user.
    const auto isDrawnAt = [&](const Object* object, float forward, float up) {
        // The frame is drawn at 50 and the scale is 100, so a thing drawn at [70, 10] lies at
        // (-0.2, 0, 0.1) from it.
        const Vec3 place = frame->position() + Vec3(-(forward - 50), 0, up) / 100.0f;
        return same(object->position(), place);
    };
    EXPECT_TRUE(isDrawnAt(lever, 70, 10));
    EXPECT_TRUE(isDrawnAt(loaded.scene->find("tip"), 80, 10));
    EXPECT_TRUE(isDrawnAt(sample->path, 70, 10));
    // The lever's points count from the lever: `pulled` is [70 - 20, 10]. Each point of a path is
    // the child of the one before.
    EXPECT_TRUE(isDrawnAt(sample->path->child(0), 50, 10));
    // A point of the scene, in contrast, is read straight off the drawing.
    EXPECT_TRUE(isDrawnAt(sample->place, 150, 10));
    EXPECT_TRUE(isDrawnAt(sample->path->child(0)->child(0), 50, 40));
    // The third of the first row: two steps of -5 down from 10.
    EXPECT_TRUE(isDrawnAt(sample->rounds[2], 80, 0));
    // `bend` has turned the step of 5 down into 5 forward, which gives 85, and the zigzag sets
    // every second one 2 further: 87.
    EXPECT_TRUE(isDrawnAt(sample->rounds[4], 87, -5)) << "forward of the one before, and aside";
    // Turned once more, the step goes 5 up, from -5 to 0, and the zigzag is back at 85.
    EXPECT_TRUE(isDrawnAt(sample->rounds[5], 85, 0)) << "up from there";
    // `angle: openAngle` borrows the value of that field.
    EXPECT_EQ(lever->localEuler(), Vec3(0, 90, 0));
    EXPECT_TRUE(same(loaded.scene->find("tip")->forward(), lever->forward()));
    // Drawn as facing up, which for a frame on its side is its own forward.
    EXPECT_TRUE(same(loaded.scene->find("pointer")->forward(), frame->forward()));
    EXPECT_TRUE(same(sample->path->right(), frame->right()))
        << "a path has the axes of what the part rides on";
    EXPECT_EQ(sample->path->child(0)->layer(), Layer::zone);
    // The scene names an object; the field gets the Sample on it.
    EXPECT_EQ(sample->partner, frame->get<Sample>());
    EXPECT_EQ(sample->tip, loaded.scene->find("tip")) << "by the field's own name";
    EXPECT_EQ(sample->pointerObj, loaded.scene->find("pointer")) << "... without its ending";
    EXPECT_EQ(sample->tipObj, sample->tip) << "before the part's usual name";
    EXPECT_EQ(sample->needleObj, sample->pointerObj) << "by the part's usual name";
    EXPECT_EQ(sample->noNeedleObj, nullptr) << "left out";
    // The frame rests on the table at height 0.
    EXPECT_NEAR(solidBounds(*frame).min.y, 0, 0.01f);
    sample->actions[0].run();
    EXPECT_EQ(sample->pressed, 2);
    // Halfway between [0, 0] and [1, 5] on a straight line.
    EXPECT_NEAR(sample->curve.at(0.5f), 2.5f, 1e-5f);
    EXPECT_EQ(sample->shares, (std::vector<float>{0, 1}));

    // What rides on a part goes along; a copy of an object points to its own parts.
    lever->setLocalEuler({0, 180, 0});
    // The tip lay 10 forward of the lever at 90 degrees. At 180 it lies 10 below instead: [70, 10
    // - 10].
    EXPECT_TRUE(isDrawnAt(loaded.scene->find("tip"), 70, 0));
}

// Without `scale` and `axes`, an object's numbers are taken as they are, with all three axes
// written out.
TEST(Loader, ARowOfWhatIsNoPartRunsInUnitsOfTheScene) {
    const SceneText loaded(R"(
objects:
  table:
    class: Sample
    path: {at: [0, 0, 0]}
    rounds: {count: 3, at: [0.5, 0, 1], step: [0.25, 0, 0]}
)");
    ASSERT_TRUE(loaded.report.isClean()) << loaded.report.toText();
    const auto& rounds = loaded.scene->find("table")->get<Sample>()->rounds;
    // Has to stop here on failure, since the lines below index into the list.
    ASSERT_EQ(rounds.size(), 3u);
    EXPECT_EQ(rounds[0]->position(), Vec3(0.5f, 0, 1));
    // Two steps on: 0.5 + 2 * 0.25 = 1.
    EXPECT_EQ(rounds[2]->position(), Vec3(1, 0, 1));
}

// The first row winds about x with a step along it, a helix; the second turns about z while its
// step leads inwards, a spiral.
TEST(Loader, ARowRunsInARingAHelixOrASpiral) {
    const SceneText loaded(R"(
scale: 10
axes: {x: forward, z: up}
parts:
  frame: {}
  drum:
    class: Sample
    path: {at: [0, 0], to: [1, 0]}
    rounds:
      - {count: 5, at: [3, 20], ring: {at: [0, 10], about: x, turn: 90}, step: [1]}
      - {count: 3, at: [20, 0], ring: {about: z, turn: 30}, step: [-10]}
)");
    ASSERT_TRUE(loaded.report.isClean()) << loaded.report.toText();
    const auto& rounds = loaded.scene->find("drum")->get<Sample>()->rounds;
    // Five of the first row and three of the second, so round 6 is the second one of the spiral.
    ASSERT_EQ(rounds.size(), 8u);
    const Object* frame = loaded.scene->find("frame");
    struct Case {
        size_t round;
        Vec3 drawn;
        const char* why;
    };
    // The helix keeps 10 from its middle at height 10, so a quarter turn puts round 1 at height 10
    // and 10 to the side, one step forward. In the spiral the distance falls from 20 to 10 and the
    // 30 degrees grow to 60: 10 * cos 60 = 5 and 10 * sin 60 = 8.66.
    for (const Case& c :
         {Case{0, {3, 20, 0}, "where it is told"}, Case{1, {4, 10, 10}, "a quarter on, to the left"},
          Case{2, {5, 0, 0}, "under the middle"}, Case{4, {7, 20, 0}, "a whole turn on"},
          Case{6, {5, 8.66025f, 0}, "half as far out, and twice the angle"}}) {
        // The frame's axes: x forward, z up, and so y to the right.
        const Vec3 place = frame->rotation() * Vec3(c.drawn.x, -c.drawn.z, c.drawn.y) / 10.0f;
        EXPECT_TRUE(same(rounds[c.round]->position() - frame->position(), place)) << c.why;
    }
    // The rounds themselves turn too, and don't just travel round the ring.
    EXPECT_TRUE(same(rounds[1]->up(), frame->forward())) << "each turns on with the ring";
}

TEST(Loader, TellsAllMistakesOfASceneAtOnce) {
    const SceneText loaded(R"(scale: 100
axes: {x: forward, z: up}
parts:
  frame:
    class: Nobody
    shape: {material: cheese, box: [0..1, 0..1, 1]}
  lever:
    class: Sample
    path: here > there
    place: nowhere
    openAngle: [0, -5, 0]
    speed: fast
    curve: [[1, 0], [0, 1]]
    partner: frame
    actions: lever.explode
    colour: red
  other:
    class: Sample
objects:
  thing: {at: [a, b]}
extras: 1
)");
    const std::string told = loaded.report.toText();
    // One for each stage of loading: classes, shapes, paths, fields, leftover words, missing
    // fields and sections. The partner fails because the frame's only class is unknown, so it has
    // no Sample.
    for (const char* mistake : {
             ".yaml:5: class: there is no class called 'Nobody'",
             ".yaml:6: shape: there is no material called 'cheese'",
             ".yaml:9: path: there is no point called 'here'",
             ".yaml:10: place: nothing here is called 'nowhere'",
             ".yaml:11: openAngle: wants angles from 0 to below 360",
             ".yaml:12: speed: wants a number",
             ".yaml:13: curve: wants points from left to right",
             ".yaml:14: partner: 'frame' is no Sample",
             ".yaml:15: actions: 'lever' has no operation 'explode'",
             ".yaml:16: colour: nothing of 'lever' is called so",
             ".yaml:17: other: 'path' is missing",
             ".yaml:20: at: wants up to three numbers",
             ".yaml:21: there is no section called 'extras'",
         }) {
        EXPECT_THAT(told, HasSubstr(mistake));
    }
    // No mistake may bring another one along: a path that can't be made, for instance, must not be
    // told as missing as well.
    EXPECT_EQ(loaded.report.mistakes().size(), 13u) << told;
}

// The first form changes single values of its parent and has to come out clean; the second leaves
// out too much or names things wrongly, and each message must name the file where the words stand.
TEST(Loader, AFormInheritsAndLeavesOutWhatItsParentHas) {
    const std::map<std::string, std::string> parent = {{"rifle", R"(scale: 50
axes: {x: forward, z: up}
points: {muzzle: [150, 10], crown: [160, 10]}
parts:
  frame: {at: [0, 0]}
  handle: {at: [10, 0]}
  sight:
    class: Sample
    at: [50, 0]
    points: {on: [0, 0], off: [10, 0], away: [30, 0]}
    path: on > off
    place: muzzle
    partner: {at: [5, 5], class: Sample}
    speed: 4
  muzzleDevice: {at: [200, 0], shape: {material: steel, box: [200..240, -5..5, 10]}}
  guard: {at: [20, 0], class: Sample, speed: 4}
)"}};
    // The guard has to lose its speed along with its class, or that word would belong to nobody.
    // Without the class it needs no path either.
    const SceneText form(R"(use: [rifle]
parts:
  handle: ~
  muzzleDevice: {shape: {at: [30, 0]}}
  sight: {partner: ~, points: {off: [20, 0]}, count: 3}
  guard: {class: ~, speed: ~}
)",
                         parent);
    ASSERT_TRUE(form.report.isClean()) << form.report.toText();
    EXPECT_EQ(form.scene->find("handle"), nullptr);
    const Sample* sight = form.scene->find("sight")->get<Sample>();
    // The parent writes an object there; `~` takes it away again.
    EXPECT_EQ(sight->partner, nullptr);
    // Speed comes from the parent and count from the form: a part is merged word by word, not
    // replaced.
    EXPECT_EQ(sight->speed, 4);
    EXPECT_EQ(sight->count, 3);
    const Object* frame = form.scene->find("frame");
    // Drawn 50 from the frame, and 50 / 50 = 1.
    EXPECT_NEAR(glm::length(sight->object->position() - frame->position()), 1, 1e-5f)
        << "50 mm at the parent's scale";
    // Just `off` was moved, to 20 from the sight: (50 + 20) / 50 = 1.4. `on` is still the
    // parent's.
    EXPECT_NEAR(glm::length(sight->path->child(0)->position() - frame->position()), 1.4f, 1e-5f);

    // Its shape is the inherited one, told elsewhere.
    const Model* device = form.scene->find("muzzleDevice")->get<ModelView>()->model;
    float farthest = 0;
    for (const Vertex& vertex : device->pieces[0].mesh.vertices)
        farthest = std::max(farthest, glm::length(vertex.position));
    // The box reaches 40 beyond the part's place and is told 30 further on, so 70. The corners lie
    // 5 aside in both other directions, which makes 70.4 / 50 = 1.407, within the tolerance.
    EXPECT_NEAR(farthest, 70 / 50.f, 0.01f);

    const SceneText bare(R"(use: [rifle]
points: {muzzle: ~}
parts:
  frame: ~
  frame: {at: [0, 0]}
  handel: ~
  sight: {path: ~, colour: ~, points: {away: ~}}
  bolt: {class: Sample, path: handle, partner: handle}
  handle: ~
)",
                         parent);
    const std::string told = bare.report.toText();
    // Other mistakes may be told besides these, such as the path that the inherited guard lacks;
    // their number isn't checked.
    for (const char* mistake : {
             "rifle.yaml:12: place: nothing here is called 'muzzle'",
             "scene.yaml:5: frame: is said twice",
             "scene.yaml:6: handel: there is none that could be left out",
             "scene.yaml:7: sight: 'path' is missing",
             "scene.yaml:7: colour: nothing of 'sight' is called so",
             "scene.yaml:8: partner: nothing here is called 'handle'; it is left out in ",
         }) {
        EXPECT_THAT(told, HasSubstr(mistake));
    }
}

// Each case damages one thing in the lever, from the way parts ride on each other to the limits of
// single fields. The undamaged `path: a > b` is there so that the required field is no trouble of
// its own.
TEST(Loader, WhateverIsDamagedIsToldWithItsPlace) {
    struct Case {
        const char* damaged;  // the part from line 5 on
        const char* told;
    };
    // Very large numbers stand beside plain wrong words, because they can be read as numbers and
    // have to be caught by a limit. The second case names no line, as either of the two parts
    // could be the one told.
    const Case cases[] = {
        {"{on: lever, path: a > b}", ":5: lever: rides on itself"},
        {"{on: tip, path: a > b}\n  tip: {on: lever}", "rides on itself"},
        {"{on: tip, path: a > b}", ":5: on: nothing here is called 'tip'"},
        {"{stripped: x, path: a > b}", ":5: stripped: wants what belongs to it"},
        {"{stripped: {table: far}, path: a > b}", ":5: table: wants a place on the table"},
        {"{at: {a: b}, path: a > b}", ":5: at: wants up to three numbers"},
        {"{at: [1e30, 0], path: a > b}", ":5: at: wants up to three numbers"},
        {"{points: {c: {a: b}}, path: a > c}", ":5: a: nothing of 'c' is called so"},
        {"{points: {c: {at: [1, 0], zone: -3}}, path: a > c}", ":5: zone: wants a size above 0"},
        {"{active: perhaps, path: a > b}", ":5: active: wants yes or no"},
        {"{mass: heavy, path: a > b}", ":5: mass: wants a number"},
        {"{mass: 0, path: a > b}", ":5: mass: wants a number above 0"},
        {"{colliders: 5, path: a > b}", ":5: colliders: wants a list"},
        {"{colliders: [{capsule: 5}], path: a > b}", ":5: capsule: wants its two ends"},
        {"{path: a > b, rounds: {count: 100000}}", ":5: count: wants a number from 1 to 500"},
        {"{path: a > b, rounds: {count: 3, ring: 5}}", ":5: ring: wants what belongs to it"},
        {"{path: a > b, shape: {rod: 99999999999, z: 5}}", ":5: rod: wants"},
        {"{path: a > b, shape: {side: M0 0 H99999999999 V5 Z, z: 5}}", ":5: side: "},
        {"{path: a > b, speed: {a: b}}", ":5: speed: wants a number"},
        {"{path: a > b, speed: 1e30}", ":5: speed: wants a number"},
        {"{path: a > b, speed: -8}", ":5: speed: wants a number above 0"},
        {"{path: a > b, speed: 0}", ":5: speed: wants a number above 0"},
        {"{path: a > b, count: 1.5}", ":5: count: wants a whole number"},
        {"{path: a > b, count: 0}", ":5: count: wants a number from 1 to 9"},
        {"{path: a > b, way: 0}", ":5: way: wants a number above 0, up to 1"},
        {"{path: a > b, shares: [0, 2.9]}", ":5: shares: wants a number from 0 to 1"},
        {"{path: a > b, shares: [0, x]}", ":5: shares: wants a number"},
        {"{path: a > b, sharesOnWay: [[0, 1], [3, 1.1]]}", ":5: sharesOnWay: wants a number from 0 to 1"},
        {"{path: a > b, actions: {a: b}}", ":5: actions: wants an operation"},
        {"{path: a > b, actions: lever.press hard}", ":5: actions: 'press' can't be told 'hard'"},
        {"{path: a > b, class: {a: b}}", ":5: class: wants a name"},
        {"{path: a > b, path: b > a}", ":5: path: is said twice"},
        {"5", ":5: lever: wants what belongs to it"},
    };
    for (const Case& c : cases) {
        std::string part = c.damaged;
        // Makes the lever a Sample, unless the case writes its own class or isn't a map at all,
        // like the bare 5.
        if (part[0] == '{' && part.find("class") == std::string::npos) part.insert(1, "class: Sample, ");
        const SceneText loaded("scale: 10\npoints: {a: [0, 0], b: [9, 0]}\nparts:\n  frame: {}\n  lever: " +
                               part);
        EXPECT_THAT(loaded.report.toText(), HasSubstr(c.told)) << c.damaged;
        // Whatever else the damage causes has to carry a line too, not just the mistake looked
        // for.
        for (const Mistake& mistake : loaded.report.mistakes())
            EXPECT_GT(mistake.line, 0) << c.damaged << '\n' << mistake.text;
    }
}

// The open bracket breaks the YAML itself. One mistake is expected: the half-read scene must not
// add a complaint about `objects: 3` or others.
TEST(Loader, ABrokenFileIsToldWithItsLine) {
    const SceneText loaded("parts:\n  frame: {at: [1, 2\nobjects: 3\n");
    ASSERT_EQ(loaded.report.mistakes().size(), 1u);
    EXPECT_GT(loaded.report.mistakes()[0].line, 0);
}

// `inner` belongs to what is copied, so the copy's field must lead to its own child and not back
// to the pattern. The plain value is simply taken over.
TEST(Scene, ACopyPointsToItsOwnParts) {
    Scene scene;
    Object* pattern = scene.create("pattern");
    Object* inner = scene.create("inner", pattern);
    auto* sample = pattern->add<Sample>();
    sample->path = inner;
    sample->speed = 3;
    Object* copy = scene.copy(*pattern, nullptr);
    EXPECT_EQ(copy->get<Sample>()->path, copy->child(0));
    EXPECT_EQ(copy->get<Sample>()->speed, 3);
}

TEST(Scene, CallsAndStartsRunInTheirTime) {
    // Local to the test and added by type, so it needs no name that a scene file could find.
    struct Clock : Component {
        void sceneStart() override { ++starts; }
        int starts = 0;
        int rings = 0;
    };
    Scene scene;
    Object* object = scene.create("clock");
    auto* clock = object->add<Clock>();
    // Switched off before the first step, so the start has to wait. It comes with the first step
    // after the object is switched on, and not before.
    object->setActive(false);
    scene.step();
    EXPECT_EQ(clock->starts, 0);
    object->setActive(true);
    scene.step();
    EXPECT_EQ(clock->starts, 1);
    clock->callLater(0.05f, [&] { ++clock->rings; });
    EXPECT_TRUE(clock->isCallPending());
    // Two steps must be too few for 0.05 and the five below enough, so the call may come anywhere
    // from the third to the seventh step without tying the test to an exact one.
    for (int i = 0; i < 2; ++i)
        scene.step();
    EXPECT_EQ(clock->rings, 0);
    for (int i = 0; i < 5; ++i)
        scene.step();
    EXPECT_EQ(clock->rings, 1);
    EXPECT_FALSE(clock->isCallPending());
    // A call belongs to the component that asked for it and must go with it. If this one ran, the
    // test would fail from inside it.
    clock->callLater(0.05f, [] { FAIL() << "its owner has gone"; });
    // From here on `clock` may no longer be used.
    scene.destroy(object);
    // Ten steps, more than the seven within which the same delay ran out above.
    for (int i = 0; i < 10; ++i)
        scene.step();
}
