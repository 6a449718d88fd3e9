/*
 * Asks the graphics card whether a thing's box would show any sample in front of what is already
 * drawn. Between `begin` and `end`, `look` draws the boxes without touching colour or depth, each
 * inside a query. `learn` reads the results later, before the next picture, and `hides` then tells
 * the renderer what to leave out. Things without an answer count as seen.
 */
#include "engine/render/enclosed.h"

#include <utility>

#include <glm/gtc/matrix_transform.hpp>

namespace {

constexpr GLsizei kWorthwhile = 300;  // corners: less is drawn sooner than looked for
constexpr float kAround = 1.002f;     // the box in which a thing is looked for is in front of its own faces

Mesh makeCube() {
    Mesh cube;
    for (const Vec3 corner : Box{Vec3(-0.5f), Vec3(0.5f)}.corners())
        cube.vertices.push_back({corner, kUp});
    cube.indices = {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4,
                    2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5};
    return cube;
}

}  // namespace

Enclosed::~Enclosed() {
    for (const auto& [thing, answer] : answers)
        glDeleteQueries(1, &answer.query);
}

bool Enclosed::hides(const Drawable& thing) const {
    const auto found = answers.find({thing.owner, thing.mesh});
    if (found == answers.end() || !found->second.isHidden) return false;
    // A bullet may have left its barrel since.
    const Answer& answer = found->second;
    // It may move by less than the diagonal of its unscaled box before the answer stops counting.
    return glm::distance(Vec3(thing.toWorld[3]), Vec3(answer.toWorld[3])) < answer.size;
}

bool Enclosed::hidesMoved(const Drawable& thing) const {
    return hides(thing) && answers.at({thing.owner, thing.mesh}).toWorld != thing.toWorld;
}

void Enclosed::begin() {
    if (!shader) {
        shader = std::make_unique<Shader>("shadow");  // it draws no colour
        cube = makeCube();
    }
    shader->use();
    glDepthMask(GL_FALSE);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    // With the eye inside a box only its back faces are in view, and they have to count too.
    glDisable(GL_CULL_FACE);
}

void Enclosed::look(const Drawable& thing, const StoredMesh& mesh, const Mat4& toScreen, bool isAllThere) {
    if (mesh.count < kWorthwhile) return;
    Answer& answer = answers[{thing.owner, thing.mesh}];
    if (!answer.query) glGenQueries(1, &answer.query);
    // Stretches the unit cube over the mesh's box: a side of 2 becomes 2.004, so it reaches 0.002
    // beyond each face.
    const Mat4 toBox =
        glm::scale(glm::translate(Mat4(1), mesh.bounds.centre()), mesh.bounds.size() * kAround);
    glUniformMatrix4fv(shader->place("toMap"), 1, GL_FALSE, &(toScreen * thing.toWorld * toBox)[0][0]);
    glBeginQuery(GL_ANY_SAMPLES_PASSED, answer.query);
    meshes.get(&cube).draw();
    glEndQuery(GL_ANY_SAMPLES_PASSED);
    answer.isAsked = true;
    answer.isAllThere = isAllThere;
    answer.toWorld = thing.toWorld;
    answer.size = glm::length(mesh.bounds.size());
}

void Enclosed::end(bool wasAllDrawn) {
    std::erase_if(answers, [&](const auto& each) {
        const Answer& answer = each.second;
        // When only a part was drawn, a thing not asked about may merely lie elsewhere, so its
        // answer is kept.
        const bool hasGone = wasAllDrawn && !answer.isAsked;
        if (hasGone) glDeleteQueries(1, &answer.query);
        return hasGone;
    });
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    glEnable(GL_CULL_FACE);
}

bool Enclosed::learn() {
    bool isMissing = false;
    for (auto& [thing, answer] : answers) {
        answer.hasComeToLight = false;
        if (!std::exchange(answer.isAsked, false)) continue;
        GLuint isSeen = GL_TRUE;
        // Waits until the card has the result.
        glGetQueryObjectuiv(answer.query, GL_QUERY_RESULT, &isSeen);
        answer.hasComeToLight = isSeen && answer.isHidden;
        isMissing |= answer.hasComeToLight;
        // Seen anywhere means not hidden. Not seen means hidden only if all of its surroundings
        // were there; otherwise the earlier answer stands.
        if (isSeen || answer.isAllThere) answer.isHidden = !isSeen;
    }
    return isMissing;
}

bool Enclosed::hasComeToLight(const Drawable& thing) const {
    const auto found = answers.find({thing.owner, thing.mesh});
    return found != answers.end() && found->second.hasComeToLight;
}
