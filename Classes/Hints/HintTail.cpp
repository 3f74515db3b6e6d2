#include "Classes/Hints/HintTail.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/particles/BMagicManager.h"

using namespace engine;

HintTail::HintTail() : AudioProvider(AudioManager::getInstance()) {}

bool HintTail::init() {
    initEmitter(BGameManager::getInstance()->getMagicManager()->getEmitterByName("ho_fly"));
    setEmitterPositionMode(EPM_EMITTER_ONLY);
    setIsLooped(true);
    setScale(SceneHelper::getContentScaleFactor());
    return true;
}

float HintTail::launch(Node& parent, const Vec2& target, HintTailListener* listener, bool silent) {
    const auto tail = make<HintTail>();
    tail->listener_ = listener;
    parent.addChild(tail);
    if (!silent) tail->playSpecSound(SSG_GUI, "HINT_PRESS");
    return tail->runTail(parent.convertToNodeSpace(sessions::hud()->getHintBtnWorldPos()), parent.convertToNodeSpace(target));
}

RefPtr<BMagicParticle> HintTail::createCircle(Node& parent, const Vec2& target, float scale) {
    const auto circle = createWithEmitterName("circle");
    if (!circle) return nullptr;
    circle->setAnchorPoint(sessions::middle);
    circle->setScale(SceneHelper::getContentScaleFactor() * scale);
    circle->setPosition(parent.convertToNodeSpace(target));
    parent.addChild(circle, INT_MAX);
    return circle;
}

float HintTail::runTail(const Vec2& from, const Vec2& to) {
    const float time = std::max(from.distance(to) / (sessions::screenSize().height * 1.5f), 0.5f);
    setPosition(from);
    runAction(sequence(eased({Ease::PowerOut, 1.25}, moveTo(time, to)), scaleTo(time / 2, SceneHelper::getContentScaleFactor() * 1.5f),
                       call([this] { onTailReachEndPos(); })));
    play();
    return time;
}

void HintTail::onTailReachEndPos() {
    stop();
    if (listener_) listener_->onTailReachEndPos();
}
