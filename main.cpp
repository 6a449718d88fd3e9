// Starts the program: opens the window, and runs one scene after the other.
//
//   armourer                    from the beginning, with the menu
//   armourer pm                 the scene of a weapon
//   armourer pm detaching       ... in one of its modes
#include <algorithm>
#include <cctype>
#include <fstream>
#include <iostream>
#include <optional>
#include <stdexcept>
#include <vector>

#include "catalogue/game_start.h"
#include "catalogue/prefs_controller.h"
#include "engine/base/files.h"
#include "shell/program/program.h"
#include "start/init.h"

namespace {

constexpr const char* kFirstScene = "first";
// In the order of GameStartMode.
constexpr std::string_view kModes[] = {"attaching", "detaching",       "detaching_attaching",
                                       "firing",    "tutorial_attach", "tutorial_detach"};

// In the order of the catalogue.
std::vector<PrefsController::CurrentWeapon> allWeapons() {
    std::vector<PrefsController::CurrentWeapon> weapons;
    for (int i = 0; PrefsController::nameOf(static_cast<PrefsController::CurrentWeapon>(i)); ++i)
        weapons.push_back(static_cast<PrefsController::CurrentWeapon>(i));
    return weapons;
}

void tellWhatCanBeSaid(std::ostream& out) {
    out << "./play                  the menu\n"
           "./play WEAPON           a weapon on the table\n"
           "./play WEAPON MODE      ... in one of its modes\n\n"
           "F11 lets the window fill the screen, and is the only way back.\n"
           "Escape pauses a game; in the menu it puts the window away.\n\nWeapons:";
    for (const auto weapon : allWeapons())
        out << ' ' << PrefsController::nameOf(weapon);
    out << "\nModes:  ";
    for (const std::string_view mode : kModes)
        out << ' ' << mode;
    out << '\n';
}

// What the user asks for on the command line.
struct Wish {
    std::optional<PrefsController::CurrentWeapon> weapon;
    std::optional<GameStartMode> mode;
};

// Whether the user means that name; capitals don't matter.
auto isCalled(const std::string& said) {
    return
        [&said](std::string_view name) { return std::ranges::equal(said, name, {}, ::tolower, ::tolower); };
}

// Nothing after a mistake, which is then told.
std::optional<Wish> readWish(const std::vector<std::string>& said) {
    Wish wish;
    if (said.empty()) return wish;
    const auto weapons = allWeapons();
    const auto weapon = std::ranges::find_if(weapons, isCalled(said[0]), PrefsController::nameOf);
    const auto* mode = said.size() > 1 ? std::ranges::find_if(kModes, isCalled(said[1])) : nullptr;
    if (weapon == weapons.end() || mode == std::end(kModes) || said.size() > 2) {
        if (weapon == weapons.end())
            std::cerr << "There is no weapon called '" << said[0] << "'.\n\n";
        else if (mode == std::end(kModes))
            std::cerr << "There is no mode called '" << said[1] << "'.\n\n";
        else
            std::cerr << "'" << said[2] << "' is a word too many.\n\n";
        tellWhatCanBeSaid(std::cerr);
        return {};
    }
    wish.weapon = *weapon;
    if (mode) wish.mode = static_cast<GameStartMode>(mode - kModes);
    return wish;
}

// What the program logs is of no interest to who plays in a terminal: it goes to a file.
class LogFile {
public:
    LogFile() { std::clog.rdbuf(file.rdbuf()); }
    ~LogFile() { std::clog.rdbuf(before); }

private:
    std::ofstream file{userFolder() / "log.txt"};
    std::streambuf* const before = std::clog.rdbuf();
};

}  // namespace

int main(int argc, char** argv) try {
    const std::vector<std::string> said(argv + 1, argv + argc);
    if (!said.empty() && (said[0] == "--help" || said[0] == "-h")) {
        tellWhatCanBeSaid(std::cout);
        return 0;
    }
    const std::optional<Wish> wish = readWish(said);
    if (!wish) return 2;
    const LogFile log;
    Program program(wish->weapon ? PrefsController::nameOf(*wish->weapon) + std::string("_game")
                                 : kFirstScene);
    if (wish->weapon) {
        Init::Initiate();  // the scene would do so itself, and choose the weapon that was chosen last
        PrefsController::currentWeapon = *wish->weapon;
    }
    if (wish->mode) MainMenuState::gameStartMode = *wish->mode;
    while (program.goOn()) {
    }
    return 0;
} catch (const std::exception& failure) {
    std::cerr << "armourer: " << failure.what() << '\n';
    return 1;
}
