// Mistakes found in data files. One run finds them all, and tells each with its file and line.
#pragma once

#include <string>
#include <vector>

struct Mistake {
    std::string file;
    int line = 0;  // counted from 1; 0 when it is about the whole file
    std::string text;
};

class Report {
public:
    // The file being read: what is added next is about it.
    std::string file;

    void add(int line, std::string text) { found.push_back({file, line, std::move(text)}); }

    bool isClean() const { return found.empty(); }
    const std::vector<Mistake>& mistakes() const { return found; }
    // One mistake on each line: "file:line: text".
    std::string toText() const;

private:
    std::vector<Mistake> found;
};
