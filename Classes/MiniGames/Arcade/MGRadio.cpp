#include "Classes/MiniGames/Arcade/MGRadio.h"

#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"

#include <cfloat>

using engine::Vec2;
using std::to_string;

namespace {

constexpr int lampCount = 5;
constexpr float pickRadius = 0.3f; // in cells
constexpr float dropTime = 0.7f, skipGlideTime = 1;
constexpr const char* roundTexts[] = {"BB_4_MG_1", "BB_4_MG_2", "BB_4_MG_3", "BB_4_MG_4", "BB_4_18"};

// How each of the monitor's bars trembles: out, across and back.
constexpr struct {
    float seconds, levels;
} jitters[] = {{0.15f, -1}, {0.35f, -0.75f}, {2, 0.5f}, {0.35f, -0.75f}, {0.15f, -1}};

std::string coverOf(size_t bar) { return "monitor_area/cover_" + to_string(bar + 1); }

} // namespace

// --- Opening

void MGRadio::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    initMGParams();
    if (const Node* area = nodeOf("work_area")) workArea_ = area->getBoundingBox();
    if (netSize_.x <= 0 || netSize_.y <= 0 || workArea_.size.width <= 0 || workArea_.size.height <= 0) searchPoints_.clear();
    if (searchPoints_.empty()) return engine::logError("[MGRadio] %s has no net or no translators", sceneID.c_str());

    if (!savedFinderCell.get().empty()) finderCell_ = BValue(savedFinderCell.get()).getVec2();
    currentTranslator_ = std::clamp<int>(savedTranslator, 0, static_cast<int>(searchPoints_.size()) - 1);
    act("shim_light", "light");
    act("signal", "red_pulse");
    setSlidersToStartPosition();
    initDistanceMonitor();
    listenToAllFingers(*this);
    restoreLampsState();
    playSignalSound();
    reportMetric(eMetricType::MG_RADIO_ROUND_START, {{"round_id", currentTranslator_ + 1}});
    checkGameState();
}

void MGRadio::initMGParams() {
    const auto pair = [](Setting text) { return BCommonHelper::vec2FromString(text.valueOr<std::string>("0 0")); };
    netSize_ = pair(setting("net_size"));
    finderCell_ = pair(setting("start_position"));
    for (const Setting point : setting("search_points").entries())
        if (point.is<std::string>()) searchPoints_.push_back(pair(point));
    setting("bbt_duration").into(bbtDuration_);
    const std::vector<float> levels = setting("monitor_signal_levels").valueOr(std::vector<float>());
    if (const Node* monitor = nodeOf("monitor_area"); monitor && !levels.empty()) signalLevel_ = levels[0] * monitor->getContentSize().height;
    pickSensitive_ = lengthForScreen(setting("pick_sensitive"), pickSensitive_);
}

void MGRadio::setSlidersToStartPosition() {
    for (const Slider& slider : sliders_) {
        show(slider.knob, slider.redLine, slider.greenLine, "signal");
        finderSetPosition(slider, placeOf(finderCell_).*slider.axis);
    }
}

// --- The net and the knobs

std::optional<Vec2> MGRadio::getTarget() const {
    return translatorsRemain() ? std::optional(placeOf(searchPoints_[static_cast<size_t>(currentTranslator_)])) : std::nullopt;
}

void MGRadio::finderSetPosition(const Slider& slider, float coordinate) {
    coordinate = std::clamp(coordinate, workArea_.origin.*slider.axis, (workArea_.origin + workArea_.size.toVec()).*slider.axis);
    for (const char* name : {slider.knob, slider.redLine, slider.greenLine, "signal"}) {
        Vec2 position = getNodePos(name);
        position.*slider.axis = coordinate;
        if (Node* node = nodeOf(name)) node->setPosition(position);
    }
}

void MGRadio::sliderMove(const Slider& slider, float coordinate) {
    stopSignalSound();
    setSounding(slider.tuneSound, true);
    finderSetPosition(slider, coordinate);
}

void MGRadio::sliderMoveComplete(Slider& slider) {
    slider.finger.reset();
    finderCell_.*slider.axis = std::round((coordinateOf(slider) - workArea_.origin.*slider.axis) / cellSize().*slider.axis);
    finderSetPosition(slider, placeOf(finderCell_).*slider.axis);
    saveFinderCell();
    for (const Slider& each : sliders_) setSounding(each.tuneSound, false);
    if (!isMGSkipping()) playSignalSound();
}

void MGRadio::releaseSliders() {
    for (Slider& slider : sliders_)
        if (slider.finger) sliderMoveComplete(slider);
}

// As a text, for the server keeps no points.
void MGRadio::saveFinderCell() const { savedFinderCell.set(to_string(finderCell_.x) + "," + to_string(finderCell_.y)); }

// --- Fingers

bool MGRadio::isInside(const Vec2& world, Name name, Name polygon) const {
    Node* node = nodeOf(name);
    return node && BCommonHelper::pnpoly(getPolygon(node, polygon), node->convertToNodeSpace(world));
}

Vec2 MGRadio::onBackground(const Vec2& world) const {
    const Node* background = nodeOf("background");
    return background ? background->convertToNodeSpace(world) : world;
}

MGRadio::Slider* MGRadio::sliderHeldBy(const Touch& touch) {
    const auto held = std::ranges::find(sliders_, std::optional(touch.id), &Slider::finger);
    return held == sliders_.end() ? nullptr : &*held;
}

void MGRadio::onEventListenerTouchesMasterTouchesBegan(Master*, const engine::Touches&, Touch* touch, Event*) {
    if (busy_ || isMGComplete()) return;
    touchStart_ = touch->location;
    setGreenLinesShown(false);
    for (const TouchMode mode : {TouchMode::KnobDrag, TouchMode::TrackPress}) {
        for (Slider& slider : sliders_) {
            const bool isHit = mode == TouchMode::KnobDrag ? isInside(touchStart_, slider.knob, "SLIDER_BOX") : isInside(touchStart_, "background", slider.scrollBox);
            if (!isHit) continue;
            touchMode_ = mode;
            if (!slider.finger) slider.finger = touch->id;
            return;
        }
    }
}

void MGRadio::onEventListenerTouchesMasterTouchesMoved(Master*, const engine::Touches&, Touch* touch, Event*) {
    const Slider* slider = sliderHeldBy(*touch);
    if (!slider || busy_ || isMGComplete()) return;
    if (touchMode_ == TouchMode::KnobDrag) {
        sliderMove(*slider, onBackground(touch->location).*slider->axis);
        updateDistanceMonitor();
    } else if (touchMode_ == TouchMode::TrackPress && touch->location.distance(touchStart_) >= pickSensitive_) {
        touchMode_ = TouchMode::None;
        releaseSliders();
    }
    checkGameState();
}

void MGRadio::onEventListenerTouchesMasterTouchesEnded(Master*, const engine::Touches&, Touch* touch, Event*) {
    Slider* slider = sliderHeldBy(*touch);
    if (!slider) return;
    if (busy_ || isMGComplete()) return slider->finger.reset();
    if (touchMode_ == TouchMode::KnobDrag) {
        sliderMove(*slider, onBackground(touch->location).*slider->axis);
    } else if (touchMode_ == TouchMode::TrackPress && touch->location.distance(touchStart_) < pickSensitive_) {
        const float here = coordinateOf(*slider), step = cellSize().*slider->axis;
        sliderMove(*slider, onBackground(touchStart_).*slider->axis < here ? here - step : here + step);
    }
    sliderMoveComplete(*slider);
    if (touchMode_ == TouchMode::TrackPress || (!sliders_[0].finger && !sliders_[1].finger)) touchMode_ = TouchMode::None;
    updateDistanceMonitor();
    checkGameState();
}

void MGRadio::onEventListenerTouchesMasterTouchesCanceled(Master*, const engine::Touches&, Touch* touch, Event*) {
    if (Slider* slider = sliderHeldBy(*touch)) busy_ || isMGComplete() ? slider->finger.reset() : sliderMoveComplete(*slider);
}

// --- The monitor

float MGRadio::getDistanceToTranslator() const { return translatorsRemain() && nodeOf("signal") ? getNodePos("signal").distance(*getTarget()) : -1; }

float MGRadio::monitorLevel(float distance) const {
    const Node* monitor = nodeOf("monitor_area");
    return monitor ? monitor->getContentSize().height * (1 - distance / workArea_.size.toVec().length()) : 0;
}

void MGRadio::initDistanceMonitor() {
    show("patch", "monitor_area");
    updateDistanceMonitor();
    for (size_t bar = 0; bar < std::size(jitters); ++bar) {
        Node* cover = nodeOf(coverOf(bar));
        if (!cover) continue;
        const float seconds = jitters[bar].seconds;
        const Vec2 out(0, jitters[bar].levels * signalLevel_);
        cover->stopAllActions();
        cover->runAction(engine::repeatForever(engine::sequence(engine::moveBy(seconds, out), engine::moveBy(2 * seconds, out * -2), engine::moveBy(seconds, out))));
    }
}

void MGRadio::setDistanceMonitorValue(float distance) {
    for (size_t bar = 0; bar < std::size(jitters); ++bar)
        if (Node* cover = nodeOf(coverOf(bar))) cover->setPositionY(monitorLevel(distance));
}

void MGRadio::updateDistanceMonitor() {
    if (const float distance = getDistanceToTranslator(); distance >= FLT_EPSILON) setDistanceMonitorValue(distance);
}

void MGRadio::playEqualizerDropAnimation() {
    if (!translatorsRemain())
        for (int lamp = 1; lamp <= lampCount; ++lamp) restart("lamp_" + to_string(lamp), "off");
    const float level = translatorsRemain() ? monitorLevel(getDistanceToTranslator()) : 0;
    for (size_t bar = 0; bar < std::size(jitters); ++bar)
        if (Node* cover = nodeOf(coverOf(bar)))
            cover->runAction(engine::eased({engine::Ease::ElasticOut, 2}, engine::moveTo(dropTime, {cover->getPositionX(), level})));
    runAfter(dropTime, [this] {
        busy_ = false;
        initDistanceMonitor();
    });
    reportMetric(eMetricType::MG_RADIO_ROUND_END, {{"round_id", currentTranslator_}});
    if (translatorsRemain()) reportMetric(eMetricType::MG_RADIO_ROUND_START, {{"round_id", currentTranslator_ + 1}});
}

// --- Sounds

int MGRadio::calculateGoodSignalSoundVolume() const {
    const float reach = workArea_.size.width * 2 / 3, distance = getDistanceToTranslator();
    return distance < 0 ? 0 : static_cast<int>((1 - std::min(distance, reach) / reach) * 100);
}

// True where that changed something.
bool MGRadio::setSounding(Name sound, bool on) {
    if (on ? !sounding_.insert(sound).second : sounding_.erase(sound) == 0) return false;
    on ? playSound(sound) : stopSound(sound);
    return true;
}

void MGRadio::playSignalSound() {
    const int volume = calculateGoodSignalSoundVolume();
    if (setSounding("GOOD_SIGNAL", true)) setSoundVolume("GOOD_SIGNAL", volume);
    if (setSounding("BAD_SIGNAL", true)) setSoundVolume("BAD_SIGNAL", 100 - volume);
}

void MGRadio::stopSignalSound() {
    for (const char* sound : {"GOOD_SIGNAL", "BAD_SIGNAL"}) setSounding(sound, false);
}

void MGRadio::stopAllMGSounds() {
    sounding_.clear();
    stopCasualGroupSounds("RADIO_MG");
}

// --- Rounds

void MGRadio::checkGameState() {
    if (const float distance = getDistanceToTranslator(); distance >= 0 && distance <= cellSize().x * pickRadius) onPointFound();
}

void MGRadio::onPointFound() {
    setGreenLinesShown(true);
    for (size_t bar = 0; bar < std::size(jitters); ++bar)
        if (Node* cover = nodeOf(coverOf(bar))) cover->stopAllActions();
    setDistanceMonitorValue(0);
    ++currentTranslator_;
    if (translatorsRemain()) savedTranslator.set(currentTranslator_);
    else MGCompleteFinishCondition();
    lockMainGui();
    busy_ = true;
    saveFinderCell();
    restart("signal", "got_signal");
    if (!isMGSkipping()) {
        act("shim_light", "add_point" + to_string(currentTranslator_));
        act("lamp_" + to_string(currentTranslator_), "on");
    }
    releaseSliders();
    stopAllMGSounds();
    playSound("RADIO_GREEN");
}

void MGRadio::onNodeActionTrackCompleted(Node* node, const std::string& track) {
    const std::string& name = node->getName();
    if (track == "on" && name.find("lamp_") != name.npos && name.find("_halo") == name.npos) return restart(name, "light");
    if (name != "signal") return;
    if (track == "got_signal") {
        if (!isMGSkipping()) tellOfRound();
        if (translatorsRemain()) restart("signal", "red_pulse");
        else unlockMainGui();
    } else if (track == "off") {
        leaveAllowed_ = true;
        if (isMGSkipping()) tellOfRound();
        leaveWhenAllIsOver();
    }
}

void MGRadio::onNodeCallStrAction(Node*, const std::string& text) {
    if (text == "signal_lost") onSignalLost();
    else if (text == "equalizer_drop") playEqualizerDropAnimation();
}

void MGRadio::onSignalLost() {
    setGreenLinesShown(false);
    if (translatorsRemain()) {
        unlockMainGui();
        playEqualizerDropAnimation();
        return playSignalSound();
    }
    restart("shim_light", "off");
    act("signal", "off");
    playSound("LOST_TRANSMISSION");
}

void MGRadio::tellOfRound() {
    const char* text = roundTexts[(isMGSkipping() ? lampCount : std::min(currentTranslator_, lampCount)) - 1];
    if (translatorsRemain()) return showIdleBBT(text, bbtDuration_);
    const auto over = [this] {
        lastTextOver_ = true;
        leaveWhenAllIsOver();
    };
    say(text, over, bbtDuration_);
}

void MGRadio::leaveWhenAllIsOver() {
    if (leaveAllowed_ && lastTextOver_) leaveMG();
}

void MGRadio::restart(Name name, Name track) {
    if (Node* node = nodeOf(name)) node->stopAllActions();
    act(name, track);
}

void MGRadio::restoreLampsState() {
    for (int number = 1; number <= std::min(currentTranslator_ + (isMGSkipping() ? 1 : 0), lampCount); ++number)
        if (Node* lamp = nodeOf("lamp_" + to_string(number)); lamp && lamp->getNumberOfRunningActions() == 0) act(lamp, "on");
}

void MGRadio::setGreenLinesShown(bool shown) {
    for (const Slider& slider : sliders_)
        if (Node* line = nodeOf(slider.greenLine)) line->setOpacity(shown ? 255 : 0);
}

// The knobs glide to the last translator.
void MGRadio::runMGSkipBehavior() {
    if (!translatorsRemain()) return leaveMG();
    stopAllMGSounds();
    currentTranslator_ = static_cast<int>(searchPoints_.size()) - 1;
    act("shim_light", "add_point" + to_string(currentTranslator_ + 1));
    restoreLampsState();
    const Vec2 from(coordinateOf(sliders_[0]), coordinateOf(sliders_[1]));
    every("Skip", 0, [this, from, to = *getTarget(), elapsed = 0.0f](float seconds) mutable {
        elapsed = std::min(elapsed + seconds, skipGlideTime);
        for (const Slider& slider : sliders_) finderSetPosition(slider, from.lerp(to, elapsed / skipGlideTime).*slider.axis);
        updateDistanceMonitor();
        if (elapsed < skipGlideTime) return;
        stopTimer("Skip");
        for (Slider& slider : sliders_) sliderMoveComplete(slider);
        onPointFound();
    });
}

const SceneLogic<MGRadio> radio{"MG_RADIO", {"DEFAULT"}};
