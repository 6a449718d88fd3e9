// The weapons as things to look at: put together as in their scenes, without a game.
#pragma once

#include <filesystem>
#include <future>
#include <map>
#include <string>
#include <vector>

#include "catalogue/prefs_controller.h"
#include "engine/scene/component.h"

struct WeaponModel {
    // A piece of a part. The part's own name is `part`; one without a name belongs to the weapon all the
    // same.
    struct Piece {
        const Model* model;
        Vec3 position;  // as it lies on the table: seen from above, the weapon's top is away from the viewer
        Quat rotation;
        std::string part;
        bool isInIcon;  // what is tagged `besides` would only make the weapon small there: a long bayonet
    };
    std::vector<Piece> pieces;
    Box bounds;  // of what is in the icon
};

// The weapon of a scene that has been loaded to be looked at (Pose::assembled). Without pieces when there is
// none.
WeaponModel modelOf(const Scene& scene);

// The box around some pieces.
Box boundsOf(const WeaponModel::Piece& piece);

// Loads them in the background, one at a time.
class WeaponModels : public Component {
public:
    using Weapon = PrefsController::CurrentWeapon;

    // The file of the weapon's scene.
    static std::filesystem::path sceneOf(Weapon weapon);

    // The weapon, once it has been loaded. Ask again in each frame for as long as it is wanted: what nobody
    // asks for any more is not loaded. With mistakes in its scene the weapon has no pieces.
    const WeaponModel* find(Weapon weapon);
    // The same, waiting for it.
    const WeaponModel& get(Weapon weapon);

private:
    std::map<Weapon, WeaponModel> loaded;
    Weapon beingLoaded{};
    std::future<WeaponModel> loading;  // the last member: it ends before the others go
};
