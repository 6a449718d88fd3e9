/*
 * Turns a scene's text into objects, with the mistakes gathered in a report instead of stopping at
 * the first. All named objects are created and placed before any is made up, and all are made up
 * before any field is filled, so a field may name an object or component written further down.
 * Things written inside a field become objects while that field is read, and pass through the same
 * steps at once. Checks, measuring, the layout on the table and the leftover words follow, over
 * named and inline objects alike.
 */
#include "engine/scene/loader.h"

#include <algorithm>
#include <cctype>
#include <deque>
#include <map>

#include "engine/scene/collider.h"
#include "engine/scene/field_reader.h"
#include "engine/scene/places.h"
#include "engine/scene/rigid_body.h"
#include "engine/scene/row.h"
#include "engine/scene/shapes.h"
#include "engine/scene/table.h"

namespace {

// Serves for one build: the scene is given away at its end.
class Builder {
public:
    Builder(SceneFile& sceneFile, Report& mistakes)
        : file(sceneFile), report(mistakes), scene(std::make_unique<Scene>()) {}

    std::unique_ptr<Scene> build(Pose pose);

private:
    // One object with the entry it comes from. `components` holds just those asked for by `class`,
    // not what a shape or a mass adds.
    struct Made {
        SceneEntry* entry;
        Object* object;
        bool isPart;
        std::vector<Component*> components;
    };

    void createObject(SceneEntry& entry, Object* parent);
    void makeUp(Made& made);
    void addComponent(Made& made, const SceneValue& className);
    void fillFields(Made& made);
    static std::vector<std::string> usualNames(const Field& field);

    // What a field names.
    Object* objectOf(const Made& owner, const SceneValue& value);
    std::vector<Object*> objectsOf(const Made& owner, const SceneValue& value);
    Object* makeInline(const Made& owner, SceneEntry entry, const Row* row = nullptr, int index = 0);

    void checkFields(const Made& made) const;
    void checkWords(const Made& made) const;
    void tellWords(const Made& made) const;

    SceneFile& file;
    Report& report;
    std::unique_ptr<Scene> scene;
    // These three hold references to the members above them and to each other, so the order of
    // declaration matters: the scene has to exist before `values`, and `values` before `places`
    // and `shapes`.
    ValueReader values{file, *scene, report};
    Places places{file, values, *scene};
    Shapes shapes{file, values, report};
    // A deque, because Made points at its entries: adding at the end must not move those already
    // there.
    std::deque<SceneEntry> inlineEntries;
    std::deque<Made> all;  // grows while it is walked: inline objects join at the end
    std::map<std::string, int, std::less<>> nameCount;  // of the named objects
};

std::unique_ptr<Scene> Builder::build(Pose pose) {
    scene->beginBuilding();
    for (SceneEntry& entry : file.parts) {
        all.push_back({&entry, scene->create(entry.name), true, {}});
        places.addPart(*all.back().object, entry);
    }
    for (SceneEntry& entry : file.objects)
        createObject(entry, nullptr);
    // A scene of nothing but objects needs no frame.
    if (!file.parts.empty() && !places.frame()) {
        values.complain(file.parts.front(), "the parts need one called 'frame'");
    }
    for (const Made& made : all) {
        // Counted before inline objects exist, so that their made-up names can't make a usual name
        // ambiguous.
        ++nameCount[made.entry->name];
        if (made.object == places.frame()) scene->scale = made.entry->scale;
    }
    // Places first: what rides on something needs to know where that is.
    const size_t named = all.size();
    // Stops at the named ones. The field loop below makes `all` longer, but makeInline has then
    // already placed, made up and filled what it added.
    for (size_t i = 0; i < named; ++i) {
        if (all[i].isPart) {
            places.putPart(*all[i].object);
        } else {
            places.putObject(*all[i].object, *all[i].entry);
        }
    }
    for (size_t i = 0; i < named; ++i)
        makeUp(all[i]);
    for (size_t i = 0; i < named; ++i)
        fillFields(all[i]);
    for (const Made& made : all)
        checkFields(made);
    // Skipped after a mistake, when a field may be unset. It comes before the table, so components
    // measure the parts before those are laid out or stripped.
    if (report.isClean()) {
        for (const Made& made : all) {
            for (Component* component : made.components)
                component->measure();
        }
    }
    Table table(values, places);
    for (const Made& made : all)
        table.add(*made.object, *made.entry);
    table.layFrame();
    if (pose == Pose::stripped) table.strip();
    // Left until each reader, the table included, has had its turn at the entries; what is still
    // unused then belongs to nobody.
    for (const Made& made : all)
        checkWords(made);
    // With mistakes the scene goes back still in its building state, without endBuilding or the
    // components' own checks.
    if (!report.isClean()) return std::move(scene);
    scene->endBuilding();
    for (const Made& made : all) {
        // These last checks can still add mistakes, so a caller has to look at the report after
        // loading and not at the scene alone.
        for (Component* component : made.components) {
            component->check([&](const std::string& what) { values.complain(*made.entry, what); });
        }
        tellWords(made);
    }
    return std::move(scene);
}

// The parent joins `all` before its children, so it is also placed and made up before them.
void Builder::createObject(SceneEntry& entry, Object* parent) {
    Object* object = scene->create(entry.name, parent);
    all.push_back({&entry, object, false, {}});
    const SceneValue* children = entry.take("children");
    if (!children) return;
    for (const SceneValue& child : values.inner(*children).values) {
        // Has to be kept in the deque first: the recursive call stores a pointer to the entry.
        inlineEntries.push_back(values.inner(child));
        createObject(inlineEntries.back(), object);
    }
}

void Builder::addComponent(Made& made, const SceneValue& className) {
    const std::string name = values.name(className);
    auto component = makeComponent(name);
    // An unknown class is told and left out; the rest of the object is still made, so that its
    // other mistakes come up in the same run.
    if (!component) return values.complain(className, "there is no class called '" + name + "'");
    made.components.push_back(made.object->add(std::move(component)));
}

void Builder::makeUp(Made& made) {
    SceneEntry& entry = *made.entry;
    Object& object = *made.object;
    if (const SceneValue* tag = entry.take("tag")) object.tag = values.name(*tag);
    if (const SceneValue* layer = entry.take("layer")) {
        // Another word is told as a mistake, yet the object still goes to the zone layer.
        if (values.name(*layer) != "zone") values.complain(*layer, "only 'zone' can be asked for");
        object.setLayer(Layer::zone);
    }
    object.setActive(values.yesOrNo(entry.take("active"), true));
    // One name or a list of them; components are added in the order written.
    if (const SceneValue* names = entry.take("class")) {
        for (const SceneValue& name : names->items())
            addComponent(made, name);
    }
    if (const SceneValue* zone = entry.take("zone")) places.addZone(object, *zone);
    shapes.shape(object, entry, places.of(object), made.isPart);
    // Without `mass` no rigid body is added here.
    if (const SceneValue* mass = entry.take("mass")) object.add<RigidBody>()->mass = values.above0(mass, 1);
}

// What a field points to when nothing is written: the first of these that the scene has. `slide` is found by
// `slide`, `slideObj` and `SlideObj`, and by each field that is declared with it as its usual part.
std::vector<std::string> Builder::usualNames(const Field& field) {
    std::vector<std::string> names{field.name};
    constexpr std::string_view kEnding = "Obj";
    std::string name = field.name;
    // The length check keeps a field called just `Obj` from being cut down to nothing, which would
    // leave no first letter to change.
    if (name.ends_with(kEnding) && name.size() > kEnding.size()) {
        name.resize(name.size() - kEnding.size());
        // The cast is needed because tolower is undefined for negative characters.
        name[0] = static_cast<char>(std::tolower(static_cast<unsigned char>(name[0])));
        names.push_back(name);
    }
    // Comes last, so that an object named after the field itself wins. `tipObj` with the usual
    // part `pointer` tries `tipObj`, `tip`, `pointer`.
    if (*field.part) names.push_back(field.part);
    return names;
}

void Builder::fillFields(Made& made) {
    const FieldReader reader({
        [&](const SceneValue& value) { return objectOf(made, value); },
        [&](const SceneValue& value) { return objectsOf(made, value); },
        [&](const SceneValue& value) { return shapes.model(value); },
        [&](const SceneValue& value, const std::string& what) { values.complain(value, what); },
    });
    SceneEntry& entry = *made.entry;
    // Read elsewhere and not by fields. They are taken here so that they don't count as unused
    // words.
    for (const char* known : {"points", "stripped", "table"})
        entry.take(known);
    // Goes through all components of the object, those that its shape or mass brought included.
    for (const auto& component : made.object->components()) {
        for (const Field& field : component->fields()) {
            const SceneValue* value = entry.take(field.name);
            // A field that is left out on purpose stays empty and isn't guessed at.
            if (!value && !entry.leavesOut(field.name) && field.isReference()) {
                for (const std::string& name : usualNames(field)) {
                    const auto known = nameCount.find(name);
                    // The first name borne by exactly one named object is taken. With two objects
                    // called `slide`, none is chosen and the next name is tried.
                    if (value || known == nameCount.end() || known->second != 1) continue;
                    value = entry.imply(field.name, name);
                }
            }
            if (value) reader.read(*value, field);
        }
    }
}

// The object stands where it is written, or has its place in a row.
Object* Builder::makeInline(const Made& owner, SceneEntry told, const Row* row, int index) {
    // The owner's name goes in front, so `path` inside `lever` becomes `lever.path`.
    told.name = owner.object->name + '.' + told.name;
    SceneEntry& entry = inlineEntries.emplace_back(std::move(told));
    Object* object = scene->create(entry.name);
    // `owner` often lies in this same deque; adding at its end leaves that reference valid.
    Made& made = all.emplace_back(Made{&entry, object, owner.isPart, {}});
    if (!made.isPart) {
        // The parent comes first, as the row below works on local place and rotation.
        object->setParent(owner.object);
        places.putObject(*object, entry);
        if (row) {
            const Drawn here = row->place(index, {object->localPosition(), object->localRotation()});
            object->setLocalPosition(here.place);
            object->setLocalRotation(here.turn);
        }
        makeUp(made);
        fillFields(made);
        return object;
    }
    if (!entry.has("on")) {  // a thing written inside a part rides on it
        entry.imply("on", owner.object->name);
    }
    places.addPart(*object, entry);
    places.putPart(*object);
    // Made up where the first of the row stands, because the shape is drawn relative to that
    // place. Moving the object earlier would shift the shape against it.
    makeUp(made);
    const Drawn first = places.of(*object);
    const Drawn here = row ? row->place(index, first) : first;
    if (row) places.move(*object, here, entry.scale);
    const SceneValue* end = entry.take("to");
    fillFields(made);
    if (end) {
        // From the first place to the written end, then turned as far as the row has turned this
        // one. With `at` [50, 0] and `to` [60, 0] it is 10 forward; one that the row moves 5 up
        // without turning ends at [60, 5].
        const Vec3 way = values.vector(end, Vec3(0)) - first.place;
        Object* last = scene->create(entry.name + ".end", object);
        places.move(*last, {here.place + here.turn * (glm::inverse(first.turn) * way), here.turn},
                    entry.scale);
    }
    return object;
}

Object* Builder::objectOf(const Made& owner, const SceneValue& value) {
    if (value.node.IsMap()) return makeInline(owner, values.inner(value));
    if (!value.node.IsScalar()) {
        values.complain(value,
                        "wants a name, a path \"from > to\", or what the object is made of: {at: [0, 0]}");
        return nullptr;
    }
    const std::string text = value.node.Scalar();
    // The order decides what a word means: an arrow makes a path, and a point goes before an
    // object of the same name.
    if (text.find(kArrow) != std::string::npos) return places.makePath(*owner.object, value, text);
    if (places.isPoint(*owner.object, text)) return places.makePoint(*owner.object, value, text);
    return values.object(value, text);
}

std::vector<Object*> Builder::objectsOf(const Made& owner, const SceneValue& value) {
    std::vector<Object*> objects;
    if (value.node.IsMap() && value.node["count"]) {
        SceneEntry one = values.inner(value);
        // The row reads its own words from `one` before the copies are made. Each copy then
        // becomes an entry of its own.
        const Row row(one, values);
        for (int i = 0; i < row.count(); ++i)
            objects.push_back(makeInline(owner, one, &row, i));
        return objects;
    }
    if (!value.node.IsSequence()) return {objectOf(owner, value)};
    // Rows and single things may be mixed in a list; they come out as one flat list in the order
    // written. A row of 3 followed by one name gives 4.
    for (const SceneValue& item : value.items()) {
        const std::vector<Object*> more = objectsOf(owner, item);
        objects.insert(objects.end(), more.begin(), more.end());
    }
    return objects;
}

void Builder::checkFields(const Made& made) const {
    for (const auto& component : made.object->components()) {
        const int wanted = component->collidersNeeded;
        // Colliders count from 0, so a class that wants 2 asks for number 1.
        if (wanted > 0 && !made.object->get<Collider>(wanted - 1)) {
            values.complain(*made.entry, "its class wants colliders: " + std::to_string(wanted));
        }
        for (const Field& field : component->fields()) {
            if (!field.required || made.entry->has(field.name)) continue;
            std::string where;
            for (const std::string& name : usualNames(field))
                where += values.whereLeftOut(name);
            // If one of the names it could have been found by was left out in some file, the
            // message also tells where.
            values.complain(*made.entry, std::string("'") + field.name + "' is missing" + where);
        }
    }
}

void Builder::checkWords(const Made& made) const {
    const auto hasOwnWords = [](const Component* component) { return component->hasOwnWords(); };
    // A component with words of its own may know the unused ones, so they aren't mistakes yet;
    // tellWords hands them over.
    if (std::none_of(made.components.begin(), made.components.end(), hasOwnWords))
        values.complainOfUnused(*made.entry);
}

void Builder::tellWords(const Made& made) const {
    for (Component* component : made.components) {
        if (!component->hasOwnWords()) continue;
        // Values taken by the loader or by a field are passed over. A list is told item by item
        // under the same key.
        for (const SceneValue& value : made.entry->values) {
            if (value.isUsed) continue;
            for (const SceneValue& item : value.items())
                component->read(value.key, values.name(item),
                                [&](const std::string& what) { values.complain(item, what); });
        }
    }
}

}  // namespace

std::unique_ptr<Scene> loadScene(const std::filesystem::path& path, Report& report, Pose pose) {
    // The builder only refers to the file, so the file has to live until build returns. A file
    // with mistakes is built all the same, to find more of them.
    SceneFile file = SceneFile::read(path, report);
    return Builder(file, report).build(pose);
}
