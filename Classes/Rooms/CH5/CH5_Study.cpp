// The master suite's door has a lock of five colours, three of which are pressed in order. Later Zivuz asks for a folder from his desk.

#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Locations/House/LC_Study.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/Scripts/Room.h"

#include <algorithm>

class CH5_Study : public LC_Study {
    static constexpr Flag centreOffered{"BBT_CENTER_CATCHER_INITED"}, searchOffered{"STUDY_HO_ENABLED"}, searchClosed{"STUDY_HO_DISABLED"},
        savedIsWrong{"SEGMENTS_RED_SHOW"};
    static constexpr Saved<int> savedPresses{"SEGMENTS_STATE"}; // a decimal digit for each segment, the first one's last
    static constexpr int segments = 5;
    static constexpr std::array solution{4, 1, 3};

    std::array<int, segments> presses_{}; // each segment's turn in this attempt; 0 while it isn't pressed
    bool isChecking_ = false;

    static bool isLockOpen() { return after("CH5_COLOR_LOCK_CU_ENDED"); }

    void onLCLogicOpened() override {
        sideScenesDependencies();
        updateSceneStaticState();
        continueStory();
    }

    void sideScenesDependencies() {
        // A lock that was opened before the messages were read can't be opened again.
        if (after("ZIVUZ_MESSAGES_DLG_FINISHED") && reportOnce("CH5_STUDY_FIRST_ENTER") && !isLockOpen()) lockScene("MASTER_SUITE");
        const bool isSearched = after("STUDY_HO@TPL_2@COMPLETE");
        if (before("DLG_CH5_D11@END") || !once(isSearched ? searchClosed : searchOffered)) return;
        isSearched ? closeErrand("STUDY_HO", "cr_study_ho") : openErrand("STUDY_HO", "cr_study_ho");
        profile().setSceneMode("STUDY_HO", "TPL_2");
    }

    void updateSceneStaticState() {
        setEnabled("cr_cu_color_lock", !isLockOpen());
        setSlotShown("anim_door_l", "L_door_centre_green", isLockOpen());
        play("anim_door_l", isLockOpen() ? "idle_2" : "idle_1");
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher == "cr_cu_color_lock") openCloseupFrom("cu_color_lock");
    }

    // --- The lock. Segments count from 1.

    static std::string catcherOf(int segment) { return "cr_s" + std::to_string(segment); }
    static std::string hintOf(int segment) { return "hint_" + std::to_string(segment) + "_btn"; }
    int getCUColorLockNumClick() const { return std::ranges::max(presses_); }
    bool isAttemptFull() const { return getCUColorLockNumClick() >= std::ssize(solution); }

    bool isAttemptRight() const {
        int turn = 0;
        return std::ranges::all_of(solution, [&](int segment) { return presses_[segment - 1] == ++turn; });
    }

    void loadCUColorLockState() {
        int digits = std::max(savedPresses.get(), 0);
        for (int& press : presses_) press = std::exchange(digits, digits / 10) % 10;
    }

    void saveCUColorLockState() const {
        int digits = 0;
        for (int segment = segments; segment > 0; --segment) digits = digits * 10 + presses_[segment - 1];
        savedPresses.set(digits);
        savedIsWrong.set(isAttemptFull());
    }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup != "cu_color_lock") return;
        for (int segment = 1; segment <= segments; ++segment) enable(cu(catcherOf(segment)));
        if (once(centreOffered)) enable(cu("cr_center"));
        loadCUColorLockState();
        updateCUColorLockState();
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        const int segment = catcher.empty() ? 0 : catcher.back() - '0';
        if (closeup != "cu_color_lock" || isChecking_ || segment < 1 || segment > segments || presses_[segment - 1] != 0) return;
        presses_[segment - 1] = getCUColorLockNumClick() + 1;
        replaySound("CU_LOCK_BUTTON_PRESS");
        updateCUColorLockState();
    }

    void updateCUColorLockState() {
        if (isLockOpen()) return;
        const std::string lit = !isAttemptFull() ? "white_section" : isAttemptRight() ? "green_section" : "red_section";
        for (int segment = 1; segment <= segments; ++segment)
            for (const char* section : {"white_section", "green_section", "red_section"})
                setShown(getChildByPath(nodeOf(cu(catcherOf(segment))), section), presses_[segment - 1] != 0 && section == lit);
        setShown(cu("red_lock"), !isAttemptRight());
        if (!isAttemptFull()) return;

        isChecking_ = true;
        interruptHintSequence();
        if (isAttemptRight()) return updateCUColorLockGreen();
        show(cu("red_centre"));
        runAfter(0.3f, [this] { updateCUColorLockRed(); });
    }

    void updateCUColorLockRed() {
        showIdleBBT("BB_5_28");
        playSound("CU_LOCK_WRONG_CODE");
        hide(cu("red_centre"));
        presses_ = {};
        isChecking_ = false;
        updateCUColorLockState();
    }

    void updateCUColorLockGreen() {
        report("CH5_COLOR_LOCK_CU_ENDED");
        unlockScene("MASTER_SUITE");
        disable("cr_cu_color_lock");
        playSound("CU_LOCK_RIGHT_CODE");
        show(cu("green_lock"), cu("green_centre"), cu("anim_lock"));
        for (int segment = 1; segment <= segments; ++segment) hide(cu(catcherOf(segment)));
        play(cu("anim_lock"), "action_1").locked().then([this] { closeCU(); });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != "cu_color_lock") return;
        if (!isLockOpen()) return saveCUColorLockState();
        setSlotShown("anim_door_l", "L_door_centre_green", true);
        play("anim_door_l", "action").then([this] { updateSceneStaticState(); });
    }

    // --- The hint shows the next button that can be pressed, which after a wrong one fills the attempt, so that it starts anew

    void generateHintComponents(Name hint, HintComponents& components) override {
        if (hint != "CH05_TO_THE_MEETING_OPEN_COLOR_LOCK" || !checkCUName("cu_color_lock") || isAttemptFull()) return;
        const int next = *std::ranges::find_if(solution, [this](int segment) { return presses_[segment - 1] == 0; });
        components.push_back(zoneHint(*getCU(), hintOf(next)));
    }

    void interruptHintSequence() {
        stop(cu("hint_lock"), "show");
        if (Node* steps = nodeOf(cu("hint_lock"))) steps->removeAllChildren();
        for (const int segment : solution) hide(cu(hintOf(segment)));
    }
};

const SceneLogic<CH5_Study> ch5Study{"STUDY", {"CH5"}};
