// Finds out what other things hide, so that it need not be drawn: the cartridges in a closed magazine, the
// works inside a receiver. When the lid opens or the walls turn to glass it is seen again.
#pragma once

#include <epoxy/gl.h>

#include <map>
#include <utility>

#include "engine/render/mesh_store.h"
#include "engine/render/renderer.h"
#include "engine/render/shader.h"

class Enclosed {
public:
    Enclosed() = default;
    ~Enclosed();
    Enclosed(const Enclosed&) = delete;

    // Whether the thing was hidden when this was found out last, and is still about there.
    bool hides(const Drawable& thing) const;
    // The same of one that has moved since.
    bool hidesMoved(const Drawable& thing) const;
    // Look for these in the picture, in which all that hides others has been drawn. Where only a part of it
    // was, a thing that isn't seen there may yet be seen beside it. Changes the shader.
    void begin();
    void look(const Drawable& thing, const StoredMesh& mesh, const Mat4& toScreen, bool isAllThere);
    void end(bool wasAllDrawn);
    // Take in what was found. True when something is to be seen that was not drawn: these things.
    bool learn();
    bool hasComeToLight(const Drawable& thing) const;

private:
    using Key = std::pair<const void*, const Mesh*>;
    struct Answer {
        GLuint query = 0;
        bool isAsked = false;
        bool isAllThere = false;
        bool isHidden = false;
        bool hasComeToLight = false;
        Mat4 toWorld{1};  // as it was looked for
        float size = 0;
    };
    std::map<Key, Answer> answers;
    MeshStore meshes;
    Mesh cube;
    std::unique_ptr<Shader> shader;
};
