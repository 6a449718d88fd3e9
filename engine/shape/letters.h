// The letters that are stamped into parts or painted on them.
#pragma once

#include <string>

#include "engine/shape/outline.h"

// A line of text in the program's own font, its middle at 0. `size` is the height of a capital letter.
Area letters(const std::string& line, double size);
