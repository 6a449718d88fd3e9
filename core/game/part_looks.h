// How parts look at each x-ray level, as the scene tells it: a look for all three, or one at which the part
// looks the same at all of them. The last one that holds counts.
//
//   looks:
//     frame, lower: solid clear clear
//     butt:
//       - solid faint clear
//       - faint for "cleaning kit out" or "cleaning kit in" while case not in
//     leg: clear when passed while leg spread
//
// `for` names steps, of which one is the next to be done. `while` tells in which state parts must be, joined
// by `and` and `or`; `not firing` are all games without shots, and `turnedOver` is the weapon itself. What
// hides the part that a tutorial wants next is clear, too. What is seen through `when passed` looks so while
// a finger carries another part past it.
#pragma once

#include <array>
#include <map>

#include "core/game/veils.h"
#include "core/parts/condition.h"
#include "engine/render/material.h"
#include "engine/scene/component.h"

class GameController;
class ModelView;

class PartLooks : public Component {
public:
    bool hasOwnWords() const override { return true; }
    void read(const std::string& parts, const std::string& look, const Complaint& report) override;
    void sceneStart() override;
    void physicsUpdate() override;

private:
    struct Look {
        Object* part;
        std::array<Material*, 3> levels;
        Question when;
        float tint = 0;  // as ModelView has it
    };

    Material* material(const std::string& word, const Complaint& report) const;
    Question oneIsNext(const std::string& steps, const Complaint& report) const;
    Question oneHolds(const std::string& said, const Complaint& report) const;
    Question holds(const std::string& said, const Complaint& report) const;
    Question stands(const std::string& part, const std::string& state, const Complaint& report) const;
    float tintOf(const Object* part) const;
    // The part and what is only there to be seen on it. Parts and ghosts that ride on it have looks of their
    // own, and its springs are seen in its glass.
    void setLook(const Object& part, Material* material, float tint);
    void add(Look look);
    void seeThrough(Look look);

    GameController* game = nullptr;
    std::unique_ptr<Veils> veils;
    std::vector<Look> looks;                                 // what carries others comes before them
    std::map<const Object*, std::vector<ModelView*>> views;  // of each part, until the scene changes
    unsigned changes = 0;
};
