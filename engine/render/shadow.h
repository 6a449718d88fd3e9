// The shadows the sun throws: a sharp map for the things themselves, and from it a softened one for the table
// they lie on.
#pragma once

#include <epoxy/gl.h>

#include <vector>

#include "engine/render/area.h"
#include "engine/render/enclosed.h"
#include "engine/render/mesh_store.h"
#include "engine/render/shader.h"

class ShadowPainter {
public:
    // One thing that stands in the light.
    struct Caster {
        Drawable drawable;  // without its material, which throws no other shadow
        const StoredMesh* mesh;
        bool operator==(const Caster&) const = default;
    };

    // With detail 1 the maps suffice for the screen, with 2 they have twice as many points each way.
    explicit ShadowPainter(int detail = 1);
    ~ShadowPainter();
    ShadowPainter(const ShadowPainter&) = delete;

    // Where the light is another one now: in the way of these boxes, or everywhere.
    struct Change {
        bool isEverywhere = false;
        std::vector<Box> things = {};  // in the world: where they were, and where they are
    };
    // Take in which things others keep from the sun. True when one of them has come out, so that there is
    // something to update.
    bool learn() { return enclosed.learn(); }
    // Paint in both maps what has changed since the last time. Changes the shader, the viewport and the frame
    // drawn to.
    Change update(std::vector<Caster> things, Vec3 lightDirection, float tableHeight);
    // Put both maps on their texture units.
    void bind() const;

    // From the world into the maps, each way 0 to 1.
    const Mat4& toMap() const { return worldToMap; }
    // For a thing one unit over the table, how many points of the softened map its shadow's edge is wide.
    float edgeWidth() const;
    // How far beside a thing so high over the table its shadow is seen, and how far it dims the light at all.
    float seenBeside(float height) const;
    float dimsBeside() const;
    // The level of the softened map that tells of the surroundings of a place: the last one.
    float surroundings() const { return static_cast<float>(shadeLevels - 1); }
    // The level that tells of what lies close to a place.
    float closeBy() const;
    float tableHeight() const { return table; }

private:
    void fit(const std::vector<Caster>& things);
    Area areaOf(const Caster& caster) const;
    void drawCasters(const std::vector<Caster>& some, const Area& area, bool isFirst) const;
    void lookForHidden(std::vector<Caster> some, const Area& area);
    Mat4 toClip() const;
    void soften(Area area);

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
    Enclosed enclosed;  // as seen from the sun
    std::vector<Caster> casters;
    std::vector<Caster> inStillMap;
    Vec3 light{0};
    float table = 0;
    Mat4 worldToMap{1};
    float steps = 1;
};
