/*
 * Turns YAML text into recipes and reports mistakes with their lines. Bodies are read before
 * sounds, because layers name them. An Entries stands for one map in the text: readers ask it for
 * the names they know, and names nobody asked for are reported when it is destroyed. A sound is
 * kept only if the report did not grow while it was read, so a mistake there costs that sound
 * alone, while a syntax error costs them all.
 */
#include "engine/audio/recipes.h"

#include <yaml-cpp/yaml.h>

#include <algorithm>

namespace {

// The named values of one place in the file. What nobody has taken in the end is a mistake.
class Entries {
public:
    Entries(const YAML::Node& from, Report& to) : node(from), report(to) {
        if (!node.IsMap()) complain(node, "expected names and values");
    }
    // The Entries of a recipe is gone before `read` compares the number of mistakes, so a misspelt
    // name rejects the sound as well.
    ~Entries() {
        if (!node.IsMap()) return;
        for (const auto& entry : node) {
            if (std::find(taken.begin(), taken.end(), entry.first.Scalar()) == taken.end())
                complain(entry.first, "'" + entry.first.Scalar() + "' means nothing here");
        }
    }

    // The name is noted even if it is absent, so optional entries need no extra care. Where the
    // node is no map, the constructor has complained already and everything counts as not given.
    YAML::Node take(const std::string& name) {
        taken.push_back(name);
        return node.IsMap() ? node[name] : YAML::Node(YAML::NodeType::Undefined);
    }
    template <class Number>
    void take(const std::string& name, Number& value) {
        const YAML::Node given = take(name);
        // An absent value keeps its default. `!(value >= 0)` also refuses NaN, which `value < 0`
        // would let through.
        if (given && (!YAML::convert<Number>::decode(given, value) || !(value >= 0)))
            complain(given, "'" + name + "' must be a number, 0 or more");
    }
    void complain(const YAML::Node& where, const std::string& text) const {
        // yaml-cpp counts lines from 0.
        report.add(where.Mark().line + 1, text);
    }

    // Being const, it is searched with the lookup of yaml-cpp that adds nothing for a missing
    // name.
    const YAML::Node node;

private:
    Report& report;
    std::vector<std::string> taken;
};

class Reader {
public:
    explicit Reader(Report& to) : report(to) {}

    std::map<std::string, Recipe, std::less<>> read(const YAML::Node& file) {
        Entries in(file, report);
        // A body is entered under its name even if it has mistakes, so that the sounds which use
        // it do not complain about an unknown body too.
        for (const auto& entry : in.take("bodies"))
            readBody(entry.second, bodies[entry.first.Scalar()]);
        std::map<std::string, Recipe, std::less<>> recipes;
        for (const auto& entry : in.take("sounds")) {
            // Comparing the counts catches mistakes at any depth, in layers too, without handing
            // results back through the readers.
            const size_t before = report.mistakes().size();
            Recipe recipe = readRecipe(entry.second);
            if (report.mistakes().size() == before) recipes[entry.first.Scalar()] = std::move(recipe);
        }
        return recipes;
    }

private:
    void readBody(const YAML::Node& node, Body& body) {
        Entries in(node, report);
        const YAML::Node modes = in.take("modes");
        // Unlike the numbers below, which have defaults, the modes are required and may not be
        // empty.
        if (!modes || !YAML::convert<std::vector<float>>::decode(modes, body.modes) || body.modes.empty())
            in.complain(node, "'modes' must list frequencies");
        in.take("ring", body.ring);
        in.take("damping", body.damping);
        in.take("volume", body.volume);
    }

    Recipe readRecipe(const YAML::Node& node) {
        Recipe recipe;
        Entries in(node, report);
        in.take("length", recipe.length);
        in.take("peak", recipe.peak);
        in.take("press", recipe.press);
        in.take("room", recipe.room);
        in.take("echo", recipe.echo);
        in.take("takes", recipe.takes);
        const YAML::Node layers = in.take("layers");
        // Whether it is defined has to be asked first: yaml-cpp throws when asked for the type of
        // a missing node.
        if (!layers.IsDefined() || !layers.IsSequence()) in.complain(node, "'layers' must be a list");
        for (const YAML::Node& layer : layers) {
            // An item maps a kind to its values. If it names several kinds, each becomes a layer
            // of its own.
            for (const auto& entry : layer) {
                const std::string& kind = entry.first.Scalar();
                if (kind == "strike")
                    recipe.layers.push_back(readLayer<Strike>(entry.second));
                else if (kind == "scrape")
                    recipe.layers.push_back(readLayer<Scrape>(entry.second));
                else if (kind == "noise")
                    recipe.layers.push_back(readLayer<Noise>(entry.second));
                else if (kind == "spring")
                    recipe.layers.push_back(readLayer<Wobble>(entry.second));
                else if (kind == "blast")
                    recipe.layers.push_back(readLayer<Blast>(entry.second));
                else
                    in.complain(entry.first, "no layer is called '" + kind + "'");
            }
        }
        return recipe;
    }

    // Reads what all layers share and leaves the rest to the overload of `readRest` for the type.
    // Both have to use this one Entries, or each would report the other's names as unknown.
    template <class Layer>
    Layer readLayer(const YAML::Node& node) {
        Layer layer;
        Entries in(node, report);
        in.take("at", layer.at);
        in.take("volume", layer.volume);
        readRest(in, layer);
        return layer;
    }
    void readRest(Entries& in, Strike& strike) {
        readBodies(in, strike.bodies);
        in.take("contact", strike.contact);
        in.take("pitch", strike.pitch);
        in.take("rebounds", strike.rebounds);
        in.take("gap", strike.gap);
        in.take("keep", strike.keep);
    }
    void readRest(Entries& in, Scrape& scrape) {
        readBodies(in, scrape.bodies);
        in.take("length", scrape.length);
        in.take("grain", scrape.grain);
    }
    void readRest(Entries& in, Noise& noise) {
        in.take("low", noise.low);
        in.take("high", noise.high);
        in.take("rise", noise.rise);
        in.take("fall", noise.fall);
    }
    void readRest(Entries& in, Wobble& spring) {
        in.take("pass", spring.pass);
        in.take("top", spring.top);
        in.take("passes", spring.passes);
        in.take("keep", spring.keep);
    }
    void readRest(Entries& in, Blast& blast) { in.take("length", blast.length); }

    // Copies the named bodies into the layer, so a finished recipe does not depend on the Reader,
    // which is gone when readRecipes returns.
    void readBodies(Entries& in, std::vector<Body>& found) {
        const YAML::Node names = in.take("bodies");
        if (!names.IsDefined() || names.size() == 0) in.complain(in.node, "'bodies' must list what touches");
        for (const YAML::Node& name : names) {
            const auto body = bodies.find(name.Scalar());
            if (body == bodies.end())
                in.complain(name, "no body is called '" + name.Scalar() + "'");
            else
                found.push_back(body->second);
        }
    }

    Report& report;
    std::map<std::string, Body, std::less<>> bodies;
};

}  // namespace

std::map<std::string, Recipe, std::less<>> readRecipes(const std::string& text, Report& report) {
    try {
        // The whole text is parsed before the Reader sees it, so a syntax error leaves no recipes
        // at all, not even those above it.
        return Reader(report).read(YAML::Load(text));
    } catch (const YAML::Exception& mistake) {
        report.add(mistake.mark.line + 1, mistake.msg);
        return {};
    }
}
