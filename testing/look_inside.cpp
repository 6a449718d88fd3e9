// A look inside a weapon while it is loaded and fires: as pictures for whoever draws or mends it.
#include <cstdlib>
#include <iostream>
#include <set>

#include "core/mechanisms/action/slide.h"
#include "engine/base/files.h"
#include "studio/studio.h"
#include "testing/gauge.h"
#include "testing/moments.h"
#include "testing/weapon_test.h"

// The gauge is made in the first step and kept through the run, so its faults cover all the steps
// together. A driven slide is noted from step to step in a set, which is compared with what
// hints() says of the weapon at the end.
TEST_P(WeaponTest, LooksRightInside) {
    std::unique_ptr<Gauge> gauge;
    std::set<const DetailController*> driven;  // since the step before
    std::string inReach;
    fireSlowly([&] {
        if (!gauge) gauge = std::make_unique<Gauge>(*scene);
        gauge->measure();
        for (const DetailController* part : game->details) {
            const auto* slide = dynamic_cast<const Slide*>(part);
            const bool isDriven = slide && slide->drivenBack()();
            // The set is asked before this step is written into it, so a slide has to be driven in
            // two steps running, and touchable in the second, to count. One that is driven for a
            // single step passes unnoticed.
            if (isDriven && driven.contains(part) && part->object->layer() == Layer::touchable)
                inReach = part->object->name;
            if (isDriven) {
                driven.insert(part);
            } else {
                driven.erase(part);
            }
        }
    });
    // This holds both ways: a weapon with stopsByHand must have had such a slide, and one without
    // it must have had none. The name printed is that of the last one found.
    EXPECT_EQ(!inReach.empty(), hints().stopsByHand) << inReach;
    for (const auto& [fault, amount] : gauge->faults())
        ADD_FAILURE() << fault << ": " << amount;
}

// No test: tools/pictures KEY --shot runs it.
TEST_P(WeaponTest, DISABLED_DrawsLoadingAndAShot) {
    constexpr size_t kPictures = 16;
    constexpr int kColumns = 4;
    constexpr int kXray = 2;
    std::unique_ptr<Moments> moments;
    fireSlowly([&] {
        if (!moments) moments = std::make_unique<Moments>(*scene);
        moments->watch();
    });
    // Both are asked only after the whole first run, since shares are measured against whole ways
    // that may grow until its last step. The second run takes the pictures, and has to go through
    // the same steps for the numbers to fit.
    const Box works = moments->works();
    const auto chosen = moments->choose(kPictures);

    ContactSheet sheet(kColumns);
    size_t step = 0;
    fireSlowly([&] {
        while (game->transparentLevel < kXray)
            game->ToggleTransparent();
        // The count goes on in steps that aren't drawn too, as it has to keep pace with the calls
        // of watch() in the first run.
        const auto moment = chosen.find(step++);
        if (moment == chosen.end()) return;
        const Object& frame = *scene->find("frame");
        Box region;
        // The box lies along the frame's axes, so its corners are carried into the world anew for
        // each picture, and the view follows the frame when it moves.
        for (const Vec3 corner : works.corners())
            region.add(frame.position() + frame.rotation() * corner);
        sheet.add(studio().photograph(*scene, region, ContactSheet::kWidth, ContactSheet::kHeight),
                  moment->second);
    });
    const char* file = std::getenv("ARMOURER_SHEET");
    ASSERT_TRUE(file) << "tools/pictures KEY --shot tells where to write";
    ASSERT_TRUE(savePng(sheet.image(), file)) << file;
    std::cout << file << "\n";
}
