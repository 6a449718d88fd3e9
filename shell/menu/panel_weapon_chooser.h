// The weapon chooser of the main menu: eight categories, each with a grid of its weapons.
#pragma once

#include "catalogue/prefs_controller.h"
#include "engine/ui/picture_view.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

class GUIPanelAniCtrl;
class MainMenuCtrl;
class WeaponModels;

// A weapon in the grid.
class WeaponChooseBtn : public Component {
public:
    FIELD(Text*, txtDescription);
    FIELD(Object*, heroObj);
    FIELD(Object*, selectionObj);  // marks the current weapon
    FIELD(PictureView*, silhouette);
    FIELD(RawPicture*, icon);  // in its place as soon as there is one

    PrefsController::CurrentWeapon weapon{};
    int gameReleaseOrder = 0;

    WeaponChooseBtn();

    void Init(const PrefsController::WeaponPrefs& entry, const std::string& descr, const Picture* category);
    // Take the place of that column and row, which count to the right and up.
    void Set(int x_index, int y_index, int width, int height);
    void showIcon(const SharedImage& image);
    void selectWeapon();
};

struct CompWeaponsReleaseOrder {
    bool operator()(const WeaponChooseBtn* x, const WeaponChooseBtn* y) const {
        return x->gameReleaseOrder < y->gameReleaseOrder;
    }
};

// The buttons of the categories. The first child of each is the mark of the chosen one.
class PanelWeaponCategories : public Component {
public:
    FIELD(Object*, catARs);
    FIELD(Object*, catSMGs);
    FIELD(Object*, catMGs);
    FIELD(Object*, catRifles);
    FIELD(Object*, catPistols);
    FIELD(Object*, catRevolvers);
    FIELD(Object*, catShotguns);
    FIELD(Object*, catLaunchers);

    // -1 for none.
    void OnCategorySelect(int type);
};

class PanelWeaponChooser : public Component {
public:
    FIELD(PanelWeaponCategories*, panelWeaponCategoriesCtrl);
    FIELD(WeaponChooseBtn*, btnTemplate);
    FIELD(Rect*, contentObj);  // in a view, which it fills before there are buttons
    FIELD(Text*, txtCaption);
    FIELD(Toggle*, tglChronoOrder);  // on: newest design first; off: as the weapons joined the game

    int currType = -1;                       // the open category
    std::vector<WeaponChooseBtn*> currBtns;  // its buttons as they stand in the grid

    PanelWeaponChooser();

    // Once, when the menu starts.
    void onStart();
    // Open a category, or close it when it is open.
    void ShowPanel(int type);
    void HidePanel();
    void RedrawPanel();
    void OnChronoOrderToggle();

    void frameUpdate() override;

private:
    Vec2 viewSize() const;
    void showChoice();
    void findNextIcon();

    MainMenuCtrl* MainMenuObj = nullptr;
    WeaponModels* models = nullptr;
    std::vector<WeaponChooseBtn*> btns;  // by weapon
    int contentWidth = 0;
    int columns = 1;
    int contentHeight = 0;
};
