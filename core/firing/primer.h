// What a hammer or a striker hits: a cartridge in its chamber, a cylinder with its rounds, a grenade.
#pragma once

class Primer {
public:
    virtual ~Primer() = default;
    // A blow fires what is live there.
    virtual void takeBlow() = 0;
};
