// The shadows the sun throws: a sharp map for the things themselves, and from it a softened one for the table
// they lie on.
#pragma once

#include <epoxy/gl.h>

#include <vector>

#include "engine/render/mesh_store.h"
#include "engine/render/shader.h"

class ShadowPainter {
public:
    // One thing that stands in the light.
    struct Caster {
        const StoredMesh* mesh;
        Mat4 toWorld;
        bool operator==(const Caster&) const = default;
    };

    // With detail 1 the maps suffice for the screen, with 2 they have twice as many points each way.
    explicit ShadowPainter(int detail = 1);
    ~ShadowPainter();
    ShadowPainter(const ShadowPainter&) = delete;

    // Paint both maps, unless nothing moved since the last time. Changes the shader, the viewport and the
    // frame drawn to.
    void update(std::vector<Caster> things, Vec3 lightDirection, float tableHeight);
    // Put both maps on their texture units.
    void bind() const;

    // From the world into the maps, each way 0 to 1.
    const Mat4& toMap() const { return worldToMap; }
    // Points of the softened map to one unit of the world.
    float shadeSteps() const { return steps; }
    // The level of the softened map that tells of the surroundings of a place.
    float surroundings() const { return static_cast<float>(shadeLevels - kLevelsBeyond); }
    // The level that tells of what lies close to a place.
    float closeBy() const;
    float tableHeight() const { return table; }

private:
    static constexpr int kLevelsBeyond = 3;

    void fit();
    void drawCasters(const std::vector<Caster>& some) const;
    void soften();

    int mapSize;
    int shadeSize;
    int shadeLevels;
    Shader mapShader{"shadow"};
    Shader shadeShader{"shade"};
    GLuint map = 0;
    GLuint stillMap = 0;  // only what did not move lately: most of the things, most of the time
    GLuint shade = 0;
    GLuint plainReader = 0;
    GLuint canvas = 0;
    GLuint stillCanvas = 0;
    std::vector<Caster> casters;
    std::vector<Caster> inStillMap;
    Vec3 light{0};
    float table = 0;
    Mat4 worldToMap{1};
    float steps = 1;
};
