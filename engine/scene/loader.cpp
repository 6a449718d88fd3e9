#include "engine/scene/loader.h"

#include <algorithm>
#include <deque>
#include <map>
#include <unordered_map>

#include "engine/base/files.h"
#include "engine/scene/collider.h"
#include "engine/scene/field_reader.h"
#include "engine/scene/model_view.h"
#include "engine/scene/numbers.h"
#include "engine/scene/rigid_body.h"
#include "engine/scene/scene_file.h"
#include "engine/shape/shape.h"

namespace {

constexpr float kAboveTable = 0.004f;
constexpr std::string_view kArrow = " > ";

// Where something sits in the drawing: in millimetres, and how its own axes lie there.
struct Drawn {
    Vec3 place{0};
    Quat turn = kNoRotation;
};

// A shape brought into the space of the object that shows it. Kept for the process: scenes come back.
struct Figure {
    Model model;
    std::vector<std::vector<Vec3>> solids;
};

std::map<std::string, std::unique_ptr<Figure>>& figures() {
    static std::map<std::string, std::unique_ptr<Figure>> all;
    return all;
}

std::optional<Vec3> directionNamed(const std::string& name) {
    static const std::map<std::string, Vec3> directions = {
        {"forward", {1, 0, 0}}, {"back", {-1, 0, 0}}, {"up", {0, 1, 0}},
        {"down", {0, -1, 0}},   {"left", {0, 0, 1}},  {"right", {0, 0, -1}},
    };
    const auto found = directions.find(name);
    return found == directions.end() ? std::nullopt : std::optional(found->second);
}

class Builder {
public:
    Builder(SceneFile& sceneFile, Report& mistakes, Pose wantedPose)
        : file(sceneFile), report(mistakes), pose(wantedPose), scene(std::make_unique<Scene>()) {}

    std::unique_ptr<Scene> build();

private:
    struct Made {
        SceneEntry* entry;
        Object* object;
        bool isPart;
        std::vector<Component*> components;
    };

    void complain(const SceneValue& value, const std::string& what) {
        report.file = value.file;
        report.add(value.line(), value.key + ": " + what);
    }
    void complain(const SceneEntry& entry, const std::string& what) {
        report.file = entry.file;
        report.add(entry.line, entry.name + ": " + what);
    }

    // Objects by name.
    void createObject(SceneEntry& entry, Object* parent);
    Object* find(const SceneValue& value, const std::string& name);
    std::string whereLeftOut(const std::string& name) const;

    // Places in the drawing.
    Vec3 readPoint(const SceneValue& value, const YAML::Node& node, Vec3 otherwise);
    std::optional<Vec3> readAngles(SceneEntry& entry, const SceneValue& value);
    Quat readAxes(const SceneValue& value);
    void placePart(Made& made);
    void place(Object* object, Object* parent, const Drawn& drawn, float scale);
    void placeObject(Made& made);

    // What an entry is made of.
    void makeUp(Made& made);
    void addComponent(Made& made, const SceneValue& value, const YAML::Node& className);
    const Figure* figure(const SceneValue& value, const Drawn& drawn);
    void addShape(Made& made);
    void addColliders(Made& made);
    void addZone(Object* object, const SceneValue& value, const YAML::Node& size);
    void fillFields(Made& made);

    // What a field names.
    Object* objectOf(Made& owner, const SceneValue& value);
    std::vector<Object*> objectsOf(Made& owner, const SceneValue& value);
    Object* makeInline(Made& owner, const SceneValue& value, const YAML::Node& node, const Drawn& moved = {});
    Object* makePath(Made& owner, const SceneValue& value, std::string points);
    Object* makePoint(Made& owner, const SceneValue& value, const std::string& name, Object* parent);
    const SceneValue* pointNamed(Made& owner, const std::string& name, bool& isTravel);
    const Model* modelOf(const SceneValue& value);

    void layOnTable();
    void stripAll();
    void strip(Made& made);
    void checkFields(Made& made);

    SceneFile& file;
    Report& report;
    Pose pose;
    std::unique_ptr<Scene> scene;
    std::deque<SceneEntry> inlineEntries;
    std::deque<Made> all;  // grows while it is walked: inline objects join at the end
    std::unordered_map<const Object*, Drawn> drawing;
    std::unordered_map<const Object*, Made*> madeOf;
    std::vector<Object*> placing;
    std::map<std::string, int, std::less<>> nameCount;  // of the named objects
    Made* frame = nullptr;  // carries all other parts, unless they name another one
};

std::unique_ptr<Scene> Builder::build() {
    scene->beginBuilding();
    for (SceneEntry& entry : file.parts) {
        all.push_back({&entry, scene->create(entry.name), true, {}});
    }
    for (SceneEntry& entry : file.objects)
        createObject(entry, nullptr);
    for (Made& made : all) {
        madeOf[made.object] = &made;
        ++nameCount[made.entry->name];
        if (made.isPart && made.entry->name == "frame") frame = &made;
    }
    if (!file.parts.empty() && !frame) complain(file.parts.front(), "the parts need one called 'frame'");
    // Places first: what rides on something needs to know where that is.
    const size_t named = all.size();
    for (size_t i = 0; i < named; ++i) {
        if (all[i].isPart) {
            placePart(all[i]);
        } else {
            placeObject(all[i]);
        }
    }
    for (size_t i = 0; i < named; ++i)
        makeUp(all[i]);
    for (size_t i = 0; i < named; ++i)
        fillFields(all[i]);
    layOnTable();
    if (pose == Pose::stripped) stripAll();
    for (Made& made : all)
        checkFields(made);
    if (!report.isClean()) return std::move(scene);
    scene->endBuilding();
    for (Made& made : all) {
        for (Component* component : made.components) {
            component->check([&](const std::string& what) { complain(*made.entry, what); });
        }
    }
    return std::move(scene);
}

void Builder::createObject(SceneEntry& entry, Object* parent) {
    Object* object = scene->create(entry.name, parent);
    all.push_back({&entry, object, false, {}});
    if (SceneValue* children = entry.take("children")) {
        for (const auto& child : children->node) {
            inlineEntries.emplace_back(child.first.Scalar(), child.first.Mark().line + 1, child.second,
                                       children->file, children->scale);
            createObject(inlineEntries.back(), object);
        }
    }
}

Object* Builder::find(const SceneValue& value, const std::string& name) {
    Object* found = nullptr;
    for (const auto& object : scene->objects()) {
        if (object->name != name) continue;
        if (found) {
            complain(value, "there are several objects called '" + name + "'");
            return found;
        }
        found = object.get();
    }
    if (!found) complain(value, "nothing here is called '" + name + "'" + whereLeftOut(name));
    return found;
}

// Whoever leaves something out of another scene rarely knows what else there wants it.
std::string Builder::whereLeftOut(const std::string& name) const {
    for (const SceneEntry& entry : file.leftOut) {
        if (entry.name == name) return "; it is left out in " + entry.file + ':' + std::to_string(entry.line);
    }
    return {};
}

Vec3 Builder::readPoint(const SceneValue& value, const YAML::Node& node, Vec3 otherwise) {
    const auto point = readNumbers<3>(node, otherwise);
    if (!point) complain(value, "wants a place: [forward, up] or [forward, up, left], in millimetres");
    return point.value_or(otherwise);
}

// Angles are given as numbers, or by the name of another value of the same entry.
std::optional<Vec3> Builder::readAngles(SceneEntry& entry, const SceneValue& value) {
    const YAML::Node* node = &value.node;
    if (node->IsScalar()) {
        const auto named = std::find_if(entry.values.begin(), entry.values.end(),
                                        [&](const SceneValue& v) { return v.key == value.node.Scalar(); });
        if (named == entry.values.end()) {
            complain(value, "'" + value.node.Scalar() + "' is not given here");
            return std::nullopt;
        }
        node = &named->node;
    }
    const auto angles = readNumbers<3>(*node, Vec3(0));
    if (!angles) complain(value, "wants three angles, or the name of a value with angles");
    return angles;
}

Quat Builder::readAxes(const SceneValue& value) {
    std::array<std::optional<Vec3>, 3> axes;
    for (const auto& item : value.node) {
        const std::string axis = item.first.Scalar();
        const auto direction = directionNamed(item.second.Scalar());
        if (axis.size() != 1 || axis[0] < 'x' || axis[0] > 'z' || !direction) break;
        axes[static_cast<size_t>(axis[0] - 'x')] = direction;
    }
    for (size_t i = 0; i < 3; ++i) {
        const auto& next = axes[(i + 1) % 3];
        const auto& last = axes[(i + 2) % 3];
        if (!axes[i] && next && last && glm::dot(*next, *last) == 0) axes[i] = glm::cross(*next, *last);
    }
    if (!axes[0] || !axes[1] || !axes[2]) {
        complain(value, "wants two axes and where they point: {x: forward, z: up}");
        return kNoRotation;
    }
    return glm::quat_cast(glm::mat3(*axes[0], *axes[1], *axes[2]));
}

void Builder::place(Object* object, Object* parent, const Drawn& drawn, float scale) {
    drawing[object] = drawn;
    if (!parent) return;
    object->setParent(parent);
    const Drawn& above = drawing[parent];
    const Quat back = glm::inverse(above.turn);
    object->setLocalPosition(back * (drawn.place - above.place) / scale);
    object->setLocalRotation(same(drawn.turn, above.turn) ? kNoRotation : glm::normalize(back * drawn.turn));
}

void Builder::placePart(Made& made) {
    if (drawing.contains(made.object)) return;
    SceneEntry& entry = *made.entry;
    if (std::find(placing.begin(), placing.end(), made.object) != placing.end()) {
        complain(entry, "rides on itself");
        drawing[made.object] = {};
        return;
    }
    placing.push_back(made.object);
    const bool isFrame = &made == frame;
    Object* parent = isFrame || !frame ? nullptr : frame->object;
    if (SceneValue* on = entry.take("on")) parent = find(*on, on->node.Scalar());
    if (isFrame) {
        made.object->setParent(parent);  // what carries the whole weapon is no part of the drawing
        parent = nullptr;
    } else if (parent && madeOf.contains(parent) && madeOf[parent]->isPart) {
        placePart(*madeOf[parent]);
    }

    Drawn drawn = parent ? drawing[parent] : Drawn();
    if (!parent) drawn.turn = file.axes.empty() ? kNoRotation : readAxes(file.axes.front());
    if (SceneValue* at = entry.take("at")) drawn.place = readPoint(*at, at->node, Vec3(0));
    std::optional<Vec3> angles;
    if (SceneValue* angle = entry.take("angle")) {
        angles = readAngles(entry, *angle);
    } else if (parent && entry.has("fromAngle")) {
        SceneValue fromAngle = *std::find_if(entry.values.begin(), entry.values.end(),
                                             [](const SceneValue& v) { return v.key == "fromAngle"; });
        angles = readAngles(entry, fromAngle);
    }
    if (SceneValue* facing = entry.take("facing")) {
        drawn.turn = lookAlong(readPoint(*facing, facing->node, Vec3(0)), drawn.turn * kUp);
    } else if (angles && parent) {
        drawn.turn = drawn.turn * fromEuler(*angles);
    }
    place(made.object, parent, drawn, entry.scale);
    if (angles && parent) made.object->setLocalEuler(*angles);
    placing.pop_back();
}

void Builder::placeObject(Made& made) {
    SceneEntry& entry = *made.entry;
    if (SceneValue* on = entry.take("on")) made.object->setParent(find(*on, on->node.Scalar()));
    if (SceneValue* at = entry.take("at")) {
        made.object->setLocalPosition(readPoint(*at, at->node, Vec3(0)));
    }
    if (SceneValue* angle = entry.take("angle")) {
        if (const auto angles = readAngles(entry, *angle)) made.object->setLocalEuler(*angles);
    }
    if (SceneValue* size = entry.take("scale")) {
        made.object->setLocalScale(readPoint(*size, size->node, Vec3(1)));
    }
}

void Builder::addComponent(Made& made, const SceneValue& value, const YAML::Node& className) {
    auto component = makeComponent(className.Scalar());
    if (!component) return complain(value, "there is no class called '" + className.Scalar() + "'");
    made.components.push_back(made.object->add(std::move(component)));
}

void Builder::makeUp(Made& made) {
    SceneEntry& entry = *made.entry;
    Object& object = *made.object;
    if (SceneValue* tag = entry.take("tag")) object.tag = tag->node.Scalar();
    if (SceneValue* layer = entry.take("layer")) {
        if (layer->node.Scalar() != "zone") complain(*layer, "only 'zone' can be asked for");
        object.setLayer(Layer::zone);
    }
    if (SceneValue* active = entry.take("active")) object.setActive(active->node.as<bool>(true));
    if (SceneValue* value = entry.take("class")) {
        if (value->node.IsSequence()) {
            for (const auto& name : value->node)
                addComponent(made, *value, name);
        } else {
            addComponent(made, *value, value->node);
        }
    }
    addShape(made);
    addColliders(made);
    if (SceneValue* mass = entry.take("mass")) {
        object.add<RigidBody>()->mass = mass->node.as<float>(0.2f);
    }
}

const Figure* Builder::figure(const SceneValue& value, const Drawn& drawn) {
    const std::string key = value.file + ':' + std::to_string(value.line()) + ':' +
                            std::to_string(value.node.Mark().column) + ':' + value.key + ':' +
                            std::to_string(value.scale);
    auto& kept = figures()[key];
    if (kept) return kept.get();
    report.file = value.file;
    const Shape shape = readShape(value.node, report);
    kept = std::make_unique<Figure>();
    kept->model.name = value.key;
    const Quat back = glm::inverse(drawn.turn);
    const auto toOwnSpace = [&](Vec3 point) { return back * (point - drawn.place) / value.scale; };
    for (const ShapePiece& piece : shape.pieces) {
        Material* material = findMaterial(piece.material);
        if (!material) complain(value, "there is no material called '" + piece.material + "'");
        ModelPiece made{piece.mesh, material};
        for (Vertex& vertex : made.mesh.vertices) {
            vertex.position = toOwnSpace(vertex.position);
            vertex.normal = back * vertex.normal;
        }
        kept->model.pieces.push_back(std::move(made));
    }
    for (std::vector<Vec3> solid : shape.solids) {
        for (Vec3& point : solid)
            point = toOwnSpace(point);
        kept->solids.push_back(std::move(solid));
    }
    return kept.get();
}

void Builder::addShape(Made& made) {
    SceneEntry& entry = *made.entry;
    SceneValue* touch = entry.take("touch");
    SceneValue* solid = entry.take("solid");
    SceneValue* value = entry.take("shape");
    if (!value) return;
    auto* view = made.object->add<ModelView>();
    if (value->node.IsScalar()) {
        view->model = modelOf(*value);
        return;
    }
    const Figure* shown = figure(*value, made.isPart ? drawing[made.object] : Drawn());
    view->model = &shown->model;
    // A thing with a behaviour of its own is there to be grabbed and bumped into, unless told otherwise.
    const bool isSolid = solid ? solid->node.as<bool>(true) : entry.has("class");
    if (!isSolid) return;
    if (made.isPart && entry.has("class") && (!touch || touch->node.as<bool>(true))) {
        made.object->setLayer(Layer::touchable);
    }
    if (entry.has("colliders")) return;  // those stand for the shape
    for (const std::vector<Vec3>& points : shown->solids)
        made.object->add<Collider>()->makeHull(points);
}

void Builder::addColliders(Made& made) {
    if (SceneValue* zone = made.entry->take("zone")) addZone(made.object, *zone, zone->node);
    SceneValue* list = made.entry->take("colliders");
    if (!list) return;
    const Drawn drawn = made.isPart ? drawing[made.object] : Drawn();
    const Quat back = glm::inverse(drawn.turn);
    const auto toOwnSpace = [&](Vec3 point) { return back * (point - drawn.place) / list->scale; };
    for (const YAML::Node& item : list->node) {
        SceneValue value = *list;
        value.node.reset(item);
        const Vec3 at = item["at"] ? readPoint(value, item["at"], Vec3(0)) : drawn.place;
        auto* collider = made.object->add<Collider>();
        if (item["box"]) {
            const Quat leaning = aroundAxis(kForward, item["turn"].as<float>(0));
            collider->makeBox(toOwnSpace(at), readPoint(value, item["box"], Vec3(0)) / list->scale,
                              back * leaning);
        } else if (item["sphere"]) {
            collider->makeSphere(toOwnSpace(at), item["sphere"].as<float>(1) / list->scale);
        } else if (item["capsule"]) {
            const Vec3 from = readPoint(value, item["capsule"][0], Vec3(0));
            const Vec3 to = readPoint(value, item["capsule"][1], Vec3(0));
            collider->makeCapsule(toOwnSpace(from), toOwnSpace(to),
                                  item["radius"].as<float>(1) / list->scale);
        } else {
            complain(value, "wants a box, a sphere or a capsule");
            collider->makeSphere(Vec3(0), 0.01f);
        }
        collider->isTrigger = item["trigger"].as<bool>(false);
    }
}

void Builder::addZone(Object* object, const SceneValue& value, const YAML::Node& size) {
    Vec3 edges;
    if (size.IsScalar()) {
        edges = Vec3(size.as<float>(0));
    } else {
        edges = readPoint(value, size, Vec3(0));
    }
    if (edges.x <= 0 || edges.y <= 0 || edges.z <= 0) return complain(value, "wants a size above 0");
    object->setLayer(Layer::zone);
    const auto drawn = drawing.find(object);
    const Quat back = drawn == drawing.end() ? kNoRotation : glm::inverse(drawn->second.turn);
    object->add<Collider>()->makeBox(Vec3(0), edges / value.scale, back);
}

void Builder::fillFields(Made& made) {
    const FieldReader reader({
        [&](const SceneValue& value) { return objectOf(made, value); },
        [&](const SceneValue& value) { return objectsOf(made, value); },
        [&](const SceneValue& value) { return modelOf(value); },
        [&](const SceneValue& value, const std::string& what) { complain(value, what); },
    });
    made.entry->take("points");
    made.entry->take("stripped");
    made.entry->take("table");
    for (const auto& component : made.object->components()) {
        for (const Field& field : component->fields()) {
            // What a field names may simply bear the field's name.
            if (!made.entry->has(field.name) && !made.entry->leavesOut(field.name) && field.isReference() &&
                nameCount[field.name] == 1) {
                made.entry->values.push_back(
                    {field.name, YAML::Node(std::string(field.name)), made.entry->file});
            }
            if (SceneValue* value = made.entry->take(field.name)) reader.read(*value, field);
        }
    }
}

const Model* Builder::modelOf(const SceneValue& value) {
    if (value.node.IsMap() || value.node.IsSequence()) return &figure(value, Drawn())->model;
    if (const SceneValue* shape = findValue(file.shapes, value.node.Scalar())) {
        return &figure(*shape, Drawn())->model;
    }
    complain(value, "there is no shape called '" + value.node.Scalar() + "'");
    return nullptr;
}

const SceneValue* Builder::pointNamed(Made& owner, const std::string& name, bool& isTravel) {
    const SceneValue* own = findValue(owner.entry->points, name);
    isTravel = own;
    return own ? own : findValue(file.points, name);
}

// An object at a named point. The points of a part tell how far it has gone from its assembled place; shared
// points are places of the drawing.
Object* Builder::makePoint(Made& owner, const SceneValue& value, const std::string& name, Object* parent) {
    bool isTravel = false;
    const SceneValue* point = pointNamed(owner, name, isTravel);
    if (!point) {
        complain(value, "there is no point called '" + name + "'");
        return nullptr;
    }
    const bool isMap = point->node.IsMap();
    const Vec3 given = readPoint(*point, isMap ? point->node["at"] : point->node, Vec3(0));
    Object* carrier = owner.object->parent() ? owner.object->parent() : owner.object;
    if (isMap && point->node["on"]) {
        if (Object* named = find(*point, point->node["on"].Scalar())) carrier = named;
    }
    Drawn drawn = drawing[carrier];
    drawn.place = isTravel ? drawing[owner.object].place + given : given;
    Object* made = scene->create(owner.object->name + '.' + value.key + '.' + name, nullptr);
    place(made, carrier, drawn, value.scale);
    if (parent) made->setParent(parent);
    if (isMap && point->node["zone"]) addZone(made, *point, point->node["zone"]);
    return made;
}

// Each point is a child of the one before it.
Object* Builder::makePath(Made& owner, const SceneValue& value, std::string points) {
    Object* start = nullptr;
    for (Object* last = nullptr; !points.empty();) {
        const size_t arrow = std::min(points.find(kArrow), points.size());
        Object* next = makePoint(owner, value, points.substr(0, arrow), last);
        if (!next) return start;
        if (last && same(last->position(), next->position())) complain(value, "the path has no length");
        if (!start) start = next;
        last = next;
        points.erase(0, arrow + kArrow.size());
    }
    return start;
}

Object* Builder::makeInline(Made& owner, const SceneValue& value, const YAML::Node& node,
                            const Drawn& moved) {
    inlineEntries.emplace_back(owner.object->name + '.' + value.key, value.line(), node, value.file,
                               value.scale);
    SceneEntry& entry = inlineEntries.back();
    Object* object = scene->create(entry.name);
    all.push_back({&entry, object, owner.isPart, {}});
    Made& made = all.back();
    madeOf[object] = &made;
    if (!made.isPart) {
        object->setParent(owner.object);
        placeObject(made);
    } else {
        if (!entry.has("on")) {  // a thing written inside a part rides on it
            entry.values.push_back({"on", YAML::Node(owner.object->name), value.file, value.scale});
        }
        placePart(made);
        if (moved.place != Vec3(0)) {
            Drawn drawn = drawing[object];
            drawn.place += moved.place;
            drawn.turn = moved.turn * drawn.turn;
            place(object, object->parent(), drawn, value.scale);
        }
    }
    makeUp(made);
    SceneValue* end = entry.take("to");
    fillFields(made);
    if (end) {
        Drawn drawn = drawing[object];
        drawn.place = readPoint(*end, end->node, Vec3(0)) + moved.place;
        place(scene->create(entry.name + ".end"), object, drawn, value.scale);
    }
    return object;
}

Object* Builder::objectOf(Made& owner, const SceneValue& value) {
    if (value.node.IsMap()) return makeInline(owner, value, value.node);
    if (!value.node.IsScalar()) {
        complain(value, "wants a name, a path \"from > to\", or what the object is made of: {at: [0, 0]}");
        return nullptr;
    }
    const std::string text = value.node.Scalar();
    if (text.find(kArrow) != std::string::npos) return makePath(owner, value, text);
    bool isTravel = false;
    if (owner.isPart && pointNamed(owner, text, isTravel)) return makePoint(owner, value, text, nullptr);
    return find(value, text);
}

std::vector<Object*> Builder::objectsOf(Made& owner, const SceneValue& value) {
    std::vector<Object*> objects;
    if (value.node.IsMap() && value.node["count"]) {
        YAML::Node one = YAML::Clone(value.node);
        for (const char* key : {"count", "step", "bend", "zigzag"})
            one.remove(key);
        const auto way = [&](const char* key) {
            return value.node[key] ? readPoint(value, value.node[key], Vec3(0)) : Vec3(0);
        };
        const Vec3 step = way("step");
        const Vec3 zigzag = way("zigzag");
        const float bend = value.node["bend"].as<float>(0);
        const int count = value.node["count"].as<int>(0);
        Drawn next;
        for (int i = 0; i < count; ++i) {
            Drawn here = next;
            if (i % 2) here.place += zigzag;
            objects.push_back(makeInline(owner, value, one, here));
            next.turn = aroundAxis(kForward, bend * static_cast<float>(i + 1));
            next.place += next.turn * step;
        }
        return objects;
    }
    if (!value.node.IsSequence()) return {objectOf(owner, value)};
    for (const YAML::Node& item : value.node) {
        SceneValue one = value;
        one.node.reset(item);
        const std::vector<Object*> more = objectsOf(owner, one);
        objects.insert(objects.end(), more.begin(), more.end());
    }
    return objects;
}

// The frame lies so high that nothing of the assembled weapon sinks into the table, on whichever side it
// lies.
void Builder::layOnTable() {
    if (!frame) return;
    Vec3 place(0);
    if (SceneValue* table = frame->entry->take("table")) {
        const auto at = readNumbers<2>(table->node, Vec2(0));
        if (!at) complain(*table, "wants a place on the table: [right, away], in millimetres");
        place = Vec3(at.value_or(Vec2(0)).x, 0, at.value_or(Vec2(0)).y) / frame->entry->scale;
    }
    const SceneValue* normal = frame->entry->take("fromAngle");
    if (normal) frame->object->setLocalEuler(readNumbers<3>(normal->node, Vec3(0)).value_or(Vec3(0)));
    frame->object->setPosition(Vec3(0));
    const Box box = solidBounds(*frame->object);
    if (!box.isEmpty()) place.y = std::max(std::abs(box.min.y), std::abs(box.max.y)) + kAboveTable;
    frame->object->setPosition(place);
}

// What carries others first: their places on the table don't depend on it, but it takes them along.
void Builder::stripAll() {
    const auto depth = [](const Object* object) {
        int above = 0;
        while ((object = object->parent()))
            ++above;
        return above;
    };
    std::vector<Made*> order;
    for (Made& made : all)
        order.push_back(&made);
    std::stable_sort(order.begin(), order.end(),
                     [&](const Made* a, const Made* b) { return depth(a->object) < depth(b->object); });
    for (Made* made : order)
        strip(*made);
}

// Bring a part to where it is when the weapon has been taken apart.
void Builder::strip(Made& made) {
    SceneValue* value = made.entry->take("stripped");
    if (!value) return;
    Object& object = *made.object;
    SceneValue angle = *value;
    if (value->node["angle"]) {
        angle.node.reset(value->node["angle"]);
        if (const auto angles = readAngles(*made.entry, angle)) object.setLocalEuler(*angles);
    }
    if (value->node["point"]) {
        if (const Object* point = makePoint(made, *value, value->node["point"].Scalar(), nullptr)) {
            object.setPosition(point->position());
        }
    }
    if (!value->node["table"]) return;
    if (!value->node["angle"] && made.entry->has("toAngle")) {
        angle.node.reset(YAML::Node("toAngle"));
        if (const auto angles = readAngles(*made.entry, angle)) object.setLocalEuler(*angles);
    }
    const auto at = readNumbers<2>(value->node["table"], Vec2(0));
    if (!at) return complain(*value, "table wants a place: [right, away], in millimetres");
    const Box box = solidBounds(object);
    const Vec3 middle = box.isEmpty() ? object.position() : Vec3(box.centre().x, box.min.y, box.centre().z);
    object.setPosition(object.position() - middle +
                       Vec3(at->x / value->scale, kAboveTable, at->y / value->scale));
}

void Builder::checkFields(Made& made) {
    for (const auto& component : made.object->components()) {
        for (const Field& field : component->fields()) {
            if (field.required && !made.entry->has(field.name)) {
                complain(*made.entry,
                         std::string("'") + field.name + "' is missing" + whereLeftOut(field.name));
            }
        }
    }
    for (const SceneValue& value : made.entry->values) {
        if (!value.isUsed) complain(value, "nothing of '" + made.entry->name + "' is called so");
    }
}

}  // namespace

std::unique_ptr<Scene> loadScene(const std::filesystem::path& path, Report& report, Pose pose) {
    SceneFile file = SceneFile::read(path, report);
    return Builder(file, report, pose).build();
}
