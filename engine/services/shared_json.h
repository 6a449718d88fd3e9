// Reading JSON that others can write too: no text makes it crash or take long.
#pragma once

#include <nlohmann/json.hpp>
#include <string_view>

// Bytes, of what the program writes. There is no need to read more of a file than one byte over that.
constexpr size_t kLongestSharedJson = 1 << 16;

// `is_discarded` when the text is no JSON, or larger or deeper than any that the program writes.
template <class Json>
Json parseSharedJson(std::string_view text) {
    constexpr int kDeepest = 16;
    bool isAccepted = text.size() <= kLongestSharedJson;
    const auto accept = [&](int depth, auto, const Json&) { return isAccepted &= depth <= kDeepest; };
    Json value = isAccepted ? Json::parse(text, accept, false) : Json();
    return isAccepted ? value : Json(Json::value_t::discarded);
}
