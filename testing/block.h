// A small scene for the test of a mechanism: a block on the table, and on it the parts that the test writes
// down.
#pragma once

#include "catalogue/user_fixture.h"
#include "core/parts/legs.h"
#include "testing/finger.h"
#include "testing/scene_text.h"

class BlockTest : public UserTest {
protected:
    // The parts as in a weapon's scene, in millimetres, with x to the rear; `frame` is the block.
    void start(const std::string& parts);
    template <class T>
    T& part(const std::string& name) {
        return *text->scene->find(name)->get<T>();
    }
    // On which leg of its table it is.
    std::string place(const std::string& name) { return part<DetailController>(name).way().current().name; }
    // The finger's moves go well, and all is let go.
    void play(const std::string& moves);

    std::unique_ptr<SceneText> text;
    GameController* game = nullptr;
    std::unique_ptr<Finger> finger;
};
