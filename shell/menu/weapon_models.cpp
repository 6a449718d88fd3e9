/*
 * Turns a weapon's scene into a flat list of placed pieces and keeps the finished models by
 * weapon. find starts load on another thread, and a later call of find or get moves its result
 * into the map. The loading thread never touches the map, which has no lock, so find and get must
 * be called from one thread.
 */
#include "shell/menu/weapon_models.h"

#include <iostream>

#include "core/firing/bullet_emmiter.h"
#include "core/firing/bullet_fired.h"
#include "engine/scene/loader.h"
#include "engine/scene/model_view.h"
#include "engine/scene/scenes.h"

COMPONENT(WeaponModels);

namespace {

// Things written inside a part, and those without a behaviour, belong to the part that carries them.
bool isPart(const Object& object) {
    return object.get<DetailController>() && object.name.find('.') == std::string::npos;
}

// part and isInIcon are passed by value, so a change counts for the object and what is below it,
// not for its siblings. An object that is switched off drops out with its whole branch.
void gather(const Object& object, std::string part, bool isInIcon, WeaponModel& into) {
    if (!object.activeSelf() || object.get<BulletFired>() || object.get<BulletEmmiter>()) return;
    if (isPart(object)) part = object.name;
    if (object.tag == "besides") isInIcon = false;
    if (const auto* view = object.get<ModelView>(); view && view->model) {
        into.pieces.push_back({view->model, object.position(), object.rotation(), part, isInIcon});
        if (isInIcon) into.bounds.add(boundsOf(into.pieces.back()));
    }
    for (const Object* child : object.allChildren())
        gather(*child, part, isInIcon, into);
}

// Whoever only looks around in the menu is not troubled with the mistakes of a scene.
WeaponModel load(const std::filesystem::path& file) try {
    Report report;
    const auto scene = loadScene(file, report, Pose::assembled);
    if (report.isClean()) return modelOf(*scene);
    std::cerr << report.toText();
    return {};
} catch (const std::exception& failure) {
    std::cerr << file.string() << ": " << failure.what() << "\n";
    return {};
}

}  // namespace

WeaponModel modelOf(const Scene& scene) {
    WeaponModel model;
    if (const Object* frame = scene.find("frame")) gather(*frame, frame->name, true, model);
    return model;
}

Box boundsOf(const WeaponModel::Piece& piece) {
    Box box;
    for (const ModelPiece& part : piece.model->pieces) {
        for (const Vertex& vertex : part.mesh.vertices)
            box.add(piece.position + piece.rotation * vertex.position);
    }
    return box;
}

std::filesystem::path WeaponModels::sceneOf(Weapon weapon) {
    return sceneFile(std::string(PrefsController::nameOf(weapon)) + "_game");
}

const WeaponModel* WeaponModels::find(Weapon weapon) {
    const auto isOver = [&] {
        return loading.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    };
    // Taking the result empties the future, which frees the place for the next load. The empty
    // model of a failed scene is stored too, so it is not loaded again.
    if (loading.valid() && isOver()) loaded.emplace(beingLoaded, loading.get());
    if (const auto found = loaded.find(weapon); found != loaded.end()) return &found->second;
    // A weapon asked for during another load is not queued; a later call has to start it.
    if (!loading.valid()) {
        beingLoaded = weapon;
        loading = std::async(std::launch::async, load, sceneOf(weapon));
    }
    return nullptr;
}

const WeaponModel& WeaponModels::get(Weapon weapon) {
    const WeaponModel* model = find(weapon);
    // Waits for two loads at most: one under way for another weapon, then this one, which find
    // starts after storing the first.
    while (!model) {
        loading.wait();
        model = find(weapon);
    }
    return *model;
}
