/*
 * Shows the "TEST" view, wires its sound buttons and holds a skeleton at a chosen moment. One
 * table ties the name of a button to the AudioProvider method it calls: onSceneInit finds the
 * buttons by it, onWidgetEvent the method. A further button needs a row there and a node of that
 * name in the view.
 */
#include "Classes/Debug/TestScene.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Resources/ViewsLoader.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/core/Log.h"
#include "engine/ui/Button.h"

namespace {

constexpr std::pair<const char*, void (AudioProvider::*)(eSpecSoundsGroup, const std::string&)> soundButtons[] = {
    {"play", &AudioProvider::playSpecSound}, {"pause", &AudioProvider::pauseSpecSound},
    {"resume", &AudioProvider::resumeSpecSound}, {"stop", &AudioProvider::stopSpecSound}};

} // namespace

engine::RefPtr<BScene> TestScene::create(const BValue& params) { return engine::make<TestScene>(params); }

TestScene::TestScene() : AudioProvider(AudioManager::getInstance()) {}

void TestScene::onSceneInit(const BValue&) {
    const auto view = ViewsLoader::getInstance().createView("TEST", "");
    if (!view) return;
    addCentred(view, 10000);
    for (const auto& [name, action] : soundButtons)
        if (auto* button = NodeHelper::getChild<engine::Button>(name, view.get()))
            button->setClickCallback([this](engine::Widget& clicked) { onWidgetEvent(clicked); });
}

void TestScene::onSceneOpen(const BValue&) {
    lockAnimation_ = NodeHelper::getChild<BSpineAnimation>("TEST|lock", this);
    if (!lockAnimation_) return;
    // Started and paused at once, so that the track is there for setAnimPercent to move but
    // doesn't run by itself.
    lockAnimation_->playTrack("action_2");
    lockAnimation_->pauseAnimation();
}

void TestScene::onWidgetEvent(const engine::Widget& button) {
    for (const auto& [name, action] : soundButtons)
        if (button.getName() == name) (this->*action)(SSG_TRANSITIONS, "DEF_STEPS");
}

void TestScene::setAnimPercent(float percent) {
    engine::log("percent %f", percent);
    // From 0 to 100, not clamped: in a track of 2 seconds, 25 gives 2 * 25 / 100 = 0.5.
    if (lockAnimation_) lockAnimation_->setCurTrackTime(lockAnimation_->getMaxTrackTime() * percent / 100);
}
