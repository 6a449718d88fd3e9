// Prints the steps of a weapon's tutorials that don't go at the first try. tools/hurried tells how to call
// it.
#include <cstdio>

#include "testing/hurried_hand.h"

int main(int, char** arguments) {
    const std::string weapon = arguments[1];
    const bool isTold = arguments[2];
    std::string lines;
    for (const Slip& slip : playHurriedly(weapon)) {
        lines += weapon + "\t" + slip.clip + "\t" + slip.how + "\t" + slip.why + "\n";
        if (isTold) lines += slip.story;
    }
    std::fputs(lines.c_str(), stdout);  // at once: several run side by side
}
