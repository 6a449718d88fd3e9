#include "shell/menu/menu_pictures.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "catalogue/i18n_controller.h"
#include "engine/base/files.h"
#include "engine/scene/model_view.h"
#include "engine/ui/typesetting.h"
#include "shell/menu/weapon_models.h"

namespace fs = std::filesystem;

namespace {

constexpr glm::ivec2 kIconSize(500, 204);
constexpr glm::ivec2 kDrawingSize(2160, 1440);
constexpr float kFieldOfView = 6;    // so narrow that lines along the view hardly lean
constexpr float kPixelsPerUnit = 2;  // the letters of the drawing
constexpr Vec2 kMargin(90, 150);     // the viewer has a line above and one below
constexpr float kGap = 40;
constexpr float kTitleHeight = 56;
constexpr Vec4 kInk{0.13f, 0.11f, 0.09f, 1};
constexpr float kPaperWidth = 5.2f;  // as wide as shadows reach

// When anything changed that pictures are made of: scenes, materials, shaders, names, and the program itself.
fs::file_time_type lastChange() {
    static const fs::file_time_type time = [] {
        std::error_code missing;
        fs::file_time_type last = fs::last_write_time("/proc/self/exe", missing);
        for (const char* folder : {"data", "weapons"}) {
            for (const auto& file : fs::recursive_directory_iterator(programFile(folder), missing))
                last = std::max(last, file.last_write_time(missing));
        }
        return last;
    }();
    return time;
}

// A picture is up to date when it bears the time of the last change. After a power cut it may have lost all
// but that.
bool isUpToDate(const fs::path& picture) {
    std::error_code missing;
    const auto drawn = fs::last_write_time(picture, missing);
    return !missing && drawn == lastChange() && !fs::is_empty(picture, missing);
}

void keep(const Image& image, const fs::path& file) {
    std::error_code failed;
    fs::create_directories(file.parent_path(), failed);
    if (savePng(image, file)) fs::last_write_time(file, lastChange(), failed);
}

fs::path drawingOf(PrefsController::CurrentWeapon weapon) {
    return userFolder() / "drawings" / i18nController::weaponTextLanguage() /
           i18nController::GetWeaponPrefs(weapon, 2);
}

// An eye above the table that sees just so much of it, with the weapon's top upwards.
Eye eyeOver(Vec3 middle, float height) {
    const float away = height / 2 / std::tan(glm::radians(kFieldOfView / 2));
    return {.position = middle + kUp * away,
            .rotation = lookAlong(-kUp, kForward),
            .fieldOfView = kFieldOfView,
            .nearest = away / 2,
            .farthest = away * 2};
}

void addTo(std::vector<Drawable>& drawables, const WeaponModel::Piece& piece, const Mat4& placed) {
    Mat4 own = glm::mat4_cast(piece.rotation);
    own[3] = Vec4(piece.position, 1);
    for (const ModelPiece& part : piece.model->pieces)
        drawables.push_back({&part.mesh, part.material, placed * own});
}

Mat4 moveAndScale(Vec3 way, float scale) {
    Mat4 matrix(scale);
    matrix[3] = Vec4(way, 1);
    return matrix;
}

// A part on the sheet, with its title below. Lengths are in pixels, places count from the top left.
struct Cell {
    std::vector<const WeaponModel::Piece*> pieces;
    Box bounds;    // in the scene,
    Mat4 turn{1};  // then turned so
    std::unique_ptr<TypesetText> title;
    Vec2 size{0};
    Vec2 at{0};
};

// A pin that lies across the weapon would be seen from its end.
void layDown(Cell& cell) {
    constexpr float kUpright = 1.5f;  // height to width
    const Vec3 size = cell.bounds.size();
    if (size.y < kUpright * std::max(size.x, size.z)) return;
    cell.turn = glm::rotate(Mat4(1), glm::half_pi<float>(), kForward);
    Box turned;
    turned.add(Vec3(cell.turn * Vec4(cell.bounds.min, 1)));
    turned.add(Vec3(cell.turn * Vec4(cell.bounds.max, 1)));
    cell.bounds = turned;
}

std::vector<Cell> cellsOf(const WeaponModel& model, const std::string& weapon) {
    std::map<std::string, Cell> byName;
    for (const WeaponModel::Piece& piece : model.pieces) {
        byName[piece.part].pieces.push_back(&piece);
        byName[piece.part].bounds.add(boundsOf(piece));
    }
    std::vector<Cell> cells;
    for (auto& [part, cell] : byName) {
        layDown(cell);
        cell.title =
            std::make_unique<TypesetText>(TextOrder{.text = i18nController::GetPartName(weapon, part),
                                                    .language = i18nController::weaponTextLanguage(),
                                                    .font = *findFont("small"),
                                                    .pixelsPerUnit = kPixelsPerUnit,
                                                    .room = Vec2(600, 0),
                                                    .ink = kInk});
        cells.push_back(std::move(cell));
    }
    std::ranges::sort(cells,
                      [](const Cell& a, const Cell& b) { return a.bounds.size().z > b.bounds.size().z; });
    return cells;
}

// Lay the cells out in rows, with so many pixels to a unit of the scene. False when they need more than the
// sheet.
bool layOut(std::vector<Cell>& cells, float scale) {
    const Vec2 sheet = Vec2(kDrawingSize) - kMargin * 2.0f;
    float top = 0;
    for (size_t first = 0, next = 0; first < cells.size(); first = next) {
        float width = 0;
        float height = 0;
        for (; next < cells.size(); ++next) {
            Cell& cell = cells[next];
            const Vec3 part = cell.bounds.size() * scale;
            // The title lies below the shadow.
            static const Vec3 light = Frame().lightDirection;
            const float shadow = part.y * light.z / light.y;
            cell.size = Vec2(std::max(part.x, cell.title->pieceArea(0).z), part.z + shadow + kTitleHeight);
            if (next > first && width + kGap + cell.size.x > sheet.x) break;
            width += cell.size.x + (next > first ? kGap : 0);
            height = std::max(height, cell.size.y);
        }
        // What is left of the row goes between and beside its parts.
        const float spare = (sheet.x - width) / static_cast<float>(next - first + 1);
        if (spare < 0) return false;
        float left = kMargin.x + spare;
        for (size_t i = first; i < next; ++i) {
            cells[i].at = Vec2(left, kMargin.y + top + height - cells[i].size.y);
            left += cells[i].size.x + kGap + spare;
        }
        top += height + kGap;
    }
    const float spare = sheet.y - (top - kGap);
    for (Cell& cell : cells)
        cell.at.y += spare / 2;
    return spare >= 0;
}

Mesh layPaper() {
    Mesh paper;
    for (const Vec2 corner : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)})
        paper.vertices.push_back({Vec3(corner.x, 0, corner.y) * kPaperWidth, kUp});
    paper.indices = {0, 1, 2, 0, 2, 3};
    return paper;
}

}  // namespace

Image drawIcon(const WeaponModel& model, int width, int height) {
    if (model.pieces.empty()) return {};
    std::vector<Drawable> drawables;
    for (const WeaponModel::Piece& piece : model.pieces) {
        if (piece.isInIcon) addTo(drawables, piece, Mat4(1));
    }
    const Vec3 size = model.bounds.size();
    const float shape = static_cast<float>(width) / static_cast<float>(height);
    Frame frame;
    frame.eye = eyeOver(model.bounds.centre(), std::max(size.z, size.x / shape) * 1.06f);
    frame.flash = model.bounds.centre() + Vec3(-1.5f, 3, 2);  // dark steel has to show its edges,
    frame.flashPower = 2.5f;  // and thin bows to stand out against the light tile
    frame.flashColour = Vec3(1);
    frame.drawables = drawables;
    return drawAside(frame, width, height);
}

Image drawDrawing(const WeaponModel& model, const std::string& weapon) {
    std::vector<Cell> cells = cellsOf(model, weapon);
    float scale = 4000;
    while (!layOut(cells, scale) && scale > 10)
        scale *= 0.97f;

    const Vec2 sheet(kDrawingSize);
    const float unit = kPaperWidth / sheet.x;  // of the scene, to a pixel
    std::vector<Drawable> drawables;
    std::vector<Sheet> titles;
    for (const Cell& cell : cells) {
        const Vec2 part = Vec2(cell.bounds.size().x, cell.bounds.size().z) * scale;
        const Vec2 middle(cell.at.x + cell.size.x / 2, cell.at.y + part.y / 2);
        const Vec3 centre = cell.bounds.centre();
        const Vec3 place((middle.x - sheet.x / 2) * unit, 0.01f, (sheet.y / 2 - middle.y) * unit);
        const Vec3 origin(centre.x, cell.bounds.min.y, centre.z);
        for (const WeaponModel::Piece* piece : cell.pieces)
            addTo(drawables, *piece, moveAndScale(place - origin * (scale * unit), scale * unit) * cell.turn);
        const Vec4 letters = cell.title->pieceArea(0);
        const float line = cell.at.y + cell.size.y - cell.title->height();
        titles.push_back({.image = cell.title->piece(0).get(),
                          .centre = Vec2(middle.x, sheet.y - line - letters.y - letters.w / 2),
                          .size = Vec2(letters.z, letters.w)});
    }
    static const Mesh paper = layPaper();
    drawables.push_back({&paper, findMaterial("paper")});

    Frame frame;
    frame.eye = eyeOver(Vec3(0), sheet.y * unit);
    frame.drawables = drawables;
    frame.sheets = titles;
    return drawAside(frame, kDrawingSize.x, kDrawingSize.y);
}

SharedImage weaponIcon(PrefsController::CurrentWeapon weapon, WeaponModels& models) {
    static std::map<PrefsController::CurrentWeapon, SharedImage> known;
    SharedImage& icon = known[weapon];
    if (icon || !drawAside) return icon;
    const fs::path file = userFolder() / "icons" / (std::string(PrefsController::nameOf(weapon)) + ".png");
    if (isUpToDate(file)) {
        if (auto kept = decodeImage(readFile(file).value_or(""), kIconSize.x, kIconSize.y))
            return icon = std::make_shared<Image>(std::move(*kept));
    }
    if (const WeaponModel* model = models.find(weapon)) {
        icon = std::make_shared<Image>(drawIcon(*model, kIconSize.x, kIconSize.y));
        keep(*icon, file);
    }
    return icon;
}

bool isDrawingReady(PrefsController::CurrentWeapon weapon) {
    return !drawAside || isUpToDate(drawingOf(weapon));
}

void prepareDrawing(PrefsController::CurrentWeapon weapon, WeaponModels& models) {
    if (isDrawingReady(weapon)) return;
    if (const WeaponModel& model = models.get(weapon); !model.pieces.empty())
        keep(drawDrawing(model, PrefsController::nameOf(weapon)), drawingOf(weapon));
}
