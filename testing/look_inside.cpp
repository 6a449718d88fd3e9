// A look inside a weapon while it is loaded and fires: as pictures for whoever draws or mends it.
#include <cstdlib>
#include <fstream>
#include <iostream>

#include "core/mechanisms/action/slide.h"
#include "engine/base/files.h"
#include "studio/studio.h"
#include "testing/gauge.h"
#include "testing/moments.h"
#include "testing/weapon_test.h"

namespace {

// Whether a shot has driven it all the way back.
bool isThrownOpen(const Breech* breech) {
    constexpr float kOpen = 0.7f;
    return !breech || (breech->getOpenPercent() > kOpen && !breech->isDriven());
}

}  // namespace

void WeaponTest::fireSlowly(const std::function<void()>& look) {
    constexpr int kPatience = 900;
    start(GameStartMode::firing);
    scene->setSeed(1);
    finger->afterEachStep = look;
    finger->wait();  // it is seen at rest first
    ASSERT_EQ(finger->play(hints().load), "");
    game->ToggleTimeScale();
    game->ToggleTimeScale();
    holdTrigger();
    for (int i = 0; i < kPatience && shots() == 0; ++i)
        finger->wait();
    ASSERT_GT(shots(), 0) << "it does not fire";
    const Breech* breech = nullptr;
    for (const auto& object : scene->objects()) {
        if (auto* found = object->get<Breech>(); found && hints().between.empty()) breech = found;
    }
    for (int i = 0; i < kPatience && !isThrownOpen(breech); ++i)
        finger->wait();
    if (hints().shotsPerPull == 1) finger->waitForRest();  // the disconnector holds what it holds
    finger->letGoOfAll();
    finger->waitForRest();
    ASSERT_EQ(finger->play(hints().between), "");
    finger->afterEachStep = [] {};
}

// What is known to be wrong yet stands in the weapon's folder, a line for each: "the primer is not struck:
// why".
TEST_P(WeaponTest, LooksRightInside) {
    std::unique_ptr<Gauge> gauge;
    fireSlowly([&] {
        if (!gauge) gauge = std::make_unique<Gauge>(*scene);
        gauge->measure();
    });
    std::map<std::string, std::string> found = gauge->faults();
    std::ifstream known(programFile("weapons") / hints().weapon / "inside_faults.txt");
    for (std::string line; std::getline(known, line);)
        EXPECT_EQ(found.erase(line.substr(0, line.find(": "))), 1u) << "it is right now: " << line;
    for (const auto& [fault, amount] : found)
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
    const Box works = moments->works();
    const auto chosen = moments->choose(kPictures);

    ContactSheet sheet(kColumns);
    size_t step = 0;
    fireSlowly([&] {
        while (game->transparentLevel < kXray)
            game->ToggleTransparent();
        const auto moment = chosen.find(step++);
        if (moment == chosen.end()) return;
        const Object& frame = *scene->find("frame");
        Box region;
        for (int corner = 0; corner < 8; ++corner) {
            const Vec3 share(corner & 1, corner >> 1 & 1, corner >> 2);
            region.add(frame.position() + frame.rotation() * (works.min + share * works.size()));
        }
        sheet.add(studio().photograph(*scene, region, ContactSheet::kWidth, ContactSheet::kHeight),
                  moment->second);
    });
    const char* file = std::getenv("ARMOURER_SHEET");
    ASSERT_TRUE(file) << "tools/pictures KEY --shot tells where to write";
    ASSERT_TRUE(savePng(sheet.image(), file)) << file;
    std::cout << file << "\n";
}
