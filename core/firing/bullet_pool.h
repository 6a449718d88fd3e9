// The ring of loose cases a weapon throws out. The oldest is reused; none is made once the scene runs.
#pragma once

#include <optional>

#include "core/firing/bullet_shell.h"

class BulletPool : public Component {
public:
    FIELD(int, bulletCount, 30, Range{1});
    // The port: shells fly along its forward axis, from where it is. The cartridge takes it along.
    FIELD(Object*, EmmitForceDirectionObj);
    PART(Object*, RootObject, "frame");  // the weapon: its axes tell how a shell lies, unless `lying` does
    FIELD(float, flyOutForce, 5, kFrom0);
    FIELD(float, maxRandomForce, 2, kFrom0);
    FIELD(float, maxTorqueY, 50, kFrom0);
    FIELD(BulletShell*, BulletTemplate);

    std::optional<Quat> lying;  // how what comes next has lain in the weapon

    void sceneStart() override;

    // Throw out the next shell: a spent case if the cartridge was fired, else a live one.
    void EmmitNext(bool isFired);
    virtual void EmmitNext(bool isFired, Object* EmmitDirection, float FlyOutForce, float MaxRandomForce,
                           float MaxTorqueY);
    // A new game: the table is swept, and the ring begins anew.
    void HideAll();

protected:
    // One more, out of sight.
    void addShell();

    std::vector<BulletShell*> pool;
    int current_counter = 0;  // the next shell to throw
};
