// What the main menu tells the game, and what others tell the menu. It holds as long as the program runs.
#pragma once

enum class GameStartMode {
    attaching,
    detaching,
    detaching_attaching,
    firing,
    tutorial_attach,
    tutorial_detach
};

struct MainMenuState {
    // How the next weapon scene starts.
    static inline GameStartMode gameStartMode = GameStartMode::firing;
    // An achievement has just been unlocked; the menu shows it and clears this.
    static inline bool canShowAchieveMessege = false;
    // The M4A1 has jammed while the user fired it.
    static inline bool wasJamed = false;
};
