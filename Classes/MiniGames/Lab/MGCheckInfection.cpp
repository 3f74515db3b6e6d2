#include "Classes/MiniGames/Lab/MGCheckInfection.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/Tapping.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "engine/core/Text.h"
#include "engine/render/Program.h"

#include <algorithm>
#include <utility>

using engine::Node;
using engine::Vec2;

namespace {

const SceneLogic<MGCheckInfection> checkInfection{"MG_CHECK_INFECTION", {"DEFAULT"}};

constexpr Saved<int> savedLevel{"LEVEL"};
constexpr Saved<float> savedZoom{"LEFT_SLIDER"}, savedSwitch{"RIGHT_SLIDER"};
constexpr const char *zoomSound = "MG_CHECK_INF_ZOOM_LOOP", *layerSound = "MG_CHECK_INF_LAYER_LOOP";
constexpr float loopSoundHold = 0.12f;

bool isNamedLike(const Node& node, std::string_view part) { return node.getName().find(part) != std::string::npos; }
bool isOver(const Node& catcher, const Vec2& world) { return catcher.getBoundingBox().contains(catcher.getParent()->convertToNodeSpace(world)); }
uint8_t toOpacity(float value) { return static_cast<uint8_t>(std::clamp(value, 0.0f, 255.0f)); }

engine::Color3 parseColor(Setting setting) {
    const auto parts = setting.valueOr(std::vector<uint8_t>());
    return parts.size() >= 3 ? engine::Color3{parts[0], parts[1], parts[2]} : engine::Color3{0, 0, 0};
}

} // namespace

MGCheckInfection::MGCheckInfection() = default;
MGCheckInfection::~MGCheckInfection() = default;

// --- Opening and leaving

void MGCheckInfection::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    loadSettings();
    frame_ = nodeOf("frame");
    frameBack_ = nodeOf("frame_back");
    MGCheckInfectionSliderListener& listener = *this;
    zoomSlider_.emplace(nodeOf("left_slider"), "zoom", listener);
    switchSlider_.emplace(nodeOf("right_slider"), "switch", listener);
    initLevels();
    initZoomListener();
    setAllCatchersEnabled(true);
    loadMGState();
    initItemsScreen();
    updateLevelButtons();
}

void MGCheckInfection::loadSettings() {
    param("min_zoom").into(minZoom_);
    param("max_zoom").into(maxZoom_);
    param("min_blur").into(minBlur_);
    param("max_blur").into(maxBlur_);
    param("focus_range_begin").into(focusBegin_);
    param("focus_range_end").into(focusEnd_);
    param("min_frame_opacity").into(minFrameOpacity_);
    param("disabled_frame_opacity").into(disabledOpacity_);
    param("zoom_sensitivity_factor").into(zoomSensitivity_);
    param("items_screen_touch_sensitivity").into(listSensitivity_);
    greenColor_ = parseColor(param("green_color"));
}

// A layer holds groups, these hold targets and other things, and what those show is blurred.
void MGCheckInfection::initLevels() {
    if (!frame_) return;
    for (const auto& layer : frame_->getChildren()) {
        if (!isNamedLike(*layer, "level")) continue;
        const auto blur = SceneHelper::createShaderState("BLUR_SHADER", "heightByWidth", 1);
        for (const auto& group : layer->getChildren())
            for (const auto& thing : group->getChildren()) {
                if (Node* point = thing->getChildByName("point"); point && isNamedLike(*thing, "point_center_check"))
                    targets_.push_back({point, static_cast<int>(levels_.size()), point->getCustomID()});
                for (const auto& picture : thing->getChildren()) picture->setProgramState(blur);
            }
        levels_.push_back({layer.get(), blur});
    }
}

void MGCheckInfection::initZoomListener() {
    Node* screen = nodeOf("cr_screen");
    if (!screen) return;
    const auto listener = ZoomEventListenerNode::create();
    listener->setZoomEventListenerNodeListener(this);
    listener->setAnchorPoint(screen->getAnchorPoint());
    listener->setPosition(screen->getPosition());
    listener->setContentSize(screen->getContentSize());
    screen->getParent()->addChild(listener, 1'000'000);
    zoomListener_ = listener.get();
}

void MGCheckInfection::loadMGState() {
    const BValue found = loadValue("FOUND_TARGETS"), anchor = loadValue("FRAME_ANCHOR");
    const auto foundIDs = Setting(found).valueOr(std::vector<std::string>());
    for (sTargetPoint& target : targets_) {
        target.found = std::ranges::count(foundIDs, target.id) > 0;
        if (target.found) hide(target.point);
    }
    currentLevel_ = savedLevel;
    zoomSlider_->setValue(savedZoom);
    switchSlider_->setValue(savedSwitch);
    if (anchor.checkType(BValue::VECTOR) && anchor.getValueVector().size() == 2)
        setFrameAnchor({anchor.getValueVector()[0].getFloat(), anchor.getValueVector()[1].getFloat()});
    moveFrame({});
}

void MGCheckInfection::onLeaveCurrentScene(const std::string& nextSceneID) {
    MGSessionLogic::onLeaveCurrentScene(nextSceneID);
    if (isMGSetUp()) saveMGState();
}

void MGCheckInfection::saveMGState() const {
    BValue::Vector found;
    for (const sTargetPoint& target : targets_)
        if (target.found) found.emplace_back(target.id);
    saveValue("FOUND_TARGETS", found);
    savedLevel.set(currentLevel_);
    savedZoom.set(zoomSlider_->getValue());
    savedSwitch.set(switchSlider_->getValue());
    if (frameBack_) saveValue("FRAME_ANCHOR", BValue::Vector{frameBack_->getAnchorPoint().x, frameBack_->getAnchorPoint().y});
}

void MGCheckInfection::setAllCatchersEnabled(bool enabled) {
    for (const char* catcher : {"cr_zoom_slider", "cr_frame_switch_slider", "cr_screen", "cr_items_screen", "cr_bar"}) setEnabled(catcher, enabled);
    zoomSlider_->setEnabled(enabled);
    switchSlider_->setEnabled(enabled);
    if (zoomListener_) zoomListener_->setZoomEventListenerNodeEnable(enabled);
}

// They tell which layers still have germs.
void MGCheckInfection::updateLevelButtons() {
    for (int level = 0; level < std::ssize(levels_); ++level) {
        const std::string name = "btn_" + std::to_string(level + 1);
        Node* button = nodeOf(name);
        if (!button) continue;
        const bool isDone = !findUnfound(level), isCurrent = level == currentLevel_;
        button->setColor(isDone ? engine::Color3{} : isCurrent ? engine::Color3{0, 255, 0} : engine::Color3{255, 0, 0});
        setEnabled("cr_" + name, !isDone && !isCurrent);
    }
}

// --- Touches

void MGCheckInfection::onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event*) {
    if (catcher->checkCatcherName("cr_items_screen")) stopInertialScroll();
    if (!catcher->checkCatcherName("cr_bar")) return;
    for (sTargetPoint& target : targets_) {
        if (target.found || target.level != currentLevel_ || !isHit(target, touch->location)) continue;
        if (Node* bar = nodeOf("loading_bar")) bar->setColor(greenColor_);
        candidate_ = &target;
        return;
    }
}

void MGCheckInfection::onCatcherMoved(QVCatcherNode* catcher, Touch* touch, Event*) {
    const bool isInside = isOver(*catcher, touch->location);
    if (catcher->checkCatcherName("cr_screen") && isInside) moveFrame(normalizeTouchDelta(touch->delta()));
    if (!catcher->checkCatcherName("cr_items_screen")) return;
    if (isInside) moveItemsScreen(touch->delta().y * listSensitivity_);
    listDeltas_.push_back(touch->delta().y);
    if (listDeltas_.size() > 5) listDeltas_.pop_front();
}

void MGCheckInfection::onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event*) {
    if (catcher->checkCatcherName("cr_screen")) {
        firstMovePending_ = true;
    } else if (catcher->checkCatcherName("cr_items_screen")) {
        runInertialScroll();
        if (tapping::isTap(*touch)) showIdleBBT("BB_19_MG_4");
    } else if (catcher->checkCatcherName("cr_bar")) {
        if (!tapping::isTap(*touch)) candidate_ = nullptr;
        if (candidate_ && isHit(*candidate_, touch->location)) onTargetFound(*std::exchange(candidate_, nullptr));
    }
}

void MGCheckInfection::onCatcherClickCanceled(QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher->checkCatcherName("cr_frame_switch_slider")) switchLevelIfNeeded();
}

void MGCheckInfection::onSliderValueChanged(const std::string& name) {
    name == "zoom" ? updateZoom() : updateLevels();
    if (isAnimatedSceneAppearanceEnded()) keepSounding(name == "zoom" ? zoomSound : layerSound, loopSoundHold);
}

void MGCheckInfection::onSliderTouchEnded(const std::string& name) {
    zoomSliderHeld_ = false;
    if (name == "zoom") stopSound(zoomSound);
    else switchLevelIfNeeded();
}

void MGCheckInfection::onSliderAnimFinished(const std::string&) {
    stopSound(layerSound);
    playSound("MG_CHECK_INF_LAYER_STOP");
}

void MGCheckInfection::onZoomEventCatched(const Vec2&, float amount) {
    if (!zoomSliderHeld_) zoomSlider_->setValue(zoomSlider_->getValue() + zoomSensitivity_ * amount);
}

// --- The microscope

void MGCheckInfection::updateZoom() {
    if (frame_) frame_->setScale(std::lerp(minZoom_, maxZoom_, zoomSlider_->getValue()));
    updateBlur();
}

// Too far away the specimen is blurred; too near it fades as well.
void MGCheckInfection::updateBlur() {
    const float zoom = zoomSlider_->getValue(), excess = std::max(0.0f, zoom - focusEnd_);
    float blur = 0, opacity = 255;
    if (zoom < focusBegin_) {
        blur = 1 - zoom / focusBegin_;
    } else if (excess > 0) {
        blur = focusEnd_ > focusBegin_ ? excess / (focusEnd_ - focusBegin_) : 1;
        opacity = std::lerp(255.0f, static_cast<float>(minFrameOpacity_), excess / (1 - focusEnd_));
    }
    if (frame_) frame_->setOpacity(toOpacity(opacity));
    for (const sLevel& level : levels_)
        if (level.blurState) level.blurState->setUniform("maskStep", std::lerp(minBlur_, maxBlur_, (level.switchBlur + blur) / 2));
}

float MGCheckInfection::getSwitchValue(int level) const { return levels_.size() < 2 ? 0 : static_cast<float>(level) / static_cast<float>(levels_.size() - 1); }

MGCheckInfection::Blend MGCheckInfection::getBlend() const {
    const int steps = static_cast<int>(levels_.size()) - 1;
    if (steps < 1) return {0, 0};
    const float depth = switchSlider_->getValue() * static_cast<float>(steps);
    const int level = std::clamp(static_cast<int>(std::ceil(depth)) - 1, 0, steps - 1);
    return {level, depth - static_cast<float>(level)};
}

void MGCheckInfection::updateLevels() {
    const Blend blend = getBlend();
    for (int index = 0; sLevel& level : levels_) {
        const float presence = index == blend.level ? 1 - blend.share : index == blend.level + 1 ? blend.share : 0;
        // The layer that comes is sharp, however it was left.
        level.switchBlur = index == blend.level ? blend.share : index == blend.level + 1 ? 0 : level.switchBlur;
        level.node->setOpacity(toOpacity(std::lerp(static_cast<float>(disabledOpacity_), 255.0f, presence)));
        ++index;
    }
    updateBlur();
}

void MGCheckInfection::switchLevelIfNeeded() {
    const Blend blend = getBlend();
    currentLevel_ = blend.level + (blend.share >= 0.5f);
    switchSlider_->setValueAnimated(getSwitchValue(currentLevel_));
    updateLevelButtons();
    updateItemsOnScreenHighlight();
    scrollItemsScreenToCurLevelItems(true);
}

// A drag begins with a jump, which is damped.
Vec2 MGCheckInfection::normalizeTouchDelta(Vec2 delta) {
    if (lastPanDelta_.distance(delta) > 5 && std::exchange(firstMovePending_, false)) delta = delta.normalized() * 2;
    return lastPanDelta_ = delta;
}

void MGCheckInfection::moveFrame(const Vec2& delta) {
    const Node* screen = nodeOf("cr_screen");
    if (!frameBack_ || !screen) return;
    const auto panned = [](float anchor, float way, float seen, float whole) {
        const float next = anchor - way / whole, margin = seen / whole / 2;
        return next >= margin && next <= 1 - margin ? next : anchor;
    };
    const Vec2 anchor = frameBack_->getAnchorPoint(), seen = screen->getContentSize().toVec(), whole = frameBack_->getContentSize().toVec();
    setFrameAnchor({panned(anchor.x, delta.x, seen.x, whole.x), panned(anchor.y, delta.y, seen.y, whole.y)});
}

void MGCheckInfection::setFrameAnchor(const Vec2& anchor) {
    if (frameBack_) frameBack_->setAnchorPoint(anchor);
    for (const sLevel& level : levels_)
        for (const auto& group : level.node->getChildren()) group->setAnchorPoint(anchor);
}

// --- Finding

MGCheckInfection::sTargetPoint* MGCheckInfection::findUnfound(std::optional<int> level) {
    for (sTargetPoint& target : targets_)
        if (!target.found && target.level == level.value_or(target.level)) return &target;
    return nullptr;
}

bool MGCheckInfection::isHit(const sTargetPoint& target, const Vec2& world) const {
    float radius = target.point->getContentSize().width / 2 * frame_->getScaleX();
    for (const Node* node = target.point; node != frame_; node = node->getParent()) radius *= node->getScaleX();
    return target.point->getParent()->convertToWorldSpace(target.point->getPosition()).distance(world) <= std::abs(radius); // negative where mirrored
}

void MGCheckInfection::onTargetFound(sTargetPoint& target) {
    target.found = true;
    saveMGState();
    updateLevelButtons();
    const bool isLast = !findUnfound();
    const auto playOn = [this] {
        if (!isMGComplete()) setAllCatchersEnabled(true);
    };
    setAllCatchersEnabled(false);
    removeItemFromItemsScreen(target, [this, playOn] {
        if (!isMGSkipping()) scrollList(getListHeight(), 0.25f, playOn);
    });
    reportMetric(eMetricType::MG_CHECK_FOR_INFECTION_TARGET_FOUND, {{"id", engine::toInt(target.id)}});
    if (isLast) MGCompleteFinishCondition();
    act(target.point, "hide").then([this, isLast, playOn] { isLast ? runFinalAnim() : playOn(); });
}

// A skip finds them one after the other.
void MGCheckInfection::removeNextTarget() {
    MGCompleteFinishCondition();
    setAllCatchersEnabled(false);
    sTargetPoint* target = findUnfound();
    if (!target) return runFinalAnim();
    target->found = true;
    removeItemFromItemsScreen(*target, [this] {
        if (canScroll() && findUnfound()) scrollList(list_->getContentSize().height, 0.25f, [this] { removeNextTarget(); });
        else removeNextTarget();
    });
}

void MGCheckInfection::runFinalAnim() {
    setAllCatchersEnabled(false);
    lockTouches();
    act("items_screen_back", "hide").then([this] {
        playSound("MG_CHECK_INF_WIN");
        act("black_layer_clipping", "show").then([this] { act("window", "action").then(leaving()); });
    });
}
