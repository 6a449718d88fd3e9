// What a hand has to press, and to keep so, while another one moves something: a catch, a trigger, a bolt
// stop. The weapon's rules tell that.
#pragma once

class DetailController;
class GameController;

// Kept pressed it lets the other part go on from where that is, which it doesn't when it has been let go.
bool isHeldFor(const GameController& game, DetailController& pressed, DetailController& other);
// ... any part that a hand can take, and that has come up to where it is needed.
bool isHeldForAnother(const GameController& game, DetailController& pressed);
