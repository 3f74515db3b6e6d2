#include "Classes/MiniGames/Arrangement/MGCrackTheSafe.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/core/Log.h"

using sessions::profile;
using std::to_string;

namespace {

constexpr float stepTime = 0.45f, alignTime = 0.15f;

std::string handleOf(size_t index) { return "cr_" + to_string(index + 1); }
std::string pictureName(int picture, size_t set) { return to_string(picture + 1) + "_" + to_string(set + 1); }
std::string centreKey(size_t set) { return "POS_" + to_string(set); }

} // namespace

// --- Opening

void MGCrackTheSafe::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    if (doorUnlocked) {
        hide("door_closed", "door_frame", "open_lock", "game_screen");
        if (Node* safe = shown("anim_safe")) safe->setOpacity(255);
        loop("anim_safe", "idle_1_2");
    }
    if (!setupPictures()) {
        sets_ = {};
        return engine::logError("[MGCrackTheSafe] %s lacks a picture, or its place in the lists", sceneID.c_str());
    }
    setupControls();
    if (once(previewShown)) preview();
}

bool MGCrackTheSafe::setupPictures() {
    using Texts = std::vector<std::string>;
    const Texts startNames = param(previewShown ? "start_pos" : "before_preview_pos").valueOr(Texts()), finalNames = param("final_pos").valueOr(Texts());
    if (startNames.size() != setCount || finalNames.size() != setCount) return false;
    for (size_t i = 0; i < setCount; ++i) {
        PictureSet& set = sets_[i];
        const std::string startName = arrangementSaved ? profile().getSessionString(centreKey(i), startNames[i]) : startNames[i];
        set.centre = set.target = -1;
        for (int picture = 0; picture < picturesPerSet; ++picture) {
            const std::string name = pictureName(picture, i);
            if (Node* node = set.pictures[static_cast<size_t>(picture)] = shown("game_screen/" + name)) pictureHeight_ = node->getContentSize().height;
            if (name == startName) set.centre = picture;
            if (name == finalNames[i]) set.target = picture;
        }
        if (set.centre < 0 || set.target < 0 || pictureHeight_ <= 0) return false;
        set.base = getNodePos("game_screen/pos_" + to_string(i + 1));
        updatePositions(set, 0);
    }
    return true;
}

void MGCrackTheSafe::setupControls() {
    maxOffset_ = static_cast<float>(getSessionParam("max_offset").getDouble());
    shiftThreshold_ = (100 - static_cast<float>(getSessionParam("sensitivity").getDouble())) * maxOffset_ / 100;
    for (size_t handle = 0; handle < setCount; ++handle) {
        enable(handleOf(handle));
        const std::vector<int> scheme = param("scheme_" + to_string(handle + 1)).valueOr(std::vector<int>());
        for (size_t set = 0; set < std::min(scheme.size(), setCount); ++set)
            if (scheme[set] == 1 || scheme[set] == -1) movingSchemes_[handle][set] = scheme[set];
    }
}

// The sets turn by one picture, one after another.
void MGCrackTheSafe::preview() {
    constexpr float starts[setCount] = {0.5f, 0.6f, 0.8f, 1.1f};
    lockTouches();
    lockMainGui();
    runAfter(starts[0], [this] { playSound("SAFE_LOOP"); });
    for (size_t i = 0; i < setCount; ++i) runAfter(starts[i], [this, i] { movePictureSet(sets_[i], 1); });
    runAfter(starts[setCount - 1] + 0.5f, [this] {
        fixate();
        unlockMainGui();
        unlockTouches();
    });
}

// --- The sets

void MGCrackTheSafe::updatePositions(PictureSet& set, float offset) const {
    for (int row = -2; row <= 2; ++row) {
        Node* picture = set.pictures[static_cast<size_t>((set.centre + row + picturesPerSet) % picturesPerSet)];
        if (!picture) continue;
        picture->stopAllActions();
        picture->setPosition(set.base + Vec2(0, offset + pictureHeight_ * static_cast<float>(row)));
    }
}

void MGCrackTheSafe::slide(PictureSet& set, float seconds, float distance) const {
    for (Node* picture : set.pictures)
        if (picture) picture->runAction(engine::moveBy(seconds, {0, distance}));
}

void MGCrackTheSafe::movePictureSet(PictureSet& set, int steps, const Sequel& done) {
    updatePositions(set, 0);
    if (steps == 0) return done ? done() : void();
    const int step = steps > 0 ? 1 : -1;
    slide(set, stepTime, pictureHeight_ * static_cast<float>(step));
    runAfter(stepTime, [this, &set, steps, step, done] {
        set.turn(step);
        movePictureSet(set, steps - step, done);
    });
}

// A pull turns a set by one picture at most, so it isn't shown going farther.
float MGCrackTheSafe::offsetOf(size_t set) const {
    const float limit = std::max({pictureHeight_, maxOffset_, shiftThreshold_ + 1});
    return std::clamp(pulled_, -limit, limit) * static_cast<float>((*heldScheme_)[set]);
}

void MGCrackTheSafe::fixate() {
    stopSound("SAFE_LOOP");
    playSound("SAFE_FIXATE");
}

// --- The handles

void MGCrackTheSafe::onCatcherClickDown(QVCatcherNode* catcher, Touch*, Event*) {
    for (size_t handle = 0; handle < setCount; ++handle) {
        if (catcher->getName() != handleOf(handle)) continue;
        heldScheme_ = &movingSchemes_[handle];
        pulled_ = 0;
        playSound("SAFE_LOOP");
        setSoundVolume("SAFE_LOOP", 0);
    }
}

void MGCrackTheSafe::onCatcherMoved(QVCatcherNode*, Touch* touch, Event*) {
    if (!heldScheme_) return;
    pulled_ += touch->delta().y;
    for (size_t i = 0; i < setCount; ++i) updatePositions(sets_[i], offsetOf(i));
    setSoundVolume("SAFE_LOOP", 100);
    onceAfter("UPDATE_TIMER", 0.2f, [this] { setSoundVolume("SAFE_LOOP", 0); });
}

void MGCrackTheSafe::onClickUp() {
    if (!heldScheme_) return;
    stopTimer("UPDATE_TIMER");
    bool shifted = false;
    for (size_t i = 0; i < setCount; ++i) {
        const int step = offsetOf(i) > shiftThreshold_ ? 1 : offsetOf(i) < -shiftThreshold_ ? -1 : 0;
        const float offset = offsetOf(i) - pictureHeight_ * static_cast<float>(step);
        shifted |= step != 0;
        sets_[i].turn(step);
        updatePositions(sets_[i], offset);
        slide(sets_[i], alignTime, -offset);
    }
    heldScheme_ = nullptr;
    fixate();
    if (shifted) shiftsCount.set(shiftsCount + 1);
    save();

    if (isMGComplete() || !checkWinCondition()) return;
    MGCompleteFinishCondition();
    reportCount(eMetricType::MG_SAFE_END, shiftsCount);
    achieve("ACH_SAFE_CRACKER", shiftsCount);
    unlockDoor();
}

void MGCrackTheSafe::save() const {
    for (size_t i = 0; i < setCount; ++i) profile().setSessionString(centreKey(i), pictureName(sets_[i].centre, i));
    arrangementSaved.set();
}

// --- The door

bool MGCrackTheSafe::checkWinCondition() const {
    return std::ranges::all_of(sets_, [](const PictureSet& set) { return set.centre == set.target; });
}

void MGCrackTheSafe::unlockDoor() {
    doorUnlocked.set();
    report("MG_SAFE_OPENED"); // now, as the puzzle isn't opened again after a win
    for (size_t handle = 0; handle < setCount; ++handle) disable(handleOf(handle));
    lockTouches();
    if (sessions::hud()) sessions::hud()->lockGuiElements();
    act("anim_safe", "run").then([this] { finishAction(); });
}

void MGCrackTheSafe::finishAction() {
    hide("door_closed", "door_frame", "open_lock");
    show("anim_safe");
    playSound("SAFE_CRACK");
    playSound("SAFE_OPEN");
    play("anim_safe", "action_1").then([this] {
        playSound("SAFE_GUN_TAKE");
        play("anim_safe", "action_1_2").thenLoop("idle_2").then([this] { runAfter(1, leaving()); });
    });
}

void MGCrackTheSafe::runMGSkipBehavior() {
    if (doorUnlocked) return leaveMG();
    reportCount(eMetricType::MG_SAFE_END, shiftsCount);
    lockTouches();
    playSound("SAFE_LOOP");
    setSoundVolume("SAFE_LOOP", 100);
    const Sequel arrived = [this] {
        if (doorUnlocked || !checkWinCondition()) return;
        fixate();
        unlockDoor();
    };
    for (PictureSet& set : sets_) movePictureSet(set, set.stepsToGo(), arrived);
}

const SceneLogic<MGCrackTheSafe> crackTheSafe{"MG_CRACK_THE_SAFE", {"DEFAULT"}};
