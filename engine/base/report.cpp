/*
 * Lists the mistakes by file and line, whole-file ones first, in a sorted copy.
 */
#include "engine/base/report.h"

#include <algorithm>
#include <tuple>

std::string Report::toText() const {
    std::vector<Mistake> sorted = found;
    // Stable, so mistakes on the same line keep the order in which they were added.
    std::stable_sort(sorted.begin(), sorted.end(), [](const Mistake& a, const Mistake& b) {
        return std::tie(a.file, a.line) < std::tie(b.file, b.line);
    });
    std::string text;
    for (const Mistake& mistake : sorted) {
        text += mistake.file + ':';
        if (mistake.line > 0) text += std::to_string(mistake.line) + ':';
        text += ' ' + mistake.text + '\n';
    }
    return text;
}
