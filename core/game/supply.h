// Where a weapon that is to fire has its cartridges, and how it gets more.
#pragma once

#include <optional>
#include <vector>

#include "core/game/clip.h"

class CartridgeSource;
class GameController;
class HandFilled;
class RefillSign;

class Supply {
public:
    explicit Supply(const GameController& itsGame);
    // To be called in every frame: of several magazines the one that was in last goes in again.
    void watch();

    // Of all cartridges that feed it, as far as they are counted: more of them, and it has been filled.
    int count() const;
    // No cartridge is left in the weapon, nor in what feeds it.
    bool isSpent() const;
    // A live one is in the chamber, or on its way there.
    bool hasRound() const;
    bool isChambered() const;
    // One is in the chamber, or the bolt waits open for the trigger.
    bool isReady() const;

    // What a hand puts into the weapon, or takes out of it, for a loaded magazine to be in. Nothing when one
    // is, or there is none.
    std::optional<ClipMove> nextToFeed() const;
    // The loaded one that hangs half out of the weapon goes home; or out, where it can't.
    std::optional<ClipMove> halfOut() const;
    // The next thing that fills it; nothing when enough is in.
    std::optional<ClipMove> nextToFill() const;
    // What the carton fills is laid on that: of several what has room.
    std::optional<ClipMove> toCarton() const;
    // It is a magazine or a belt: that comes off to be filled.
    static bool isFood(const DetailController& part);
    // More cartridges go into that magazine.
    static bool hasRoom(const DetailController& part);

private:
    const GameController& game;
    const RefillSign* sign = nullptr;  // where there is a carton
    std::vector<const CartridgeSource*> sources;
    std::vector<const HandFilled*> filledByHand;
    const CartridgeSource* lastIn = nullptr;
};
