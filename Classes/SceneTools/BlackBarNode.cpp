#include "Classes/SceneTools/BlackBarNode.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/SessionCreators.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BGameManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"
#include "engine/ui/Widget.h"

#include <cfloat>

using engine::Node;
using engine::RefPtr;

namespace {

enum BarPhase { FadingIn = 1, Holding, FadingOut, Leaving };

constexpr float forcedFadeTime = 0.25f;

const SessionNode<BlackBarNode> blackBarNode{"UI_BLACK_BAR"};

} // namespace

void BlackBarNode::onNodeSetup() {
    UIAdaptiveView::onNodeSetup();
    background_ = getChildByName("background");
    label_ = NodeHelper::getChild<engine::Label>("background|label", this);
    if (Node* frame = NodeHelper::getChild("background|frame", this))
        frame->setContentSize({engine::Stage::get().screen().getVisibleRect().size.width, frame->getContentSize().height});
    if (const Node* mark = getChildByName("pos_for_ho")) hiddenObjectsY_ = mark->getPositionY();
}

void BlackBarNode::setListener(BlackBarListener* listener) {
    if (listener) listener_ = listener;
}

BlackBarNode::Timings BlackBarNode::timings() const {
    const sGameMainInfo& tuning = DataManager::getInstance().getGameMainInfo();
    if (sceneType_ == ST_LOCATION) return {tuning.bbtLcFadeInTime, tuning.bbtLcFadeOutTime, tuning.bbtLcMinShowTime};
    return {tuning.bbtMgHoFadeInTime, tuning.bbtMgHoFadeOutTime, tuning.bbtMgHoMinShowTime};
}

// As long as it is heard, and as long as it takes to read.
void BlackBarNode::calculateShowTime(float wanted) {
    const std::string text = BGameManager::getInstance()->getStringManager()->getString(textID_);
    showTime_ = std::max({timings().minShow, wanted, dataHelper::getReadingTime(text)});
}

// --- The text

float BlackBarNode::runWithParams(const std::string& textID, bool reportStoryPoints, float showTime, eSceneType sceneType) {
    if (textID.empty()) return 0;
    const RefPtr<Node> alive(this);
    textID_ = textID;
    sceneType_ = sceneType;
    owesEndPoint_ = reportStoryPoints;
    owesEndNotice_ = true;
    calculateShowTime(showTime);
    if (listener_) listener_->onBBTStarted(textID_);
    if (reportStoryPoints) StoryLine::getInstance().notifyStoryPointReached(textID_ + "@START");

    setAnchorPoint({0.5f, 0});
    setPosition(getContentSize().width / 2, getPositionY());
    showText();
    if (sceneType_ == ST_HIDDEN) turnHOModeOn();
    onBBFadeInStart();
    return timings().fadeIn + showTime_ + timings().fadeOut;
}

void BlackBarNode::showText() {
    auto* label = static_cast<engine::Label*>(label_.get());
    if (!label) return;
    background_->setCascadeOpacity(true);
    background_->setOpacity(0);
    std::string text = BGameManager::getInstance()->getStringManager()->getString(textID_);
    if (PlayerProfile::getInstance().isCurrentLanguageKorean()) {
        label->setString(text);
        const float width = label->getContentSize().width;
        label->setDimensions({});
        text = dataHelper::preformatKoreanString(text, *label, width);
        label->setMaxLineWidth(width);
        label->setDimensions({width, 0});
    }
    label->setString(text);
    adaptBackgroundContentSize();
}

// The frame grows by the lines that it wasn't drawn for, around its anchor. So does the background, which takes the taps, and may be all there is.
void BlackBarNode::adaptBackgroundContentSize() {
    const auto& label = static_cast<const engine::Label&>(*label_);
    Node* frame = background_->getChildByName("frame");
    const float height = background_->getContentSize().height;
    const float lineHeight = label.getLineHeight() * label.getScaleY();
    if (label.getLineCount() < 2 || height <= 0 || lineHeight <= 0) return;
    // Half a line is the least that text needs around it.
    const int drawnFor = std::max(1, static_cast<int>((frame ? frame->getContentSize().height * frame->getScaleY() : height) / lineHeight - 0.5f));
    const float furtherLines = static_cast<float>(std::max(static_cast<int>(label.getLineCount()) - drawnFor, 0)) * lineHeight;
    for (Node* part : {frame, background_.get()})
        if (part) part->setContentSize({part->getContentSize().width, part->getContentSize().height + furtherLines});
    // What was in its middle still is.
    for (const auto& child : background_->getChildren()) child->setPositionY(child->getPositionY() * (height + furtherLines) / height);
}

void BlackBarNode::turnHOModeOn() {
    if (background_ && std::abs(hiddenObjectsY_) > FLT_EPSILON) background_->setPositionY(hiddenObjectsY_);
}

// --- Its phases. A bar whose view is damaged keeps their time all the same, for the story waits for its end.

Node& BlackBarNode::fader() { return background_ ? *background_ : *this; }

void BlackBarNode::runPhase(int tag, RefPtr<engine::FiniteTimeAction> action, void (BlackBarNode::*next)()) {
    stopBBBehaviourActions();
    const auto goOn = engine::call([this, next] {
        const RefPtr<Node> alive(this);
        (this->*next)();
    });
    fader().runAction(engine::sequence(std::move(action), goOn))->setTag(tag);
}

void BlackBarNode::onBBFadeInStart() {
    initTouchEventListener();
    runPhase(FadingIn, engine::fadeIn(timings().fadeIn), &BlackBarNode::onBBDelayStart);
}

void BlackBarNode::onBBDelayStart() {
    runPhase(Holding, engine::delay(showTime_), &BlackBarNode::onBBFadeOutStart);
    if (listener_) listener_->onBBTDelayStarted(textID_);
}

void BlackBarNode::onBBFadeOutStart() { runPhase(FadingOut, engine::fadeOut(timings().fadeOut), &BlackBarNode::notifyListenerBBTFinished); }

// Each once: the story may answer the point with the next text, which stops this one.
void BlackBarNode::notifyListenerBBTFinished() {
    if (std::exchange(owesEndPoint_, false)) StoryLine::getInstance().notifyStoryPointReached(textID_ + "@END");
    if (std::exchange(owesEndNotice_, false) && listener_) listener_->onBBTFinished(this, textID_);
}

void BlackBarNode::initTouchEventListener() {
    auto* widget = dynamic_cast<engine::Widget*>(background_.get());
    if (!widget) return;
    widget->setTouchEnabled(true);
    widget->setTouchCallback([this](engine::Widget&, engine::TouchPhase phase) {
        if (phase == engine::TouchPhase::Ended) onTapped();
    });
}

void BlackBarNode::setKeepsTaps(bool keeps) {
    if (auto* widget = dynamic_cast<engine::Widget*>(background_.get())) widget->setSwallowingTouches(keeps);
}

bool BlackBarNode::isBeingTapped() const { return tappedAt_ == engine::Stage::get().time(); }

void BlackBarNode::onTapped() {
    if (!isVisible()) return;
    tappedAt_ = engine::Stage::get().time();
    if (fader().getActionByTag(Holding)) skip();
}

float BlackBarNode::runFromBegin(bool reportStoryPoints) {
    // The board below may answer the very tap that has ended a remark with the same remark.
    if (!reportStoryPoints && isBeingTapped() && fader().getActionByTag(FadingOut)) return timings().fadeOut;
    const RefPtr<Node> alive(this);
    fader().stopAllActionsByTag(Leaving);
    fader().setOpacity(255);
    setVisible(true); // it may just have been paused
    owesEndNotice_ = true;
    const float duration = showTime_ + timings().fadeOut;
    onBBDelayStart();
    if (reportStoryPoints && !std::exchange(owesEndPoint_, true)) StoryLine::getInstance().notifyStoryPointReached(textID_ + "@START");
    return duration;
}

void BlackBarNode::skip() {
    if (!fader().getActionByTag(Leaving)) onBBFadeOutStart();
}

void BlackBarNode::stopBBBehaviourActions() {
    for (const int phase : {FadingIn, Holding, FadingOut}) fader().stopAllActionsByTag(phase);
}

bool BlackBarNode::isFadingIn() { return fader().getActionByTag(FadingIn); }

void BlackBarNode::forcePause() { fader().pause(); }
void BlackBarNode::forceResume() { fader().resume(); }

void BlackBarNode::forceStop() {
    if (!fader().getActionByTag(Leaving)) runPhase(Leaving, engine::fadeOut(forcedFadeTime), &BlackBarNode::forceStopWithoutFade);
}

void BlackBarNode::forceStopWithoutFade() {
    const RefPtr<Node> alive(this);
    stopBBBehaviourActions();
    notifyListenerBBTFinished();
    removeFromParent();
}
