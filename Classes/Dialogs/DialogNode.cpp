#include "Classes/Dialogs/DialogNode.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogPortrait.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/SessionCreators.h"
#include "Classes/SceneTools/NodeCloner.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Button.h"

using engine::Node;
using engine::RefPtr;

namespace {

const SessionNode<DialogNode> dialogNode{"DIALOG_NODE"};

// The player's own character, whom the camera has no need to look for.
constexpr std::string_view protagonist = "CHAR_RADOZ";

Node* childOf(const Node* parent, const std::string& name) { return parent ? parent->getChildByName(name) : nullptr; }

void placeAtBoxHeight(Node* node) {
    const float y = DataManager::getInstance().getGameMainInfo().dialogBoxPosY;
    if (node && y > 0) node->setPositionY(y);
}

} // namespace

DialogNode::sNodeParams::sNodeParams(Node* part) : node(part) {
    if (!part) return;
    size = part->getContentSize();
    position = part->getPosition();
    scale = part->getScale();
}

DialogNode::DialogNode() : AudioProvider(AudioManager::getInstance()) {}

// --- The view

void DialogNode::onNodeSetup() {
    UIAdaptiveView::onNodeSetup();
    container_ = getChildByName("dialog_container");
    initDialogBoxParams();
    initButtonsParams();
}

void DialogNode::initDialogBoxParams() {
    Node* box = childOf(container_.node.get(), "dialog_box");
    if (!box) return;
    box->setVisible(false);
    placeAtBoxHeight(box);
    box_ = box;
    portrait_ = childOf(box, "avatar_box");
    textBox_ = childOf(box, "text_box");
    name_ = childOf(textBox_.node.get(), "char_name");
    if (Node* back = childOf(box, "dialog_box_back"))
        back->setContentSize({engine::Stage::get().screen().getVisibleRect().size.width, back->getContentSize().height});
}

void DialogNode::initButtonsParams() {
    for (size_t i = 0; i < choices_.size(); ++i) {
        auto* button = dynamic_cast<engine::Button*>(childOf(container_.node.get(), "btn_select_" + std::to_string(i + 1)));
        if (!button) continue;
        button->setTag(static_cast<int>(i));
        button->setVisible(false);
        button->setTouchCallback([this](engine::Widget& touched, engine::TouchPhase phase) { onChoiceButtonTouched(touched, phase); });
        placeAtBoxHeight(button);
        choices_[i] = {button, childOf(button, "fill_clip")};
    }
}

engine::Rect DialogNode::getDialogBoxBoundingBox() const { return box_ ? box_->getBoundingBox() : engine::Rect(); }

float DialogNode::getChoiceButtonsWorldPosY() const {
    const sNodeParams& button = choices_[0].button;
    return button ? container_->convertToWorldSpace(button->getPosition() + button->getContentSize().toVec() / 2).y : 0;
}

engine::Widget* DialogNode::getDialogHistoryButton() const { return dynamic_cast<engine::Button*>(childOf(box_.node.get(), "btn_dialog_history")); }

void DialogNode::showDialogHistoryButton() {
    if (state_ == DS_COMPLETING) return;
    BGameManager::getInstance()->getBGDManager()->stopActionTrack(getDialogHistoryButton(), "hide");
    BGameManager::getInstance()->getBGDManager()->playActionTrack(getDialogHistoryButton(), "show");
}

void DialogNode::hideDialogHistoryButton() {
    BGameManager::getInstance()->getBGDManager()->stopActionTrack(getDialogHistoryButton(), "show");
    BGameManager::getInstance()->getBGDManager()->playActionTrack(getDialogHistoryButton(), "hide");
}

// Taps wait for its end. That of a track that the view lacks comes with the next frame, so that the player can go on.
void DialogNode::playNodeActionTrack(Node* node, const std::string& track) {
    incrementActionCount();
    if (BGameManager::getInstance()->getBGDManager()->playActionTrack(node, track)) return node->setNodeExtListener(this);
    engine::logError("[DialogNode::playNodeActionTrack] \"DLG_NODE\" has no track \"%s\"", track.c_str());
    for (const sNodeParams* part : {&box_, &choices_[0].button, &choices_[1].button})
        if (*part) (*part)->setOpacity(255);
    runAction(engine::call([this, track] { onTrackEnded(track); }));
}

void DialogNode::onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) { onTrackEnded(track); }

void DialogNode::onTrackEnded(const std::string& track) {
    const RefPtr alive(this);
    if (track == "dlg_box_show") {
        decrementActionCount();
    } else if (track == "choice_btns_show") {
        setButtonsTouchEnabled(true);
        decrementActionCount();
        tell(&DialogNodeListener::onDialogChoicesFinishToShow, this, dialogID_, speech_);
    } else if (track == "choice_made") {
        resetButtonsState();
        if (state_ == DS_CHOICES) setupChoicePath();
        decrementActionCount();
    } else if (track == "dlg_box_hide") {
        tell(&DialogNodeListener::onDialogCompleted, this, dialogID_);
        removeFromParent();
    }
}

// --- From speech to speech

void DialogNode::pushDialogInfo(const sDialogInfo* info) {
    if (info && state_ == DS_IDLE && !lineWaits_) dialog_ = *info;
}

void DialogNode::setDialogState(eDialogState state) {
    const bool starts = state_ == DS_IDLE && state != DS_IDLE;
    state_ = state;
    if (starts) tell(&DialogNodeListener::onDialogStarts, this, dialogID_);
}

void DialogNode::play(float) {
    if (dialog_ && state_ == DS_IDLE && !lineWaits_) setupLine(dialog_->firstSpeechID);
}

void DialogNode::continueDialog() {
    if (actionCount_ > 0) return;
    if (state_ == DS_IDLE) return stop();
    if (state_ == DS_SPEECH) return setupLine(speech_->next);
    if (state_ != DS_CHOICE_SPEECH) return;
    // What was chosen and paid for before isn't asked again.
    if (isDialogChoicePaid()) setupChoicePath();
    else showButtons();
}

void DialogNode::stop() {
    if (state_ == DS_COMPLETING) return;
    const RefPtr alive(this);
    lineWaits_ = false;
    resetButtonsState();
    setDialogState(DS_COMPLETING);
    tell(&DialogNodeListener::onDialogStartCompleting, this, dialogID_);
    playNodeActionTrack(box_.node.get(), "dlg_box_hide");
}

void DialogNode::setupLine(int speechID) {
    const sDialogSpeechInfo* speech = dialog_->findSpeech(speechID);
    if (!speech) return stop();
    const RefPtr alive(this);
    incrementActionCount();
    speech_ = speech;
    nameChanged_ = speech->characterID.empty() || speech->characterID != speaker_;
    avatarChanged_ = std::exchange(lastEmotion_, speech->emotion) != speech->emotion || nameChanged_;

    // The camera has nowhere to go for a voice from nowhere.
    if (!stepDelayed_ || speech->characterID.empty() || !nameChanged_) return playLine();
    speaker_ = speech->characterID;
    lineWaits_ = true;
    const std::string interlocutor = getFirstInterlocutor();
    tell(&DialogNodeListener::onDialogCharacterChanged, this, interlocutor.empty() ? speech->characterID : interlocutor);
}

std::string DialogNode::getFirstInterlocutor() const {
    if (speech_->id != dialog_->firstSpeechID) return {};
    for (const sDialogSpeechInfo* speech : dialog_->walkSpeeches(speech_->id, &sDialogSpeechInfo::next))
        if (!speech->characterID.empty() && speech->characterID != protagonist) return speech->characterID;
    return {};
}

void DialogNode::playDelayedStep() {
    if (std::exchange(lineWaits_, false)) playLine();
}

void DialogNode::playLine() {
    const RefPtr alive(this);
    const bool opens = state_ == DS_IDLE;
    setDialogState(speech_->choices.empty() ? DS_SPEECH : DS_CHOICE_SPEECH);
    updateMessageText();
    updateDialogBoxText();
    updateCharacterInfo();
    if (!opens) showDialogBoxContent();
    tell(&DialogNodeListener::onDialogShowNextSpeech, this, speech_);
    if (!speech_->speechMark.empty()) tell(&DialogNodeListener::onDialogSpeechMarkTriggered, this, speech_->speechMark);

    if (opens && box_ && state_ != DS_COMPLETING) {
        box_->setOpacity(0);
        box_->setVisible(true);
        playNodeActionTrack(box_.node.get(), "dlg_box_show");
    }
    decrementActionCount();
}

// --- What the box shows

void DialogNode::updateMessageText() {
    Node *shown = childOf(textBox_.node.get(), "message_text_tight"), *other = childOf(textBox_.node.get(), "message_text_wide");
    if (speech_->isOnRight() && speech_->wide) std::swap(shown, other);
    message_ = shown;
    if (shown) shown->setVisible(true);
    if (other) other->setVisible(false);
}

void DialogNode::updateDialogBoxText() {
    if (textBox_) textBox_->setPositionX(speech_->isOnRight() ? box_.size.width - textBox_.position.x - textBox_.size.width : textBox_.position.x);
    auto* label = dynamic_cast<engine::Label*>(message_.node.get());
    if (!label) return;
    if (!PlayerProfile::getInstance().isCurrentLanguageKorean()) return label->setString(speech_->text);

    const engine::Size limits(label->getContentSize().width, label->getDimensions().height);
    label->setMaxLineWidth(0);
    label->setDimensions({0, limits.height});
    label->setString(dataHelper::preformatKoreanString(speech_->text, *label, limits.width));
    label->setMaxLineWidth(limits.width);
    label->setDimensions(limits);
}

void DialogNode::updateCharacterInfo() {
    if (portrait_ && avatarChanged_) updateCharacterAvatarImage();
    if (portrait_) portrait_->setPositionX(speech_->isOnRight() ? box_.size.width - portrait_.position.x : portrait_.position.x);
    if (auto* label = dynamic_cast<engine::Label*>(name_.node.get())) label->setString(dialogPortrait::speakerName(*speech_));
    if (speaker_ == speech_->characterID) return;
    speaker_ = speech_->characterID;
    tell(&DialogNodeListener::onDialogCharacterChanged, this, speech_->characterID);
}

void DialogNode::updateCharacterAvatarImage() {
    portrait_->removeAllChildren();
    portrait_->setAnchorPoint({0.5f, 0});
    // Flattened, so that the face doesn't show through the head while they fade.
    if (engine::Sprite* layers = dialogPortrait::showFromView(*portrait_.node, *speech_)) NodeCloner::create(layers, false);
    else if (const sCharacterAvatarInfo* character = dialogPortrait::findSpeaker(*speech_))
        dialogPortrait::showFromRecord(*portrait_.node, *character, *speech_);
}

// What has changed fades in; taps wait for the text.
void DialogNode::showDialogBoxContent() {
    const float seconds = DataManager::getInstance().getGameMainInfo().dialogContentFadeTime;
    const auto fadeIn = [seconds](const sNodeParams& part, std::function<void()> then) {
        part->setOpacity(0);
        part->runAction(engine::sequence(engine::fadeIn(seconds), engine::call(std::move(then))));
    };
    if (portrait_ && avatarChanged_) fadeIn(portrait_, [] {});
    if (name_ && nameChanged_) fadeIn(name_, [] {});
    if (!message_) return;
    incrementActionCount();
    fadeIn(message_, [this] { decrementActionCount(); });
}
