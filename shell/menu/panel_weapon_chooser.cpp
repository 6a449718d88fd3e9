/*
 * Makes one button for each weapon at the start and then shows those of the open category in a
 * scrolling grid. ShowPanel sets currType, RedrawPanel picks, sorts and places the buttons by it,
 * and showChoice scrolls to the current weapon with the columns and height that RedrawPanel left
 * behind, so the calls must keep that order. frameUpdate lays the grid out again when the view
 * changes its size, and looks for one missing icon a frame. A press on a weapon is passed on to
 * MainMenuCtrl.
 */
#include "shell/menu/panel_weapon_chooser.h"

#include <algorithm>

#include "catalogue/i18n_controller.h"
#include "engine/scene/scene.h"
#include "engine/ui/scroll_view.h"
#include "shell/menu/gui_panel_ani_ctrl.h"
#include "shell/menu/main_menu_ctrl.h"
#include "shell/menu/menu_pictures.h"
#include "shell/menu/weapon_models.h"

COMPONENT(WeaponChooseBtn);
COMPONENT(PanelWeaponCategories);
COMPONENT(PanelWeaponChooser);

namespace {

constexpr int kColumns = 4;
constexpr int kUprightColumns = 3;
constexpr int kRowsInView = 3;
constexpr int kRowGap = 2;
constexpr int kScrollBar = 6;
constexpr float kBorder = 6;  // free beside and below each button

}  // namespace

WeaponChooseBtn::WeaponChooseBtn() {
    offer("selectWeapon", &WeaponChooseBtn::selectWeapon);
}

void WeaponChooseBtn::Init(const PrefsController::WeaponPrefs& entry, const std::string& descr,
                           const Picture* category) {
    weapon = entry.weapon;
    gameReleaseOrder = entry.gameReleaseOrder;
    heroObj->setActive(entry.isHero);
    txtDescription->text = descr;
    silhouette->picture = category;
}

void WeaponChooseBtn::Set(int x_index, int y_index, int width, int height) {
    object->setLocalPosition(Vec3(x_index * width, y_index * height, 0));
    object->get<Rect>()->size = Vec2(width, height) - kBorder;
    // The mark is worked out as the button is placed, not at the moment the current weapon
    // changes.
    selectionObj->setActive(weapon == PrefsController::currentWeapon);
}

void WeaponChooseBtn::showIcon(const SharedImage& image) {
    // An image without pixels is kept as well: the silhouette stays, and findNextIcon does not ask
    // for this weapon again.
    icon->image = image;
    silhouette->enabled = image->pixels.empty();
}

void WeaponChooseBtn::selectWeapon() {
    object->scene().findOne<MainMenuCtrl>()->changeCurrentWeapon(weapon);
}

void PanelWeaponCategories::OnCategorySelect(int type) {
    // In the order of the category numbers, which also index WeaponType. -1 matches no button and
    // so clears all the marks.
    Object* buttons[] = {catARs,     catSMGs,      catMGs,      catRifles,
                         catPistols, catRevolvers, catShotguns, catLaunchers};
    for (int i = 0; i < 8; ++i)
        buttons[i]->child(0)->setActive(i == type);
}

PanelWeaponChooser::PanelWeaponChooser() {
    offer("ShowPanel", &PanelWeaponChooser::ShowPanel);
    offer("OnChronoOrderToggle", &PanelWeaponChooser::OnChronoOrderToggle);
}

void PanelWeaponChooser::onStart() {
    panelWeaponCategoriesCtrl->OnCategorySelect(-1);
    MainMenuObj = object->scene().findOne<MainMenuCtrl>();
    models = object->scene().findOne<WeaponModels>();
    for (const auto& [weapon, entry] : PrefsController::WeaponsPrefs) {
        Object* made = object->scene().copy(*btnTemplate->object, contentObj->object);
        made->name = entry.gunName + "_btn";
        btns.push_back(made->get<WeaponChooseBtn>());
        btns.back()->Init(entry, i18nController::GetWeaponPrefs(weapon, 0),
                          PrefsController::pictureOf(entry.weaponType));
    }
    btnTemplate->object->setActive(false);
    tglChronoOrder->setOn(!PrefsController::sortReleaseOrder);
}

void PanelWeaponChooser::ShowPanel(int type) {
    if (type == currType) {
        HidePanel();
        MainMenuObj->OnWeaponChooserHide();
        return;
    }
    // Must be set before RedrawPanel, which picks the buttons by it.
    currType = type;
    panelWeaponCategoriesCtrl->OnCategorySelect(type);
    RedrawPanel();
    showChoice();
    txtCaption->text = i18nController::WeaponType[static_cast<size_t>(type)];
    object->get<GUIPanelAniCtrl>()->HidePanel();
    object->get<GUIPanelAniCtrl>()->ShowPanel();
    MainMenuObj->OnWeaponChooserShow();
}

void PanelWeaponChooser::showChoice() {
    const auto chosen = std::ranges::find(currBtns, PrefsController::currentWeapon, &WeaponChooseBtn::weapon);
    // Button 9 in 4 columns is in row 2, so with a view 600 high the grid is shown down to 3 * 200
    // = 600. A current weapon from another category counts as row 0.
    const int row = chosen == currBtns.end() ? 0 : static_cast<int>(chosen - currBtns.begin()) / columns;
    contentObj->object->parent()->get<ScrollView>()->showDownTo(
        static_cast<float>((row + 1) * (contentHeight / kRowsInView)));
}

void PanelWeaponChooser::HidePanel() {
    panelWeaponCategoriesCtrl->OnCategorySelect(-1);
    object->get<GUIPanelAniCtrl>()->HidePanel();
    currType = -1;
}

Vec2 PanelWeaponChooser::viewSize() const {
    return contentObj->object->parent()->get<Rect>()->extent();
}

void PanelWeaponChooser::RedrawPanel() {
    if (currType == -1) return;
    currBtns.clear();
    for (WeaponChooseBtn* button : btns) {
        const bool belongs = PrefsController::GetCurrWeaponPrefs(button->weapon).weaponType == currType;
        button->object->setActive(belongs);
        if (belongs) currBtns.push_back(button);
    }
    if (PrefsController::sortReleaseOrder) std::ranges::sort(currBtns, CompWeaponsReleaseOrder());

    contentWidth = static_cast<int>(viewSize().x);
    contentHeight = static_cast<int>(viewSize().y);
    columns = isWindowUpright() ? kUprightColumns : kColumns;
    const int count = static_cast<int>(currBtns.size());
    // Rounded up: 9 buttons in 4 columns take (9 + 3) / 4 = 3 rows.
    const int rows = (count + columns - 1) / columns;
    const int rowHeight = contentHeight / kRowsInView;
    contentObj->size.y = static_cast<float>(rowHeight * rows);
    // Rows further down have negative indices: button 5 in 4 columns goes to column 1, row -1. In
    // a view 406 wide each column gets (406 - 6) / 4 = 100, of which the button fills 94.
    for (int i = 0; i < count; ++i)
        currBtns[static_cast<size_t>(i)]->Set(i % columns, -(i / columns),
                                              (contentWidth - kScrollBar) / columns, rowHeight - kRowGap);
}

void PanelWeaponChooser::OnChronoOrderToggle() {
    // The toggle shows the opposite of the setting, here as in onStart.
    PrefsController::sortReleaseOrder = !tglChronoOrder->isOn();
    PrefsController::saveCurrent();
    RedrawPanel();
    showChoice();
}

void PanelWeaponChooser::findNextIcon() {
    // Those in sight come first.
    const float scrolled = contentObj->object->localPosition().y * kRowsInView / viewSize().y;
    // Scrolled by 400 in a view 600 high makes 2 rows, so with 4 columns the search begins at
    // button 8 and wraps round to those above.
    const auto first = static_cast<size_t>(std::max(scrolled, 0.0f)) * columns;
    for (size_t i = 0; i < currBtns.size(); ++i) {
        WeaponChooseBtn* button = currBtns[(first + i) % currBtns.size()];
        if (button->icon->image) continue;
        if (const SharedImage icon = weaponIcon(button->weapon, *models)) button->showIcon(icon);
        // Leaves whether or not the icon was ready: a frame asks for one weapon at most, and a
        // later frame asks again.
        return;
    }
}

void PanelWeaponChooser::frameUpdate() {
    const Vec2 view = viewSize();
    if (static_cast<int>(view.x) != contentWidth || static_cast<int>(view.y) != contentHeight) {
        RedrawPanel();
        showChoice();
    }
    findNextIcon();
}
