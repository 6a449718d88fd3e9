/*
 * Turns PNG and JPEG files into RGBA pictures, and pictures into PNG files. The first bytes choose
 * the decoder. Both decoders go from the cheap to the costly: they count suspicious markers in the
 * raw bytes, read the header, compare the size with the limits, and only then make room for the
 * pixels and decode.
 */
#include "engine/base/image.h"

#include <png.h>
#include <turbojpeg.h>

#include <memory>

namespace {

// Small files can take a minute to decode: with hundreds of scans, or of packed texts that nobody reads.
constexpr int kMostScans = 100;
constexpr int kMostTexts = 10;

// Looks at raw bytes without parsing, so a marker that happens to stand inside other data counts
// too.
int count(std::string_view file, std::string_view marker) {
    int found = 0;
    for (size_t at = file.find(marker); at != std::string_view::npos; at = file.find(marker, at + 1))
        ++found;
    return found;
}

std::optional<Image> decodePng(std::string_view file, int maxWidth, int maxHeight) {
    if (count(file, "zTXt") + count(file, "iTXt") > kMostTexts) return std::nullopt;
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) return std::nullopt;
    // Frees what libpng holds on every way out from here, also when the size is refused.
    const std::unique_ptr<png_image, void (*)(png_image*)> freed(&png, png_image_free);
    if (png.width > static_cast<png_uint_32>(maxWidth) || png.height > static_cast<png_uint_32>(maxHeight))
        return std::nullopt;
    png.format = PNG_FORMAT_RGBA;
    Image image(static_cast<int>(png.width), static_cast<int>(png.height));
    // A row stride of 0 means rows without gaps, which is how Image lays them out.
    if (!png_image_finish_read(&png, nullptr, image.pixels.data(), 0, nullptr)) return std::nullopt;
    return image;
}

std::optional<Image> decodeJpeg(std::string_view file, int maxWidth, int maxHeight) {
    if (count(file, "\xff\xda") > kMostScans) return std::nullopt;
    const std::unique_ptr<void, int (*)(void*)> jpeg(tjInitDecompress(), tjDestroy);
    const auto* bytes = reinterpret_cast<const unsigned char*>(file.data());
    int width = 0, height = 0, sampling = 0, colours = 0;
    // The sizes are compared after the header was read well; before that they are still 0.
    if (tjDecompressHeader3(jpeg.get(), bytes, file.size(), &width, &height, &sampling, &colours) != 0 ||
        width > maxWidth || height > maxHeight)
        return std::nullopt;
    Image image(width, height);
    // A file that breaks off also gives a result other than 0, so no half-filled picture gets out.
    if (tjDecompress2(jpeg.get(), bytes, file.size(), image.pixels.data(), width, 0, height, TJPF_RGBA, 0) !=
        0)
        return std::nullopt;
    return image;
}

}  // namespace

bool savePng(const Image& image, const std::string& path) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = static_cast<png_uint_32>(image.width);
    png.height = static_cast<png_uint_32>(image.height);
    png.format = PNG_FORMAT_RGBA;
    return png_image_write_to_file(&png, path.c_str(), 0, image.pixels.data(), 0, nullptr) != 0;
}

// Whatever lacks the PNG signature is tried as JPEG, where reading the header fails for other
// content.
std::optional<Image> decodeImage(std::string_view file, int maxWidth, int maxHeight) {
    return file.starts_with("\x89PNG") ? decodePng(file, maxWidth, maxHeight)
                                       : decodeJpeg(file, maxWidth, maxHeight);
}
