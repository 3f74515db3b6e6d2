/*
 * Runs one cycle of fade-in, hold and fade-out, where the end of each phase calls the method that
 * starts the next and tells the listener. phase_ records where the cycle stands, which decides
 * whether a request to fade out acts at once or has to wait. The text runs beside this as a
 * sequence on its own label.
 */
#include "Classes/SceneTools/SceneCurtain.h"

#include "Classes/Data/DataManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"

#include <cfloat>

using engine::RefPtr;

namespace {

// Marks the action of the current phase, so that it can be replaced without touching others.
constexpr int curtainPhaseTag = 1;

} // namespace

void SceneCurtain::runCurtainCycle(const sSceneCutainShowInfo& info) {
    info_ = info;
    setContentSize(engine::Stage::get().screen().getDesignSize());
    setBackground(Background::Solid);
    setBackgroundColor({0, 0, 0});
    setSwallowingTouches(true);
    setTouchEnabled(true);

    // Without a fade-in the hold begins inside this call, and the listener hears of the finished
    // fade-in before runCurtainCycle returns.
    const bool fades = info_.fadeInTime > FLT_EPSILON;
    setOpacity(fades ? 0 : 255);
    if (fades) runPhase(Phase::FadingIn, engine::fadeIn(info_.fadeInTime), &SceneCurtain::onBackgroundFadeInActionFinish);
    else onBackgroundFadeInActionFinish();
}

void SceneCurtain::runPhase(Phase phase, RefPtr<engine::FiniteTimeAction> action, void (SceneCurtain::*next)()) {
    phase_ = phase;
    // Stopping the old phase also drops the call at its end; otherwise that could push a newly
    // begun cycle on too early.
    stopAllActionsByTag(curtainPhaseTag);
    runAction(engine::sequence(std::move(action), engine::call([this, next] { (this->*next)(); })))->setTag(curtainPhaseTag);
}

void SceneCurtain::tell(void (SceneCurtainListener::*heard)(const std::string&)) {
    // The id is passed as a copy, because a listener may start another cycle, which overwrites
    // info_ while it still reads the name.
    if (listener_) (listener_->*heard)(std::string(info_.curtainID));
}

void SceneCurtain::onBackgroundFadeInActionFinish() {
    // The listener may remove the curtain; this reference keeps it alive until the method is done.
    const RefPtr<Node> alive(this);
    // The hold starts before the listener is told, so a listener that asks for the fade-out right
    // away finds the phase at Holding and gets it at once.
    runPhase(Phase::Holding, engine::delay(info_.holdTime), &SceneCurtain::onBackgroundDelayComplete);
    showText();
    tell(&SceneCurtainListener::onSceneCurtainFadeInFinish);
}

void SceneCurtain::showText() {
    BStringManager& strings = *BGameManager::getInstance()->getStringManager();
    const sLabelConfig* config = strings.getLabelConfig(info_.textID);
    const auto label = config ? strings.createLabel(info_.textID, config->type == LT_TTF_FONT ? LT_TTF_FONT : LT_BM_FONT) : nullptr;
    if (!label) return;
    // The two kinds of font are different types, hence the generic parameter. The font is a copy,
    // so it must be set again after its size is replaced by the one from the game's main info.
    const auto resize = [&](auto font) {
        font.size = DataManager::getInstance().getGameMainInfo().sceneCurtainFontSize;
        label->setFont(font);
    };
    if (label->getKind() == engine::Label::Kind::TrueType) resize(label->getTrueTypeFont());
    else resize(label->getBitmapFont());

    // A quarter of the label lies below the middle of the screen: 100 high, it reaches from 25
    // below to 75 above.
    label->setAnchorPoint({0.5f, 0.25f});
    label->setPosition(getContentSize().toVec() / 2);
    label->setOpacity(0);
    addChild(label);
    // With the default times the text is gone after 0 + 0 + 4 + 1 = 5 seconds, just as the default
    // hold ends.
    label->runAction(engine::sequence(engine::delay(info_.textDelay), engine::fadeIn(info_.textFadeInTime), engine::delay(info_.textHoldTime),
                                      engine::fadeOut(info_.textFadeOutTime), engine::removeSelf()));
}

void SceneCurtain::onBackgroundDelayComplete() {
    const RefPtr<Node> alive(this);
    tell(&SceneCurtainListener::onSceneCurtainFadeOutBegin);
    // Asked after the listener was told, since it may set the delay there. The phase then stays at
    // Holding until runCurtainFadeOutAction is called.
    if (!fadeOutDelayed_) runCurtainFadeOutAction();
}

void SceneCurtain::runCurtainFadeOutAction() {
    // In the phases Gone and FadingOut a call does nothing, so repeating it doesn't restart the
    // fade.
    if (phase_ == Phase::Holding) runPhase(Phase::FadingOut, engine::fadeOut(info_.fadeOutTime), &SceneCurtain::onBackgroundFadeOutActionFinish);
    // What is to be changed behind it waits for the end of the fade-in; it leaves right after that.
    if (phase_ != Phase::FadingIn) return;
    // The coming hold takes no time, and the cleared flag lets onBackgroundDelayComplete go
    // straight on to the fade-out.
    info_.holdTime = 0;
    fadeOutDelayed_ = false;
}

void SceneCurtain::onBackgroundFadeOutActionFinish() {
    const RefPtr<Node> alive(this);
    // The phase, the flag and the touches are settled before the listener is told, so a new cycle
    // begun there keeps its own values.
    phase_ = Phase::Gone;
    fadeOutDelayed_ = false;
    setTouchEnabled(false);
    tell(&SceneCurtainListener::onSceneCurtainFadeOutFinish);
    if (removeAfterFinish_) removeFromParent();
}
