// A tap that must come at the right moment.

#include "corvel/nodes/BSpineAnimation.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"
#include "tools/walker/Walkthrough.h"

namespace walker {
namespace {

const Verb pounce{"pounce", "CATCHER while SKELETON plays TRACK", [](Player& player, const Verb::Words& words) {
    return player.attempt(words[0], [&] {
        engine::Node* catcher = player.reach(words[0]);
        const auto* skeleton = catcher ? dynamic_cast<const BSpineAnimation*>(sight::find(words[2])) : nullptr;
        if (!skeleton) return false;
        if (skeleton->getCurTrackName() != words[4]) return player.because("it never played " + words[4]);
        return player.tapNode(*catcher);
    });
}};

} // namespace
} // namespace walker
