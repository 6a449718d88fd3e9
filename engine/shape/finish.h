// Turns a body into a mesh for the eye.
#pragma once

#include "engine/base/mesh.h"
#include "engine/shape/solid.h"

// Every sharp edge is broken by a narrow strip that catches the light, as on real milled or moulded parts;
// `edge` is how far the strip reaches into the faces beside it, where there is room for that.
Mesh finish(const Solid& solid, double edge);
