/*
 * Checks decoding against pictures the tests make themselves: a two-coloured one, written as PNG
 * and as JPEG, and tiny ones stuffed with scans or texts. The first test covers content, size
 * limits and broken files, the second the limits on decoding time.
 */
#include "engine/base/image.h"

#include <gtest/gtest.h>
#include <turbojpeg.h>
#include <unistd.h>

#include <filesystem>

#include "engine/base/files.h"

namespace {

Image redAndBlue() {
    Image image(40, 30);
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            // Columns 0 to 19 are red, 20 to 39 blue. Alpha is full because JPEG keeps none and
            // decodes as opaque.
            image.at(x, y)[x < 20 ? 0 : 2] = 255;
            image.at(x, y)[3] = 255;
        }
    }
    return image;
}

std::string asPng(const Image& image) {
    // The process number keeps test runs at the same time from sharing a file.
    const std::string path = testing::TempDir() + "armourer-" + std::to_string(::getpid()) + ".png";
    EXPECT_TRUE(savePng(image, path));
    std::string bytes = readFile(path).value();
    std::filesystem::remove(path);
    return bytes;
}

std::string asJpeg(const Image& image) {
    const tjhandle jpeg = tjInitCompress();
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    // Starting from a null pointer, the library allocates the buffer itself, hence tjFree. Full
    // colour resolution and high quality keep the loss within what the test allows.
    tjCompress2(jpeg, image.pixels.data(), image.width, 0, image.height, TJPF_RGBA, &bytes, &size, TJSAMP_444,
                95, 0);
    std::string text(reinterpret_cast<char*>(bytes), size);
    tjFree(bytes);
    tjDestroy(jpeg);
    return text;
}

// An empty grey picture, 8 pixels wide, with a scan for each bit of each value.
std::string jpegOfScans(int scans) {
    using namespace std::string_literals;
    // The s suffix keeps the zero bytes; a plain literal would end at the first one.
    std::string file = "\xff\xd8\xff\xdb\0\x43\0"s + std::string(64, 1);  // all values count alike
    file += "\xff\xc2\0\x0b\x08\0\x08\0\x08\x01\x01\x11\0"s;              // 8 x 8, one colour, progressive
    for (const char table : {'\x00', '\x10'})                             // one code: nothing follows
        file += "\xff\xc4\0\x14"s + table + '\x01' + std::string(16, '\0');
    file += "\xff\xda\0\x08\x01\x01\0\0\0\0\x7f"s;
    for (int i = 0; i < scans - 1; ++i) {
        // Two scans share each value: i = 0 and 1 give 1, i = 2 and 3 give 2.
        const char value = static_cast<char>(1 + i / 2);
        file += "\xff\xda\0\x08\x01\x01\0"s + value + value + (i % 2 == 0 ? '\x01' : '\x10') + '\x7f';
    }
    return file + "\xff\xd9";
}

// An empty picture with packed texts behind its header.
std::string pngOfTexts(int texts) {
    using namespace std::string_literals;
    std::string file = asPng(Image(8, 8));
    // The signature takes 8 bytes and the header chunk 25, so byte 33 is the first place for
    // another chunk.
    for (int i = 0; i < texts; ++i)
        file.insert(33, "\0\0\0\x0bzTXtk\0\0x\xda\x03\0\0\0\0\x01\x0e\x82;&"s);
    return file;
}

}  // namespace

TEST(Image, DecodesWholePicturesWithinTheLimits) {
    const Image image = redAndBlue();
    for (const std::string& file : {asPng(image), asJpeg(image)}) {
        const auto back = decodeImage(file, 40, 30);
        ASSERT_TRUE(back);
        EXPECT_EQ(back->width, 40);
        EXPECT_EQ(back->height, 30);
        // Both points lie well away from the colour border at x = 20, where JPEG blurs.
        for (const auto& [x, y] : {std::pair(5, 0), std::pair(35, 29)}) {
            for (int channel = 0; channel < 4; ++channel)
                EXPECT_NEAR(back->at(x, y)[channel], image.at(x, y)[channel], 4) << x << " " << channel;
        }

        EXPECT_FALSE(decodeImage(file, 39, 30));
        EXPECT_FALSE(decodeImage(file, 40, 29));
        EXPECT_FALSE(decodeImage(file.substr(0, file.size() / 2), 40, 30));
    }
    EXPECT_FALSE(decodeImage("<html>Not found</html>", 100, 100));
    EXPECT_FALSE(decodeImage("", 100, 100));
}

TEST(Image, RefusesPicturesMadeToTakeLong) {
    for (const auto make : {jpegOfScans, pngOfTexts}) {
        // Ten texts are just what is allowed, and 101 scans are one too many.
        EXPECT_TRUE(decodeImage(make(10), 8, 8));
        EXPECT_FALSE(decodeImage(make(101), 8, 8));
    }
}
