/*
 * Formats floats into stack buffers with std::to_chars, which ignores the locale and writes no
 * null, so the returned end pointer sets the length.
 */
#include "engine/base/text.h"

#include <charconv>

std::string toText(float number) {
    char text[32];
    const auto end = std::to_chars(text, text + sizeof text, number, std::chars_format::general, 7).ptr;
    return {text, end};
}

std::string toText(float number, int decimals) {
    char text[64];
    const auto end = std::to_chars(text, text + sizeof text, number, std::chars_format::fixed, decimals).ptr;
    return {text, end};
}
