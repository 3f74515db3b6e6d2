/*
 * Connects the lock's rules to its animations, lamps and sounds. A press turns the saved code into
 * the next one, stores it at once and then animates the balls that changed; when the last has
 * stopped, the close-up is redrawn from the code. A solving press also marks the stash as saved
 * and locks touches until the remark has ended, which then closes the close-up.
 */
#include "Classes/HiddenObjects/Rooms/Study/HOStudy.h"

#include "engine/core/Random.h"

using std::to_string;

namespace {

constexpr Saved<int> ballPositions{"BALL_POSITIONS", MagneticLock::startCode};

std::string getBallAnimTreckByPos(int position) { return "idle_" + to_string(4 - position); }

// Made for single steps: 3 to 2 is action_1, 2 to 1 action_2, 1 to 2 action_3 and 2 to 3 action_4.
std::string getBallAnimTreckByPosDiff(int from, int to) { return "action_" + to_string(to < from ? 4 - from : 2 + from); }

} // namespace

void HOStudy::showLockInScene() {
    setShown("balls", !stash.saved);
    setTouchable("cr_cu_magnetic", !stash.saved);
    setTouchable("cr_closed_hidden_stash", !stash.saved);
}

void HOStudy::updateCUMagneticLockState() {
    if (ballsMoving_ > 0 || !checkCUName("cu_magnetic")) return;
    const MagneticLock lock(ballPositions);
    const auto light = [this](Name lamp, bool isOn) {
        setShown(cu(lamp + "_on"), isOn);
        setShown(cu(lamp + "_off"), !isOn);
    };
    for (int button = 1; button <= MagneticLock::buttonCount; ++button) {
        // With all the balls at the bottom no press is possible, so isLit alone would leave the
        // buttons dark on a solved lock.
        light("button_" + to_string(button), lock.isLit(button) || lock.isSolved());
        setEnabled(cu("cr_btn_" + to_string(button)), !lock.isSolved());
    }
    for (int ball = 1; ball <= MagneticLock::ballCount; ++ball) {
        play(cu("anim_ball_" + to_string(ball)), getBallAnimTreckByPos(lock.position(ball)));
        light("led_" + to_string(ball), lock.position(ball) == MagneticLock::bottom);
    }
}

void HOStudy::pressButton(int button) {
    const MagneticLock from(ballPositions), to = from.pressed(button);
    // pressed() may step outside 1 to 3, and such a result must not be stored, as the code has one
    // digit for each ball.
    if (ballsMoving_ > 0 || !from.isLit(button)) return;
    ballPositions.set(to.code());
    playSound("MG_BUTTON" + to_string(button));
    reportCustomHOInteractionMetric("HIDDENSTASH", button);
    stopHint(cu("cr_btn_" + to_string(button)));

    for (int ball = 1; ball <= MagneticLock::ballCount; ++ball) {
        if (from.position(ball) == to.position(ball)) continue;
        // Moving balls are counted in and out, so updateCUMagneticLockState returns early for the
        // callbacks before the last.
        ++ballsMoving_;
        play(cu("anim_ball_" + to_string(ball)), getBallAnimTreckByPosDiff(from.position(ball), to.position(ball))).locked().then([this] {
            --ballsMoving_;
            updateCUMagneticLockState();
        });
    }
    if (to.isSolved()) solveLock();
}

// The stash opens once the close-up has gone.
void HOStudy::solveLock() {
    report("HIDDEN_STASH_UNLOCKED");
    stash.saved.set();
    showLockInScene();
    playSound("MG_END");
    showIdleBBT("BB_4_9_1");
    lockTouches();
}

void HOStudy::onBlackBarFinish(Name text) {
    if (text != "BB_4_9_1") return;
    unlockTouches();
    if (checkCUName("cu_magnetic")) closeCU();
}

std::string HOStudy::anyLitButton() const {
    const MagneticLock lock(ballPositions);
    Strings lit;
    for (int button = 1; button <= MagneticLock::buttonCount; ++button)
        if (lock.isLit(button)) lit.push_back("cr_btn_" + to_string(button));
    return lit.empty() ? "" : lit[engine::randomInt(0, static_cast<int>(lit.size()) - 1)];
}
