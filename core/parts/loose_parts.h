// Where loose parts lie on the table: in reach, beside the weapon, and none on another.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/footprint.h"

class DetailController;
class Object;
class Scene;

// How high its pivot must be carried for the part to pass over the weapon.
float heightOverWeapon(const DetailController& part);
// Whether the part is off the weapon: on the table, in a hand, or on its way between them. What rules mean by
// off(part) is `DetailController::isOff`: so is a lid that never comes off, once it is open.
bool isLoose(const DetailController& part);
// Whether nothing else than the table holds it: it lies about as a body, in a room of its own.
bool liesLoose(const DetailController& part);
// Whether it does so itself or with what carries it, as a trigger with its grip.
bool liesApart(const DetailController& part);
// Whether a loose part has got out of its room, or into the table.
bool isLost(const DetailController& part);
// The way to the nearest place where the part lies beside all others and is plain to see, in the picture.
// There is none when it does so, at least that far from them. Where nothing is free it goes to where it lies
// over them least. Below 0 it has lain down already: it may reach over others a little, and only goes where
// there is room.
Vec2 wayToLie(const DetailController& part, float apart);
// The way on which what is at that place comes down by so much, and is still seen there.
Vec3 wayDownAsSeen(const Scene& scene, Vec3 place, float down);
// Whether the part lies under the weapon, or under something that sits on that.
bool liesUnderWeapon(const DetailController& part);
// Whether hardly half of it is seen, a widget lies over it, or it lies in a ring of the weapon, as a trigger
// guard is one.
bool liesHidden(const DetailController& part);
// The room that it takes on the table; what a hand puts on it is another thing.
Footprint lyingFootprint(const Object& thing);
// Whether there is nothing but the table below it, or over it, so far around it.
bool liesFree(const Object& thing, float apart = 0);
// The same of a part that a hand carries, where that lies if it comes down as it is seen.
bool isSeenFree(const DetailController& part, float apart);
// The same way for a thing that is no part: so far inside the picture, and only one that suits, if something
// is to be said of that.
Vec2 wayToLie(const Object& thing, const Box& room, float apart, float inside,
              const std::function<bool(Vec2)>& suits = {});
// It is over the box of cartridges, which may fill it again.
bool isOverCarton(const DetailController& part);
// A part in the hand is higher than the carton, and seen over it when it is still beside that. Where it is so
// it comes down along the user's look.
void lowerOntoCarton(const DetailController& part);
// Lay loose parts down where they are. What has no room there goes to the nearest place that is free.
void layOnTable(const std::vector<DetailController*>& parts);
