#include "Classes/HiddenObjects/HOSessionLogic.h"
#include "Classes/HiddenObjects/Rooms/Study/MagneticLock.h"
#include "Classes/Sessions/GameSession.h"
#include "tools/walker/Player.h"
#include "tools/walker/Search.h"
#include "tools/walker/Sight.h"

using engine::Node;

namespace walker {

namespace {

const HOSessionLogic& study() { return static_cast<const HOSessionLogic&>(*sight::session()->getSessionLogic()); }

// The first button of a way to the end; 0 where there is none.
int buttonToPress(const MagneticLock& lock, std::set<int>& seen) {
    if (!seen.insert(lock.code()).second) return 0;
    for (int button = 1; button <= MagneticLock::buttonCount; ++button)
        if (lock.isLit(button) && (lock.pressed(button).isSolved() || buttonToPress(lock.pressed(button), seen))) return button;
    return 0;
}

bool workLock(Player& player) {
    std::set<int> seen;
    const int button = buttonToPress(MagneticLock(Saved<int>{"BALL_POSITIONS", MagneticLock::startCode}), seen);
    if (Node* catcher = sight::find("cr_btn_" + std::to_string(button))) player.tapNode(*catcher);
    player.game().pass(0.6);
    return true;
}

// The upright hand is turned down to the other.
bool workClock(Player& player) {
    const Node *hand = sight::find("cr_drag_arrow2"), *other = sight::find("arrow1");
    if (!hand || !other) return false;
    player.slide(std::array{sight::middleOf(*hand), sight::middleOf(*other)}, 0.5);
    player.game().pass(0.5);
    return true;
}

bool workLoupe(Player& player) {
    const Node* lens = sight::find("loupe_eye");
    for (const sGHObjInfo& listed : study().getRecordedHOList()) {
        const Node* onChart = study().getCUNode(listed.info.id);
        if (listed.taken || !onChart || !lens) continue;
        player.slide(std::array{sight::middleOf(*lens), sight::middleOf(*onChart)}, 0.5);
        player.game().pass(0.2);
        return true;
    }
    return false;
}

const Knack lock{"STUDY_HO", "cu_magnetic", workLock}, clock{"STUDY_HO", "cu_clock", workClock}, loupe{"STUDY_HO", "cu_map", workLoupe};

} // namespace

} // namespace walker
