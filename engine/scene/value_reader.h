// Reads the values of a scene file. What is of another kind than wanted is told with its place in the file,
// and something harmless stands for it, so that one run finds all mistakes.
#pragma once

#include <string>

#include "engine/base/maths.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_file.h"

class ValueReader {
public:
    ValueReader(const SceneFile& sceneFile, const Scene& itsScene, Report& mistakes)
        : file(sceneFile), scene(itsScene), report(mistakes) {}

    void complain(const SceneValue& value, const std::string& what) const;
    void complain(const SceneEntry& entry, const std::string& what) const;
    // What nobody has taken out of the entry is a mistake of whoever wrote it.
    void complainOfUnused(const SceneEntry& entry) const;

    // Where a value is given as a pointer it may be missing, and is `otherwise` then.
    float number(const SceneValue* value, float otherwise) const;
    float above0(const SceneValue* value, float otherwise) const;
    int wholeNumber(const SceneValue* value, int otherwise) const;
    bool yesOrNo(const SceneValue* value, bool otherwise) const;
    std::string name(const SceneValue& value) const;
    // Three numbers; the last ones may be missing, and are 0. In the drawing: forward, up, left, in
    // millimetres.
    Vec3 vector(const SceneValue* value, Vec3 otherwise) const;
    // What stands in a value such as {at: [0, 0], zone: 60}.
    SceneEntry inner(const SceneValue& value) const;
    // The object of that name; null when there is none, or more than one.
    Object* object(const SceneValue& value, const std::string& name) const;

    // For a message: where the thing of that name is left out, if that is why it isn't there.
    std::string whereLeftOut(const std::string& name) const;

private:
    const SceneFile& file;
    const Scene& scene;
    Report& report;
};
