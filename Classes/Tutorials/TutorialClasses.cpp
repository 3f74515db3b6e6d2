/*
 * Keeps a map from ids to creators, which add() fills and create() searches: the exact id first,
 * then the patterns, then plain TutorialBase.
 */
#include "Classes/Tutorials/TutorialClasses.h"

#include "Classes/Tutorials/TutorialBase.h"

namespace {

// A local static exists from its first use, so registrations from other source files work in
// whatever order their statics are initialised.
auto& creators() {
    static std::map<std::string, TutorialClasses::Creator> all;
    return all;
}

} // namespace

void TutorialClasses::add(const std::string& id, Creator creator) { creators()[id] = creator; }

std::unique_ptr<TutorialBase> TutorialClasses::create(const std::string& id) {
    if (creators().contains(id)) return creators()[id]();
    // The text may stand anywhere in the id: "FOYER*" also takes "OLD_FOYER_2". Of several fitting
    // patterns, the first in the map's sorted order wins.
    for (const auto& [pattern, creator] : creators())
        if (pattern.ends_with('*') && id.find(pattern.substr(0, pattern.size() - 1)) != std::string::npos) return creator();
    return std::make_unique<TutorialBase>();
}
