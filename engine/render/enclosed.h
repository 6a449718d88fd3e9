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
    // Look for these in the picture, in which all that hides others has been drawn. Changes the shader.
    void begin();
    void look(const Drawable& thing, const StoredMesh& mesh, const Mat4& toScreen);
    void end();
    // Take in what was found. True when something is to be seen that was not drawn.
    bool learn();

private:
    using Key = std::pair<const void*, const Mesh*>;
    struct Answer {
        GLuint query = 0;
        bool isAsked = false;
        bool isHidden = false;
        Vec3 place{0};  // where it was looked for
        float size = 0;
    };
    std::map<Key, Answer> answers;
    MeshStore meshes;
    Mesh cube;
    std::unique_ptr<Shader> shader;
};
