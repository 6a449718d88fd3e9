/*
 * Splits marked text into plain text and byte ranges in two passes. readTags collects the valid
 * tags and pairs each closing one with the nearest open tag of its name, if there is one.
 * readMarkup then copies everything but the paired tags and notes where each pair begins and ends
 * in the plain text.
 */
#include "engine/ui/markup.h"

#include <charconv>
#include <optional>

#include "engine/ui/style.h"

namespace {

struct Tag {
    size_t begin = 0;  // of "<" in the source
    size_t end = 0;    // behind ">"
    // Name and value are views into the source text, which has to outlive the tag; the marks get
    // copies.
    std::string_view name;
    std::string_view value;
    bool isClosing = false;
    bool isPaired = false;
    // Index of the opening tag, set only in a paired closing one.
    size_t partner = 0;
};

// The whole text has to be a number from 1 to 200: "24px" fails because reading stops before its
// end.
bool isNumber(std::string_view text) {
    float number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() && number >= 1 && number <= 200;
}

std::optional<Tag> readTag(std::string_view text, size_t begin) {
    const size_t end = text.find('>', begin);
    if (end == std::string_view::npos) return std::nullopt;
    Tag tag;
    tag.begin = begin;
    tag.end = end + 1;
    tag.name = text.substr(begin + 1, end - begin - 1);
    // A closing tag is not split at "=", so "</color=red>" has the name "color=red" and is refused
    // below.
    if (tag.name.starts_with('/')) {
        tag.isClosing = true;
        tag.name.remove_prefix(1);
    } else if (const size_t equals = tag.name.find('='); equals != std::string_view::npos) {
        tag.value = tag.name.substr(equals + 1);
        tag.name = tag.name.substr(0, equals);
    }
    const bool isPlain = tag.name == "b" || tag.name == "i";
    const bool isColour = tag.name == "color" && (tag.isClosing || findColour(tag.value));
    const bool isSize = tag.name == "size" && (tag.isClosing || isNumber(tag.value));
    if (!(isPlain && tag.value.empty()) && !isColour && !isSize) return std::nullopt;
    return tag;
}

std::vector<Tag> readTags(std::string_view text) {
    std::vector<Tag> tags;
    std::vector<size_t> open;
    // The search goes on right behind the "<", not behind the ">", so in "a < b <i>" the second
    // "<" is still found.
    for (size_t at = text.find('<'); at != std::string_view::npos; at = text.find('<', at + 1)) {
        const auto tag = readTag(text, at);
        if (!tag) continue;
        tags.push_back(*tag);
        if (!tag->isClosing) {
            open.push_back(tags.size() - 1);
            continue;
        }
        // Tags left open inside the pair stay without a partner.
        for (size_t i = open.size(); i-- > 0;) {
            if (tags[open[i]].name != tag->name) continue;
            tags[open[i]].isPaired = tags.back().isPaired = true;
            tags.back().partner = open[i];
            // This drops the partner and all opened after it: in "<b><i></b></i>" the closing i
            // finds nothing, and both i tags stay in the text.
            open.resize(i);
            break;
        }
    }
    return tags;
}

}  // namespace

MarkedText readMarkup(std::string_view text) {
    MarkedText result;
    std::vector<size_t> markOf;  // by tag
    size_t copied = 0;
    for (const Tag& tag : readTags(text)) {
        // Unpaired tags get an entry as well, so that `partner` can index this list. For an
        // opening tag the entry is the index its mark is about to take.
        markOf.push_back(result.marks.size());
        if (!tag.isPaired) continue;
        // In "a<b>c</b>" the first tag copies "a" and begins a mark at 1; the second copies "c"
        // and ends it at 2.
        result.plain += text.substr(copied, tag.begin - copied);
        copied = tag.end;
        if (tag.isClosing) {
            result.marks[markOf[tag.partner]].end = result.plain.size();
        } else {
            result.marks.push_back(
                {std::string(tag.name), std::string(tag.value), result.plain.size(), result.plain.size()});
        }
    }
    result.plain += text.substr(copied);
    return result;
}
