// What gives way when stands written down beside each weapon: a rule that is changed by mistake is noticed
// here.
#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <sstream>

#include "engine/base/files.h"
#include "testing/interlocks.h"
#include "testing/weapon_test.h"

// tools/interlocks KEY writes it down anew.
TEST_P(WeaponTest, GivesWayAsItsInterlocksTell) {
    start(GameStartMode::detaching);
    std::vector<ClipMove> filling = movesOfText(hints().opens);
    std::ranges::move(movesOfText(hints().closes), std::back_inserter(filling));
    const std::string now =
        interlocksOf(*scene, *scene->find(hints().trigger)->get<DetailController>(), filling);
    const std::string unobeyed = unobeyedRules(*scene);
    EXPECT_TRUE(unobeyed.empty()) << hints().weapon << " fills in what nothing obeys:" << unobeyed;
    const std::filesystem::path file =
        programFile("weapons/" + std::string(hints().weapon) + "/interlocks.txt");
    if (std::getenv("ARMOURER_INTERLOCKS")) {
        std::ofstream(file) << now;
        return;
    }
    std::ostringstream before;
    before << std::ifstream(file).rdbuf();
    const std::string changed = differences(before.str(), now);
    if (changed.empty()) return;
    ADD_FAILURE() << hints().weapon << " gives way otherwise now:" << changed
                  << "\nIf it is meant to be so, tools/interlocks " << hints().weapon << " writes it down.";
}
