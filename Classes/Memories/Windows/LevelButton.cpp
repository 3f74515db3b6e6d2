#include "Classes/Memories/Windows/LevelButton.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Gui/Widgets/CircleProgressBarController.h"
#include "Classes/Memories/Windows/MemoryWindows.h"

using namespace memoryWindows;

LevelButton::LevelButton() : AudioProvider(AudioManager::getInstance()) {
    windows().addGuiManagerListener(this);
    inventory().addInventorySystemListener(this);
}

LevelButton::~LevelButton() {
    inventory().delInventorySystemListener(this);
}

void LevelButton::initLevelButton(float maxSpeed, float minSpeed, float speedDecrease, float particleOffsetAngle) {
    maxSpeed_ = maxSpeed;
    minSpeed_ = minSpeed;
    speedDecrease_ = speedDecrease;
    if (auto* ring = NodeHelper::getChild<BDrawNode>("visual|clip", this)) {
        arc_ = std::make_unique<CircleProgressBarController>(ring, 90);
        arc_->setParticleAnimOffsetAngle(particleOffsetAngle);
        arc_->setAnimNode(NodeHelper::getChild("visual|anim_lvl", this));
    }
    updateLevelAnimFillSpeed(progress().getCurrentLevel());
    updateProgress(false);
    updateLevelLabel();
    setTouchCallback([this](Widget&, engine::TouchPhase phase) { onWidgetEvent(phase); });
    setEnabled(true);
}

// --- The ring

float LevelButton::calculateProgress() {
    if (progress().isMaxLevel()) return 1;
    const int gathered = progress().getCurrentXPCount(), needed = gathered + progress().getXPLeftToNextLevel();
    return needed > 0 ? std::clamp(static_cast<float>(gathered) / static_cast<float>(needed), 0.0f, 1.0f) : 0;
}

void LevelButton::updateLevelLabel() { setNumber(this, "level_count|lbl_level_count", progress().getCurrentLevel()); }

void LevelButton::updateLevelAnimFillSpeed(int level) {
    constexpr float crawl = 0.05f; // a ring that stood still would never let the popup come
    if (arc_) arc_->setFillingSpeed(std::max({std::min(maxSpeed_ - speedDecrease_ * static_cast<float>(level - 1), maxSpeed_), minSpeed_, crawl}));
}

void LevelButton::updateProgress(bool animated) {
    if (!arc_ || experienceFlies_ || arcFills_) return;
    if ((arcFills_ = animated)) arc_->setFinishCallback([this] { onArcFilled(); });
    arc_->setProgress(waitsForArc_ ? 1 : calculateProgress(), animated);
}

// The ring hears nothing while it fills, so it may have to go on.
void LevelButton::onArcFilled() {
    arcFills_ = false;
    if (waitsForArc_ && arc_->getProgress() >= 1) {
        waitsForArc_ = false;
        showLevelUpPopup(levels_.front());
        if (!progress().isMaxLevel()) arc_->resetProgress();
    }
    if (waitsForArc_ || arc_->getProgress() != calculateProgress()) updateProgress(true);
}

void LevelButton::onResAnimStarted(eGivenResourceType type) {
    if (type == eGivenResourceType::XP) experienceFlies_ = true;
}

void LevelButton::onLevelBtnAnimationStarted() { playTrack(NodeHelper::getChild("visual|clip", this), "light_fade_in"); }

void LevelButton::onResAnimFinished(eGivenResourceType type) {
    if (type != eGivenResourceType::XP) return;
    experienceFlies_ = false;
    updateProgress(true);
    playTrack(NodeHelper::getChild("visual|clip", this), "light_fade_out");
}

// --- New levels

void LevelButton::onInventorySystemMemoriesLevelChanged(int level) {
    if (!memories().isLevelRewardWaiting(level) || !progress().getLevelInfo(level)) return updateLevelLabel();
    if (std::ranges::count(levels_, level)) return;
    levels_.push_back(level);
    if (levels_.size() == 1) announceNextLevel();
}

void LevelButton::announceNextLevel() {
    lockMainGui();
    updateLevelAnimFillSpeed(levels_.front());
    waitsForArc_ = experienceFlies_ && arc_;
    updateProgress(true);
    if (!waitsForArc_) showLevelUpPopup(levels_.front());
}

void LevelButton::showLevelUpPopup(int level) {
    updateLevelLabel();
    BValue::Map params{{"level", level}};
    if (level >= progress().getMaxLevel()) return windows().addOpenWndAction(maxLevelPopup, params);

    const auto& rewards = progress().getLevelInfo(level)->levelRewards;
    const eMemoryReward highest = rewards.empty() ? MR_NONE : rewards.rbegin()->first;
    if (!rewards.empty()) params["mode_reward"] = static_cast<int>(highest);
    windows().addOpenWndAction(highest < MR_SILHOUETTES ? plainLevelPopup : highest < MR_DOUBLER ? modeLevelPopup
                               : highest <= MR_BLITZ    ? modifierLevelPopup : combinationLevelPopup, params);
}

void LevelButton::onWindowOpened(const std::string& windowID) {
    if (isLevelUpPopup(windowID)) unlockMainGui();
}

// After a restart only the lowest of the levels that wait has been told.
void LevelButton::onWindowClosed(const std::string& windowID) {
    if (!isLevelUpPopup(windowID) || levels_.empty()) return;
    const int next = levels_.front() + 1;
    levels_.pop_front();
    if (levels_.empty()) onInventorySystemMemoriesLevelChanged(next);
    else announceNextLevel();
}

// --- Touches

void LevelButton::onWidgetEvent(engine::TouchPhase phase) {
    if (windows().isWindowOpen(storeWindow)) return;
    if (phase == engine::TouchPhase::Began) playSpecSound(SSG_GUI, "GUI_TAP");
    if (phase == engine::TouchPhase::Ended && windows().isWindowOpen(mapWindow)) windows().addOpenWndAction("MEM_HO_POPUP_LEVEL_INFO");
}

void LevelButton::onPressStateChangedToPressed() {
    stopTrack(this, "tap_out");
    playTrack(this, "tap_on");
}

void LevelButton::onPressStateChangedToNormal() {
    stopTrack(this, "tap_on");
    playTrack(this, "tap_out");
}
