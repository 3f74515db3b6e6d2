#include "Classes/Nodes/Story/QVCharSceneAvatar.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Nodes/Story/TapOutline.h"
#include "Classes/SceneTools/BlackBarNode.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/DrawNode.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"

QVCharSceneAvatar::QVCharSceneAvatar(engine::Node& node) : node_(node) { node.setIsAutoCreate(false); }

QVCharSceneAvatar::~QVCharSceneAvatar() = default;

void QVCharSceneAvatar::removeAvatarNode() {
    removed_ = true;
    node_.removeFromParent();
}

// --- Taps

void QVCharSceneAvatar::setupLogicState(const sCharacterLogicState* state) {
    if (std::exchange(logicState_, state) != state) determineIsTouchEnabled();
}

void QVCharSceneAvatar::determineIsTouchEnabled() {
    if (!logicState_) return;
    setIsTouchEnabled(false);
    setIsTouchEnabled(!logicState_->idleBlackBarText.empty() || !logicState_->idleDialog.empty() || logicState_->touchable);
}

void QVCharSceneAvatar::setIsTouchEnabled(bool enabled) {
    if (enabled == isTouchEnabled()) return;
    engine::EventDispatcher& events = engine::Stage::get().events();
    if (!enabled) return events.remove(std::exchange(touches_, nullptr).get());
    touches_ = engine::TouchListener::create();
    touches_->setSwallowing(true);
    touches_->onBegan = [this](engine::Touch& touch, engine::Event&) { return checkTouchPos(touch.location); };
    touches_->onEnded = [this](engine::Touch& touch, engine::Event&) {
        if (checkTouchPos(touch.location)) notifyListenerTouchEnd();
    };
    events.add(touches_, node_);
}

bool QVCharSceneAvatar::checkTouchPos(const engine::Vec2& world) const { return tapOutline::contains(node_, world); }

void QVCharSceneAvatar::notifyListenerTouchEnd() {
    if (!logicState_ || !avatarListener_) return;
    // One tap too many at the end of a talk would end the text that follows it before anybody can read it.
    const IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
    auto* text = dynamic_cast<BlackBarNode*>(hud ? hud->getGuiElement(MGE_BLACK_BAR) : nullptr);
    if (text && text->isFadingIn()) return;
    const engine::RefPtr alive(&node_);
    const sCharacterLogicState& state = *logicState_;
    QVCharSAListener& listener = *avatarListener_;
    if (!state.storyDialog.empty() && listener.onQVCharSAPlayStoryDialog(state.storyDialog)) return;
    if (!state.idleDialog.empty()) listener.onQVCharSAPlayIdleDialog(state.idleDialog);
    if (!state.idleBlackBarText.empty()) listener.onQVCharSAPlayIdleBBT(state.idleBlackBarText);
    if (state.touchable) listener.onQVCharSATouched(csaCharID_, csaState_);
}

// --- Whom it stands for

void QVCharSceneAvatar::setCSACharID(const std::string& id) {
    if (id == csaCharID_) return;
    csaCharID_ = id;
    csaState_.clear();
    updateDebugLabel();
}

void QVCharSceneAvatar::setCSASceneID(const std::string& id) {
    if (id == csaSceneID_) return;
    csaSceneID_ = id;
    csaSceneMode_.clear();
    setCSAState({});
}

void QVCharSceneAvatar::setCSASceneMode(const std::string& mode) {
    if (mode == csaSceneMode_) return;
    csaSceneMode_ = mode;
    setCSAState({});
}

void QVCharSceneAvatar::setCSAState(const std::string& state) {
    csaState_ = state;
    updateDebugLabel();
}

// --- For whoever lays scenes out

void QVCharSceneAvatar::setIsShowDebugInfo(bool show) {
    if (show == isShowDebugInfo()) return;
    if (!show) {
        std::exchange(debugDraw_, nullptr)->removeFromParent();
        return std::exchange(debugLabel_, nullptr)->removeFromParent();
    }
    debugDraw_ = engine::DrawNode::create(2);
    debugLabel_ = engine::Label::create("", engine::SystemFont{"Helvetica", 30});
    debugLabel_->setColor({255, 255, 0});
    debugLabel_->setAlignment(engine::HorizontalAlign::Center, engine::VerticalAlign::Center);
    debugLabel_->setShadow({0, 0, 0});
    node_.addChild(debugDraw_, 1000);
    node_.addChild(debugLabel_, 999);
    updateDebugInfo();
}

void QVCharSceneAvatar::updateDebugInfo() {
    updateDebugDraw();
    updateDebugLabel();
}

void QVCharSceneAvatar::updateDebugDraw() {
    if (!debugDraw_) return;
    constexpr engine::Color4F magenta(1, 0, 1);
    debugDraw_->clear();
    if (const BGDPoly* outline = tapOutline::find(node_)) debugDraw_->drawPolygon(*outline, true, magenta);
    else debugDraw_->drawRect({}, node_.getContentSize().toVec(), magenta);
}

void QVCharSceneAvatar::updateDebugLabel() {
    if (!debugLabel_) return;
    const sCharacterAvatarInfo* character = DataManager::getInstance().getCharacterAvatarInfo(csaCharID_);
    const std::string name = character ? BGameManager::getInstance()->getStringManager()->getString(character->nameID) : "--UNDEF--";
    debugLabel_->setString('"' + (name.empty() ? "--ANON--" : name) + "\"\n" + csaState_);
    debugLabel_->setPosition(node_.getContentSize().toVec() / 2);
    BCommonHelper::adjustNodeToSizeProportionally(debugLabel_.get(), node_.getContentSize(), false);
}
