/*
 * Reads SVG pictures at the first request for their name and draws them in the colours and size
 * asked for. findPicture keeps each outcome in one map, and Picture::draw looks its drawing up
 * there again by name. One mutex guards the map and the drawings, because a drawing's stylesheet
 * is changed before it is rendered.
 */
#include "engine/ui/picture.h"

#include <librsvg/rsvg.h>

#include <array>
#include <cstdio>
#include <map>
#include <memory>
#include <mutex>

#include "engine/base/files.h"
#include "engine/scene/loader.h"
#include "engine/ui/style.h"

namespace {

struct Release {
    void operator()(RsvgHandle* drawing) const { g_object_unref(drawing); }
};

struct Kept {
    Picture picture;
    std::unique_ptr<RsvgHandle, Release> drawing;
};

// Scenes name pictures while they are loaded, which may be in the background.
std::mutex reading;

// Kept for the process. What could not be read is kept as well, without a drawing.
std::map<std::string, Kept, std::less<>>& pictures() {
    // Made at first use, so it is ready even for calls during static initialisation. A map's
    // entries don't move, so pointers given out by findPicture stay valid while others are added.
    static std::map<std::string, Kept, std::less<>> all;
    return all;
}

// Channels are rounded to 0 to 255, so 0.5 becomes 128; alpha stays a share from 0 to 1, as CSS
// has it.
std::string webColour(Vec4 colour) {
    std::array<char, 48> text;
    std::snprintf(text.data(), text.size(), "rgba(%d,%d,%d,%.3f)", static_cast<int>(colour.r * 255 + 0.5f),
                  static_cast<int>(colour.g * 255 + 0.5f), static_cast<int>(colour.b * 255 + 0.5f),
                  static_cast<double>(colour.a));
    return text.data();
}

// Initialising this constant makes the call before main; the comma only supplies a value for it.
const bool isAnnounced = (findPicturesWith(findPicture), true);

}  // namespace

const Picture* findPicture(std::string_view name) {
    // Held while the file is read too, so two threads asking for the same new name read it once.
    const std::lock_guard lock(reading);
    auto found = pictures().find(name);
    if (found == pictures().end()) {
        found = pictures().emplace(name, Kept()).first;
        Kept& kept = found->second;
        const std::string file = programFile("data/ui/pictures/" + found->first + ".svg");
        kept.drawing.reset(rsvg_handle_new_from_file(file.c_str(), nullptr));
        double width = 0;
        double height = 0;
        if (kept.drawing) rsvg_handle_get_intrinsic_size_in_pixels(kept.drawing.get(), &width, &height);
        kept.picture = {found->first, Vec2(width, height)};
    }
    // A failed name gives null again at later calls, without another try at the file.
    return found->second.drawing ? &found->second.picture : nullptr;
}

SharedImage Picture::draw(int width, int height, Vec4 ink, float shadow) const {
    const DrawingKey key{
        "picture " + name,
        {static_cast<float>(width), static_cast<float>(height), ink.r, ink.g, ink.b, ink.a, shadow}};
    // Runs only when nobody holds this image, so the lock is taken in here and not for a mere
    // lookup.
    return drawShared(key, width, height, [&](cairo_t* pen) {
        const std::lock_guard lock(reading);
        // at() throws for a name that was never entered, so the Picture has to come from
        // findPicture.
        RsvgHandle* drawing = pictures().at(name).drawing.get();
        const std::string colours = "svg { color: " + webColour(ink) +
                                    " } .accent { color: " + webColour(findColour("accent").value_or(ink)) +
                                    " }";
        // The drawing keeps its stylesheet between calls. Setting it and rendering have to stay
        // under one lock, or another thread's colours could come between.
        rsvg_handle_set_stylesheet(drawing, reinterpret_cast<const guint8*>(colours.data()), colours.size(),
                                   nullptr);
        const RsvgRectangle whole{0, 0, static_cast<double>(width), static_cast<double>(height)};
        drawWithShadow(pen, shadow, [&] { rsvg_handle_render_document(drawing, pen, &whole, nullptr); });
    });
}
