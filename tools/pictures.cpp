// Writes one sheet with pictures of a weapon, for whoever draws it. tools/pictures tells how to call it.
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>

#include "catalogue/game_start.h"
#include "core/game/game_controller.h"
#include "engine/base/files.h"
#include "engine/scene/loader.h"
#include "engine/scene/model_view.h"
#include "engine/scene/scenes.h"
#include "engine/ui/style.h"
#include "shell/menu/menu_pictures.h"
#include "shell/menu/weapon_models.h"
#include "studio/studio.h"

namespace fs = std::filesystem;

namespace {

// Steps run before each picture of a playable weapon, so that whatever loading, a flip or an x-ray
// switch set in motion has time to end.
constexpr int kUntilAllLiesStill = 60;  // steps

// Opposite corners of what is shown enlarged, as parts of the scene: they go wherever the frame goes.
constexpr const char* kFirstCorner = "first corner of the region";
// sceneWithRegion writes both names into its scene and regionOf looks them up there, so the two
// have to agree on them.
constexpr const char* kLastCorner = "last corner of the region";

// Filled by readOrder. An empty part means the whole weapon, and an empty region leaves the extent
// of the picture to the bounds of what is shown.
struct Order {
    fs::path scene;
    std::string part;    // only this one
    std::string region;  // only what lies there: "0..40,-10..20", in the drawing's millimetres
    fs::path file;
};

// A scene that marks the region in the ordered one.
fs::path sceneWithRegion(const Order& order) {
    float left = 0, right = 0, low = 0, high = 0;
    std::string numbers = order.region;
    // Each ".." becomes a space, as the number before it would swallow its first dot as a decimal
    // point. "0..40,-10..20" turns into "0 40,-10 20", which gives left 0, right 40, low -10 and
    // high 20.
    for (size_t dots = 0; (dots = numbers.find("..")) != std::string::npos;)
        numbers.replace(dots, 2, " ");
    if (std::sscanf(numbers.c_str(), "%f %f,%f %f", &left, &right, &low, &high) != 4)
        throw std::runtime_error("--zoom wants a region such as 0..40,-10..20: forward, and up");
    const fs::path file = userFolder() / "region.yaml";
    // The new scene uses the ordered one, named without its extension, and adds the two corners as
    // parts. The stream is a temporary, so the file is closed when this statement ends and can be
    // loaded at once.
    std::ofstream(file) << "use: [" << order.scene.parent_path() / order.scene.stem() << "]\nparts:\n"
                        << "  " << kFirstCorner << ": {at: [" << left << ", " << low << "]}\n"
                        << "  " << kLastCorner << ": {at: [" << right << ", " << high << "]}\n";
    return file;
}

// Without the corner parts the bounds of the shown object are the region. With them, their
// positions are read anew for each picture, so a flipped frame gives a region that has flipped
// along. Only the first corner is checked, because both are written together.
Box regionOf(const Scene& scene, const Object& shown) {
    const Object* corner = scene.find(kFirstCorner);
    if (!corner) return seenBounds(shown);
    Box region;
    region.add(corner->position());
    region.add(scene.find(kLastCorner)->position());
    return region;
}

// An empty region throws instead of adding a blank picture. That ends the run before the sheet is
// saved.
void take(Studio& studio, ContactSheet& sheet, const Scene& scene, const Object& shown,
          const std::string& title) {
    const Box region = regionOf(scene, shown);
    if (region.isEmpty()) throw std::runtime_error("nothing is drawn yet of '" + shown.name + "'");
    sheet.add(studio.photograph(scene, region, ContactSheet::kWidth, ContactSheet::kHeight), title);
}

// The weapon as it is played.
void showGame(Studio& studio, ContactSheet& sheet, const fs::path& file) {
    const char* const names[] = {"assembled", "stripped"};
    // Goes with names by index: detaching begins with the assembled weapon, attaching with the
    // stripped one.
    const GameStartMode modes[] = {GameStartMode::detaching, GameStartMode::attaching};
    for (int i = 0; i < 2; ++i) {
        // Set before the scene is loaded. Each mode gets a scene of its own, so no flip or x-ray
        // carries over.
        MainMenuState::gameStartMode = modes[i];
        Report report;
        const auto scene = loadScene(file, report);
        const Object& frame = *scene->find("frame");
        auto* game = scene->findOne<GameController>();
        const auto takeNext = [&](const std::string& title) {
            for (int step = 0; step < kUntilAllLiesStill; ++step)
                scene->step();
            take(studio, sheet, *scene, frame, title);
        };
        takeNext(names[i]);
        game->FlipRootDetail();
        takeNext(std::string(names[i]) + ", turned over");
        // The stripped weapon is done after two pictures. The assembled one is turned back first
        // and gets two more, so the game gives six in all.
        if (i > 0) continue;
        game->FlipRootDetail();
        for (const char* title : {"x-ray 1", "x-ray 2"}) {
            // Each call goes on from the state that the last one left, so the two titles stand for
            // two successive states.
            game->ToggleTransparent();
            takeNext(title);
        }
    }
}

// A scene that nobody can play yet: all that is drawn so far.
void showDrawing(Studio& studio, ContactSheet& sheet, const fs::path& file) {
    // Here the loader is told the pose, as there is no game whose start mode could decide it, and
    // no steps are run.
    for (const Pose pose : {Pose::assembled, Pose::stripped}) {
        Report report;
        const auto scene = loadScene(file, report, pose);
        Object* frame = scene->find("frame");
        if (!frame) throw std::runtime_error("it needs a part called 'frame'");
        const std::string name = pose == Pose::assembled ? "assembled" : "stripped";
        take(studio, sheet, *scene, *frame, name);
        // The half turn stands on the left of the product, so it goes about the scene's forward
        // axis and not the frame's own.
        frame->setRotation(aroundAxis(kForward, 180) * frame->rotation());
        take(studio, sheet, *scene, *frame, name + ", turned over");
    }
}

// One part alone, from all sides.
void showPart(Studio& studio, ContactSheet& sheet, const fs::path& file, const std::string& name) {
    Report report;
    const auto scene = loadScene(file, report, Pose::assembled);
    Object* part = scene->find(name);
    if (!part) throw std::runtime_error("there is no part called '" + name + "'");
    // It has to leave its parent before the frame is hidden below, or it would vanish with it.
    part->setParent(nullptr);
    for (const auto& object : scene->objects()) {
        // If the frame itself was ordered, it stays visible.
        if (object->name == "frame" && object.get() != part) object->setActive(false);
    }
    struct Side {
        const char* title;
        Vec3 axis;
        float degrees;
    };
    // Each side is turned from this one rotation, so the turns don't add up.
    const Quat asDrawn = part->rotation();
    for (const Side& side :
         {Side{"as it lies", kUp, 0}, Side{"turned over", kForward, 180}, Side{"from its top", kRight, -90},
          Side{"from below", kRight, 90}, Side{"from the left end", kForward, -90},
          Side{"from the right end", kForward, 90}}) {
        part->setRotation(aroundAxis(side.axis, side.degrees) * asDrawn);
        // Lifts or lowers the part until its lowest point is 0.01 above zero: a lowest point at
        // -0.25 moves it up by 0.26. The bounds have to be taken after the turn, which changes
        // them.
        part->setPosition(part->position() - Vec3(0, seenBounds(*part).min.y - 0.01f, 0));
        take(studio, sheet, *scene, *part, name + ", " + side.title);
    }
}

void showMenu(ContactSheet& sheet, const fs::path& file) {
    Report report;
    // The loaded scene is gone at the end of this line, and the model is used after it.
    const WeaponModel model = modelOf(*loadScene(file, report, Pose::assembled));
    sheet.add(drawIcon(model, ContactSheet::kWidth, ContactSheet::kHeight), "in the menu",
              findLook("tile", {})->fill);
    sheet.add(drawDrawing(model, file.parent_path().filename()), "its drawing");
}

Order readOrder(int argc, char** argv) {
    Order order;
    for (int i = 1; i < argc; ++i) {
        const std::string word = argv[i];
        if (word == "--part" && i + 1 < argc) {
            order.part = argv[++i];
        } else if (word == "--zoom" && i + 1 < argc) {
            order.region = argv[++i];
        } else if (order.scene.empty()) {
            // A word that exists as a path is a scene file. Otherwise it is a weapon's key:
            // "BenelliM4" asks for the scene "BenelliM4_game".
            order.scene = fs::exists(word) ? fs::absolute(word) : sceneFile(word + "_game");
            if (order.scene.empty()) throw std::runtime_error("there is no scene for '" + word + "'");
        } else {
            order.file = word;
        }
    }
    if (order.scene.empty()) throw std::runtime_error("it wants a weapon's key, or a scene file");
    if (order.file.empty()) {
        const fs::path folder = programFile("build/pictures");
        fs::create_directories(folder);
        // Named after the scene's folder, so a scene in the folder BenelliM4 gives BenelliM4.png.
        order.file = folder / order.scene.parent_path().filename().replace_extension(".png");
    }
    // Comes last, because the default file name above is made from the path of the ordered scene,
    // which is replaced here.
    if (!order.region.empty()) order.scene = sceneWithRegion(order);
    return order;
}

}  // namespace

int main(int argc, char** argv) try {
    const Order order = readOrder(argc, argv);
    Studio studio;
    // Holds the studio by reference, so it may be called only while main's studio lives.
    drawAside = [&](const Frame& frame, int width, int height) {
        return studio.renderer().drawPicture(frame, width, height);
    };
    Report report;
    // This load only finds out which way to go. A scene with a game but with mistakes in its
    // report is shown as a drawing, and the mistakes go to stderr.
    const bool isPlayed = loadScene(order.scene, report)->findOne<GameController>() && report.isClean();
    if (!report.isClean()) std::fputs(report.toText().c_str(), stderr);
    ContactSheet sheet;
    if (!order.part.empty()) {
        showPart(studio, sheet, order.scene, order.part);
    } else {
        if (isPlayed) {
            showGame(studio, sheet, order.scene);
        } else {
            showDrawing(studio, sheet, order.scene);
        }
        // With a region, the scene is region.yaml in the user folder, so its folder no longer
        // names the weapon that showMenu draws.
        if (order.region.empty()) showMenu(sheet, order.scene);
    }
    if (!savePng(sheet.image(), order.file))
        throw std::runtime_error(order.file.string() + " can't be written");
    std::puts(order.file.c_str());
    return 0;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "pictures: %s\n", failure.what());
    return 1;
}
