/*
 * Turns touches into steps of the comic and runs its two buttons. A touch on a button only presses
 * it; the release plays its track and then onButtonReleased acts, while a tap elsewhere moves on
 * at once. The skip button stays hidden until quick tapping brings it out.
 */
#include "Classes/Cutscenes/CSPlayer.h"

#include "Classes/Cutscenes/Nodes/QVCSPage.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/nodes/BClippingNode.h"
#include "corvel/view/BGDManager.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

using engine::Node;
using engine::Touch;

void CSPlayer::createPlayerUI() {
    if (const auto ui = ViewsLoader::getInstance().createView("UI_CUTSCENES_PLAYER", "")) {
        continueButton_ = NodeHelper::getChild<BClippingNode>("continue", ui.get());
        skipButton_ = NodeHelper::getChild<BClippingNode>("skip", ui.get());
        // The buttons move over to the player, and the rest of the view isn't kept.
        for (Node* button : {continueButton_, skipButton_})
            if (button) SceneHelper::changeParentNodeWithPositionRecalc(button, this);
    }

    const auto touches = engine::TouchListener::create();
    touches->setSwallowing(true);
    touches->onBegan = [this](Touch& touch, engine::Event&) {
        onTouchBegan(touch);
        // Claims the touch even if onTouchBegan ignored it; otherwise its end wouldn't come here.
        return true;
    };
    touches->onMoved = [this](Touch& touch, engine::Event&) { onTouchMoved(touch); };
    touches->onEnded = [this](Touch& touch, engine::Event&) { onTouchEnded(touch); };
    touches->onCancelled = [this](Touch&, engine::Event&) { releaseButton(); };
    engine::Stage::get().events().add(touches, *this);
}

// --- Buttons

void CSPlayer::chooseActiveButton() {
    // Auto-play leaves no use for the continue button, so the skip button may take its place.
    if (page_.node->isContinueButtonEnabled() && !DataManager::getInstance().getComicsAutoPlayEnable()) {
        activeButton_ = continueButton_;
        playOnActiveButton("button_show");
    } else {
        activeButton_ = page_.node->isSkipButtonEnabled() ? skipButton_ : nullptr;
    }
}

bool CSPlayer::playOnActiveButton(const std::string& track, std::initializer_list<const char*> instead) {
    if (!activeButton_) return false;
    // Opposite tracks would pull at the same button, so they are stopped first. The result is
    // false if there is no button or no such track.
    for (const char* stopped : instead) BGameManager::getInstance()->getBGDManager()->stopActionTrack(activeButton_, stopped);
    return playNodeActionTrack(activeButton_, track, TAG_TRACK);
}

// Between two pages.
void CSPlayer::restActiveButton() {
    if (activeButton_ == continueButton_) playOnActiveButton("button_hide", {"button_show"});
    else holdSkipButton();
}

// It goes away by itself after a while; this gives it more time.
void CSPlayer::holdSkipButton() {
    // "button_hold" is also among the stopped tracks, so its time starts from the beginning.
    if (holdEnabled_) playOnActiveButton("button_hold", {"button_show", "button_hold"});
}

bool CSPlayer::isOnActiveButton(const Touch& touch) const {
    // The button is a child of the player, so its box is in the player's coordinates.
    return activeButton_ && activeButton_->getBoundingBox().contains(convertToNodeSpace(touch.location));
}

void CSPlayer::releaseButton() {
    // The exchange lets one press be released just once, whether by moving off, ending or
    // cancelling. Without a release track the button acts right here.
    if (std::exchange(pressedInside_, false) && !playOnActiveButton("button_to_normal", {"button_to_pressed"})) onButtonReleased(activeButton_);
}

// A button acts once it is up again.
void CSPlayer::onButtonReleased(Node* button) {
    if (button == skipButton_ && skipRequested_) skip();
    if (button == continueButton_ && std::exchange(clicksLocked_, false)) showNextBubble();
}

// --- Taps

bool CSPlayer::isWaitingForTap() const { return acceptsTaps() && isFrameShown(); }

// Impatience brings the skip button out. Each tap counts twice, as the finger goes down and up.
bool CSPlayer::is3Clicks() {
    // Touches at 0, 0.1 and 0.3 bring the button out on the second press. At 0, 0.1 and 0.7 the
    // first is too old and is dropped, and the count goes on from 0.1.
    constexpr double patience = 0.5995;
    if (!activeButton_ || activeButton_ != skipButton_ || skipShown_) return false;
    tapTimes_.push_back(engine::Stage::get().time());
    if (tapTimes_.size() < 3) return false;
    if (tapTimes_.back() - tapTimes_.front() > patience) {
        tapTimes_.pop_front();
        return false;
    }
    tapTimes_.clear();
    skipShown_ = true;
    playOnActiveButton("button_show");
    return true;
}

void CSPlayer::onTouchBegan(const Touch& touch) {
    if (state_ == State::Hiding) return;
    const bool maySkip = skipShown_ && !skipRequested_ && activeButton_ == skipButton_;
    // is3Clicks records the touch, so the order matters: taps count even while a frame is still
    // coming, but not once skipping is possible.
    if (!maySkip && !(acceptsTaps() && !is3Clicks() && isFrameShown())) return;
    pressedInside_ = isOnActiveButton(touch);
    if (pressedInside_) playOnActiveButton("button_to_pressed", {"button_to_normal"});
}

void CSPlayer::onTouchMoved(const Touch& touch) {
    // A finger that slides off and comes back doesn't press the button again.
    if (!isOnActiveButton(touch)) releaseButton();
}

void CSPlayer::onTouchEnded(const Touch& touch) {
    if (state_ == State::Hiding) return;
    // Both skipping and moving on may release the player.
    const engine::RefPtr<CSPlayer> alive(this);
    // Read before releaseButton clears pressedInside_.
    const bool clicked = pressedInside_ && isOnActiveButton(touch);
    if (skipShown_ && !skipRequested_ && activeButton_ == skipButton_) {
        // Set before releaseButton, as onButtonReleased skips only if this is true. A tap beside
        // the button gives it more time instead.
        skipRequested_ = clicked;
        if (!clicked) holdSkipButton();
    }

    const bool counts = acceptsTaps() && !is3Clicks();
    if (counts && bubbleShown_) stopAllActiveVO();
    const bool movesOn = counts && isFrameShown(), byButton = clicked && activeButton_ == continueButton_;
    // A click on the continue button is passed to onButtonReleased by this flag, and the last line
    // leaves it out, so one tap makes one step.
    if (movesOn && byButton) clicksLocked_ = true;
    releaseButton();
    if (movesOn && !byButton) showNextBubble();
}
