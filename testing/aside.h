// Trying something without a trace: the scene here stays as it is, and the next attempt begins from the same
// place.
#pragma once

#include <functional>
#include <string>

// Do that in a copy of this process, and tell what it returns; or how it ended, if it didn't come to that. It
// is silent.
std::string tryAside(const std::function<std::string()>& attempt);

// In such a copy, before something that may end it: what it is. It is told only if nothing comes after.
void tellIfCrashed(const std::string& next);
