/*
 * Turns a recipe into 16-bit samples. The Studio's constructor does the work: it seeds the random
 * numbers from name and take, adds the layers to one float track, may squeeze it, and adds the
 * room. Strikes and scrapes become forces that ring() feeds to the modes of their bodies. Layers
 * share one row of random numbers, so an extra draw in one changes the random layers after it.
 * Levels are relative until render() has faded and scaled the track.
 */
#include "engine/audio/synth.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <random>

namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;
constexpr float kOffTake = 0.15f;  // how much louder or softer a layer may be in one take than in another

size_t toSamples(float ms) {
    return static_cast<size_t>(ms * kSampleRate / 1000);
}

// What is left of a sample after one step, for something that is gone (-60 dB) after so many ms.
float decayPerSample(float ms) {
    // Anything shorter than one sample counts as one, so 0 ms gives 0.001 and no division by zero.
    // 100 ms, or 4410 samples, give about 0.99843.
    return std::pow(0.001f, 1 / std::max(1.0f, ms * kSampleRate / 1000));
}

float highest(const std::vector<float>& track) {
    float peak = 1e-9f;  // silence can be scaled too
    for (float sample : track)
        peak = std::max(peak, std::abs(sample));
    return peak;
}

class Studio {
public:
    Studio(const std::string& name, const Recipe& recipe, int take) : track(toSamples(recipe.length)) {
        std::string seedText = name;
        if (take > 0) seedText += std::to_string(take);
        std::seed_seq seed(seedText.begin(), seedText.end());
        dice.seed(seed);
        for (const auto& layer : recipe.layers) {
            std::visit(
                [&](auto what) {
                    // `what` is a copy, so the recipe keeps its volume. The factor lies between
                    // 0.85 and 1.15; with a single take nothing is drawn.
                    if (recipe.takes > 1) what.volume *= 1 + kOffTake * random();
                    add(what);
                },
                layer);
        }
        // First: the room answers the shot that there was, and not what the ear makes of it.
        if (recipe.press > 0) squeeze(recipe.press);
        addRoom(recipe.room, recipe.echo);
    }

    std::vector<float> track;

private:
    // From -1 to 1.
    float random() { return static_cast<float>(static_cast<int32_t>(dice())) * 0x1p-31f; }

    // Each touch is a force one sample long. With the default gap and keep, three rebounds come
    // 100, 150 and 175 ms after the first touch, at 0.5, 0.25 and 0.125 of its volume.
    void add(const Strike& strike) {
        float at = strike.at, gap = strike.gap, volume = strike.volume;
        for (int touch = 0; touch <= strike.rebounds; ++touch) {
            for (const Body& body : strike.bodies) {
                std::vector<float> shares;
                for (float hz : body.modes) {
                    // Each touch meets another spot, and so wakes the modes in another mixture.
                    const float sign = random() < 0 ? -1 : 1, share = sign * (0.65f + 0.35f * random());
                    // A contact of 0.1 ms leaves half of the share at 5000 Hz, where softness is
                    // 1, and a fifth at 10000 Hz.
                    const float softness = 2 * hz * strike.pitch * strike.contact / 1000;
                    shares.push_back(share / (1 + softness * softness));
                }
                ring(body, strike.pitch, shares, {volume}, at);
            }
            at += gap;
            gap *= strike.keep;
            volume *= strike.keep;
        }
    }

    void add(const Scrape& scrape) {
        std::vector<float> force(toSamples(scrape.length));
        // At least 1, because it divides below. The default 0.2 ms makes 8 samples, so about one
        // sample in 8 gets a push, strongest midway.
        const size_t grain = std::max<size_t>(1, toSamples(scrape.grain));
        for (size_t i = 0; i < force.size(); ++i) {
            const float speed = std::sin(kTurn / 2 * i / force.size());
            if (dice() % grain == 0) force[i] = scrape.volume * speed * random();
        }
        for (const Body& body : scrape.bodies)
            ring(body, 1, std::vector<float>(body.modes.size(), 1), force, scrape.at);
    }

    // The modes of a body take their shares of a force, and ring on after it.
    void ring(const Body& body, float pitch, const std::vector<float>& shares,
              const std::vector<float>& force, float at) {
        constexpr size_t kAtOnce = 4;  // each step waits for the one before; four modes wait together
        for (size_t first = 0; first < shares.size(); first += kAtOnce) {
            std::array<double, kAtOnce> gain{}, turn{}, back{}, now{}, before{};
            for (size_t m = 0; m < kAtOnce && first + m < shares.size(); ++m) {
                const float hz = body.modes[first + m];
                const float angle = kTurn * hz * pitch / kSampleRate;
                // A skipped mode keeps its zeros and stays silent beside the others of its four.
                if (angle > 0.9f * kTurn / 2) continue;  // no samples could hold it
                const double decay = decayPerSample(ringOf(body, hz));
                // The recurrence below answers a push with a sine divided by sin(angle). This
                // factor cancels that, so loudness follows the share and not the frequency.
                gain[m] = shares[first + m] * body.volume * std::sin(angle);
                turn[m] = 2 * decay * std::cos(angle);
                back[m] = decay * decay;
            }
            const size_t start = toSamples(at);
            // The first of the four has to ring longest, which holds while modes rise and damping
            // is not negative. After 1.3 times its ring it is 78 dB down.
            const size_t lasts = force.size() + toSamples(ringOf(body, body.modes[first]) * 1.3f);
            const size_t end = std::min(track.size(), start + lasts);
            for (size_t i = start; i < end; ++i) {
                const double push = i - start < force.size() ? force[i - start] : 0;
                double sum = 0;
                for (size_t m = 0; m < kAtOnce; ++m) {
                    const double next = gain[m] * push - back[m] * before[m] + turn[m] * now[m];
                    before[m] = now[m];
                    now[m] = next;
                    sum += next;
                }
                track[i] += static_cast<float>(sum);
            }
        }
    }
    static float ringOf(const Body& body, float hz) {
        return body.ring * std::pow(body.modes.front() / hz, body.damping);
    }

    void add(const Noise& noise) {
        const float lowStep = 1 - std::exp(-kTurn * noise.low / kSampleRate);
        const float highStep = 1 - std::exp(-kTurn * noise.high / kSampleRate);
        const float decay = decayPerSample(noise.fall);
        const size_t start = toSamples(noise.at), rise = toSamples(noise.rise);
        const size_t end = std::min(track.size(), start + rise + toSamples(noise.fall * 1.3f));
        std::array<float, 2> below{}, smooth{};
        float volume = noise.volume;
        for (size_t i = start; i < end; ++i) {
            float value = random();
            // Two low-pass filters in a row weaken what is above `high`. The next two each
            // subtract their own running average, which weakens what is below `low`.
            for (float& kept : smooth)
                value = kept += highStep * (value - kept);
            for (float& kept : below)
                value -= kept += lowStep * (value - kept);
            if (i - start < rise) {
                track[i] += value * volume * (i - start) / rise;
            } else {
                track[i] += value * volume;
                volume *= decay;
            }
        }
    }

    void add(const Wobble& spring) {
        float volume = spring.volume;
        for (int pass = 1; pass <= spring.passes; ++pass) {
            const float first = spring.pass * pass * kSampleRate / 1000;  // when the lowest tones are back
            const float decay = decayPerSample(spring.pass * 2.5f * std::sqrt(static_cast<float>(pass)));
            const size_t start = toSamples(spring.at) + static_cast<size_t>(first);
            float phase = 0, left = volume;
            for (size_t i = start; i < track.size() && left > volume * 0.001f; ++i) {
                // Falls from 1 towards 0, so the tone climbs from 0 Hz towards `top`. When `first`
                // samples have gone by it is 0.5, and the tone is at 0.87 of `top`. Later passes
                // climb more slowly.
                const float since = first / (first + (i - start));
                phase += kTurn * spring.top / kSampleRate * std::sqrt(1 - since * since);
                track[i] += left * std::sin(phase);
                left *= decay;
            }
            volume *= spring.keep;
        }
    }

    void add(const Blast& blast) {
        const float length = blast.length * kSampleRate / 1000;
        const size_t start = toSamples(blast.at);
        // The pressure crosses zero after one length and is lowest, about -0.14 of the volume,
        // after two. After ten only -0.0004 is left.
        for (size_t i = start; i < track.size() && i - start < 10 * length; ++i) {
            const float time = (i - start) / length;
            track[i] += blast.volume * (1 - time) * std::exp(-time);
        }
    }

    void squeeze(float press) {
        // With a press of 2 the loudest sample ends at 0.89 and one a tenth as loud at 0.196: 10
        // to 1 becomes about 4.6 to 1.
        const float drive = press / highest(track);
        for (float& sample : track)
            sample *= drive / std::sqrt(1 + drive * drive * sample * sample);
    }

    // The sound runs along eight paths between the walls, and from the end of each into all of them.
    void addRoom(float share, float echo) {
        constexpr std::array<float, 8> kPaths = {251, 337, 431, 547, 641, 769, 881, 1009};  // samples
        constexpr float kWalls = 0.55f;   // what the walls return of the high tones
        constexpr size_t kMemory = 4096;  // samples, more than the longest path of a large room
        const float size = std::sqrt(echo / 150);
        std::array<size_t, 8> paths;
        std::array<float, 8> keep, returned{};
        for (size_t p = 0; p < paths.size(); ++p) {
            // A path longer than the buffer would wrap round and arrive too early, hence the cap.
            paths[p] = std::min(static_cast<size_t>(size * kPaths[p]), kMemory - 1);
            // Longer paths lose more per trip, so that all fade at one rate: with an echo of 150
            // ms, 251 samples keep 0.77 and 1009 keep 0.35.
            keep[p] = std::pow(decayPerSample(echo), static_cast<float>(paths[p]));
        }
        std::vector<std::array<float, 8>> arriving(kMemory);  // at the end of each path, by time
        for (size_t i = 0; i < track.size(); ++i) {
            const std::array<float, 8>& now = arriving[i % kMemory];
            for (size_t p = 0; p < paths.size(); ++p)
                returned[p] += kWalls * (keep[p] * now[p] - returned[p]);
            const float some = (returned[0] + returned[2]) + (returned[4] + returned[6]);
            const float others = (returned[1] + returned[3]) + (returned[5] + returned[7]);
            // Taking a quarter of the sum from each of eight returns mixes them without changing
            // their energy, so only `keep` and the walls make the echo die away. The track must be
            // read before the room is added to it below, or the room would feed on its own output.
            const float sent = track[i] - (some + others) / 4;
            for (size_t p = 0; p < paths.size(); ++p)
                arriving[(i + paths[p]) % kMemory][p] = sent + returned[p];
            track[i] += share * (others - some);
        }
    }

    // The standard fixes the numbers that this generator and std::seed_seq give, but not those of
    // its distributions, so random() scales the raw ones.
    std::mt19937 dice;
};

}  // namespace

std::vector<int16_t> render(const std::string& name, const Recipe& recipe, int take) {
    std::vector<float> track = Studio(name, recipe, take).track;
    // The last fifth fades, so that no clip breaks off.
    const size_t fade = track.size() / 5;
    for (size_t left = 0; left < fade; ++left)
        track[track.size() - 1 - left] *= static_cast<float>(left) / fade;

    // Measured after the fade, so that the result itself reaches the peak: 0.5 gives 16383. A peak
    // above 1 would not fit into int16_t.
    const float scale = recipe.peak * INT16_MAX / highest(track);
    std::vector<int16_t> samples(track.size());
    std::transform(track.begin(), track.end(), samples.begin(),
                   [scale](float sample) { return static_cast<int16_t>(sample * scale); });
    return samples;
}
