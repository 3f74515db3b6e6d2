#include "tools/walker/Walkthrough.h"

#include "Classes/Story/StoryLine.h"
#include "tools/walker/Player.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <iterator>
#include <map>
#include <span>
#include <sstream>

namespace walker {

namespace {

auto& verbs() {
    static std::map<std::string, const Verb*> all;
    return all;
}

Verb::Words wordsOf(const std::string& text) {
    std::istringstream stream(text);
    return {std::istream_iterator<std::string>(stream), {}};
}

struct Indented {
    Walkthrough::Line line;
    size_t indent;
};

bool fits(const Verb& verb, const Verb::Words& words) {
    const Verb::Words form = wordsOf(verb.form);
    const auto needed = std::ranges::count_if(form, [](const std::string& word) { return !word.starts_with('['); });
    return std::ssize(words) >= needed && (words.size() <= form.size() || std::string_view(verb.form).find("...") != std::string_view::npos);
}

bool gather(std::span<const Indented> lines, int branch, const std::vector<std::string>& onlyAfter, Walkthrough& walk) {
    int way = 0, ways = 1;
    for (auto at = lines.begin(); at != lines.end();) {
        const auto& [line, indent] = *at;
        const auto end = std::find_if(at + 1, lines.end(), [&](const Indented& other) { return other.indent <= indent; });
        const std::span<const Indented> below(at + 1, end);
        at = end;
        if (line.verb == "either" || line.verb == "or") {
            if (line.verb == "either") {
                way = 0, ways = 1;
                for (auto next = end; next != lines.end() && (next->indent > indent || next->line.verb == "or"); ++next) ways += next->indent == indent;
            }
            if (way++ == branch % ways && !gather(below, branch, onlyAfter, walk)) return false;
        } else if (line.verb == "if") {
            std::vector<std::string> all = onlyAfter;
            all.insert(all.end(), line.words.begin(), line.words.end());
            if (!gather(below, branch, all, walk)) return false;
        } else if (line.verb == "chapter" && !line.words.empty()) {
            walk.start = line.words[0];
            for (const std::string& answer : std::span(line.words).subspan(1)) walk.start += ' ' + answer;
        } else if (const Verb* verb = Verb::named(line.verb); verb && fits(*verb, line.words) && below.empty()) {
            walk.lines.push_back(line);
            walk.lines.back().onlyAfter = onlyAfter;
            // Each tap is a line of its own, so that a restless player goes on from the one that was next.
            for (size_t i = 1; line.verb == "tap" && i < line.words.size(); ++i) {
                walk.lines.back().words.resize(1);
                walk.lines.push_back(walk.lines.back());
                walk.lines.back().words = {line.words[i]};
            }
        } else {
            std::fprintf(stderr, "%s: \"%s\" is none of these:\n", line.place.c_str(), line.text.c_str());
            for (const auto& [name, known] : verbs()) std::fprintf(stderr, "  %s %s\n", name.c_str(), known->form);
            return false;
        }
    }
    return true;
}

} // namespace

Verb::Verb(const char* name, const char* itsForm, Perform itsPerform) : form(itsForm), perform(itsPerform) { verbs()[name] = this; }

const Verb* Verb::named(const std::string& name) { return verbs().contains(name) ? verbs()[name] : nullptr; }

bool Walkthrough::Line::applies() const {
    for (const std::string& point : onlyAfter)
        if (StoryLine::getInstance().isPointReached(point.substr(point.starts_with('!'))) == point.starts_with('!')) return false;
    return true;
}

bool Walkthrough::Line::perform(Player& player) const {
    if (!onlyAfter.empty() && !player.settle()) return false;
    return !applies() || Verb::named(verb)->perform(player, words);
}

std::set<std::string> Walkthrough::answers() const {
    std::set<std::string> answers;
    for (const Line& line : lines)
        if (line.verb == "choose" || line.verb == "reply") answers.insert(line.words[0]);
    return answers;
}

std::optional<Walkthrough> Walkthrough::read(const std::filesystem::path& file, int branch) {
    std::ifstream stream(file);
    return read(stream, file.parent_path().filename() / file.filename(), branch);
}

std::optional<Walkthrough> Walkthrough::read(std::istream& stream, const std::string& name, int branch) {
    std::vector<Indented> lines;
    int number = 0;
    for (std::string text; std::getline(stream, text);) {
        ++number;
        text.resize(std::min(text.size(), text.find('#')));
        const Verb::Words words = wordsOf(text);
        if (words.empty()) continue;
        const size_t indent = text.find_first_not_of(' ');
        const std::string place = name + ":" + std::to_string(number);
        lines.push_back({{place, text.substr(indent), words[0], {words.begin() + 1, words.end()}}, indent});
    }
    Walkthrough walk;
    if (lines.empty()) std::fprintf(stderr, "%s holds no walkthrough\n", name.c_str());
    if (lines.empty() || !gather(lines, branch, {}, walk)) return {};
    return walk;
}

} // namespace walker
