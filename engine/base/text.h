// Numbers as text.
#pragma once

#include <string>

// At most seven digits and no needless zeros, with a point whatever the device's language: "13.346", "1".
std::string toText(float number);
// With so many decimals, whatever they are: "7.850".
std::string toText(float number, int decimals);
