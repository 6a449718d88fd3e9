#include "engine/base/report.h"

std::string Report::toText() const {
    std::string text;
    for (const Mistake& mistake : found) {
        text += mistake.file + ':';
        if (mistake.line > 0) text += std::to_string(mistake.line) + ':';
        text += ' ' + mistake.text + '\n';
    }
    return text;
}
