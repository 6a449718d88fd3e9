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
            image.at(x, y)[x < 20 ? 0 : 2] = 255;
            image.at(x, y)[3] = 255;
        }
    }
    return image;
}

std::string asPng(const Image& image) {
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
    tjCompress2(jpeg, image.pixels.data(), image.width, 0, image.height, TJPF_RGBA, &bytes, &size, TJSAMP_444,
                95, 0);
    std::string text(reinterpret_cast<char*>(bytes), size);
    tjFree(bytes);
    tjDestroy(jpeg);
    return text;
}

}  // namespace

TEST(Image, DecodesWholePicturesWithinTheLimits) {
    const Image image = redAndBlue();
    for (const std::string& file : {asPng(image), asJpeg(image)}) {
        const auto back = decodeImage(file, 40, 30);
        ASSERT_TRUE(back);
        EXPECT_EQ(back->width, 40);
        EXPECT_EQ(back->height, 30);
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
