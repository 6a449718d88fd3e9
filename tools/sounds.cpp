// Writes all sounds as files, and measures them, for whoever changes a recipe. tools/sounds tells how to call
// it.
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>

#include "engine/audio/measure.h"
#include "engine/audio/recipes.h"
#include "engine/base/files.h"

namespace fs = std::filesystem;

namespace {

// One channel of 16 bits.
void writeWav(const fs::path& file, const std::vector<int16_t>& samples) {
    std::ofstream out(file, std::ios::binary);
    // Writes the lowest bytes first, whatever the machine's own order: 16 in four bytes is 10 00
    // 00 00 in hexadecimal.
    const auto number = [&](uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i)
            out.put(static_cast<char>(value >> 8 * i));
    };
    const auto size = static_cast<uint32_t>(samples.size() * 2);
    out << "RIFF";
    // The bytes that follow this number: 36 of header, then the samples. 1000 samples make a size
    // of 2000 and 2036 here.
    number(size + 36, 4);
    out << "WAVEfmt ";
    number(16, 4);
    number(1, 2);  // plain samples
    number(1, 2);
    number(kSampleRate, 4);
    // Bytes per second, at two bytes a sample.
    number(kSampleRate * 2, 4);
    number(2, 2);
    number(16, 2);
    out << "data";
    number(size, 4);
    for (const int16_t sample : samples)
        number(static_cast<uint16_t>(sample), 2);
    // One check at the end is enough, since a stream that has failed stays failed.
    if (!out) throw fs::filesystem_error("can't write", file, std::make_error_code(std::errc::io_error));
}

}  // namespace

int main(int, char** arguments) try {
    const fs::path folder = arguments[1];
    fs::create_directories(folder);
    Report report;
    report.file = programFile("data/sounds.yaml");
    const auto recipes = readRecipes(readFile(report.file).value(), report);
    // Mistakes in the recipes don't stop the run: what could be read is still written and
    // measured, and only the exit code tells of them.
    std::cerr << report.toText();
    std::puts("                    peak  loudness  attack  decay   tone");
    std::puts("                      dB        dB      ms     dB     Hz");
    for (const auto& [name, recipe] : recipes) {
        for (int take = 0; take < recipe.takes; ++take) {
            const std::vector<int16_t> samples = render(name, recipe, take);
            // Takes count from 0 but files from 1: take 0 is name.wav, take 1 is name-2.wav.
            writeWav(folder / (name + (take ? "-" + std::to_string(take + 1) : "") + ".wav"), samples);
            // Only the first take of a sound gets a row in the table.
            if (take) continue;
            const Measures is = measure(samples);
            std::printf("%-17s %6.1f    %6.1f  %6.1f  %5.1f  %5.0f\n", name.c_str(), is.peak, is.loudness,
                        is.attack, is.decay, is.tone);
        }
    }
    return report.isClean() ? 0 : 1;
} catch (const std::exception& mistake) {
    std::cerr << mistake.what() << '\n';
    return 1;
}
