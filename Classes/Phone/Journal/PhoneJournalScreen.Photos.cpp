#include "Classes/Phone/Journal/PhoneJournalScreen.h"

#include "Classes/Data/GameMainInfo.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Phone/PhotoStorage.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/render/DrawNode.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Layout.h"

using namespace engine;
using namespace phone;

namespace {

constexpr const char* holderName = "big_photo_sprite";
constexpr int pulseTag = 0, shortSwipeTag = 1, fadeTag = 2;
constexpr float gapBetweenPhotos = 35;

// From one photo to its neighbour.
float strideIn(const Node& frame) { return frame.getContentSize().width + gapBetweenPhotos; }

} // namespace

void PhoneJournalScreen::onCustomEvent(const std::string& event, const BValue& value) {
    if (!value.checkType(BValue::STRING)) {
        if (event == "CLOSE_BIG_PHOTO" && whiteBarVisible_) closeBigPhoto();
        return;
    }
    const auto found = photoWidgets_.find(value.getString());
    if (found == photoWidgets_.end()) return;
    const auto [photo, scale] = found->second;
    if (event == "JRNL_PHOTO_PULSE")
        runAnew(photo, pulseTag, repeatForever(sequence(eased(Ease::SineOut, scaleTo(0.5, scale * 1.1f)), eased(Ease::SineIn, scaleTo(0.5, scale)))));
    if (event == "JRNL_PHOTO_STOP_PULSE") runAnew(photo, pulseTag, scaleTo(0.2, scale));
}

// --- Showing

void PhoneJournalScreen::updateBigPhotoIDsDiversity() {
    bigPhotos_.clear();
    for (const auto& [number, day] : days_)
        for (const sJournalNoteInfo* note : day.notes)
            for (const sJournalNoteContentUnitInfo& unit : note->content)
                for (const sJournalNotePhotoInfo& photo : unit.photos)
                    if (unit.textStrID.empty()) bigPhotos_.push_back({getPhotoKey(photo, note->noteID), &photo});
}

size_t PhoneJournalScreen::getAdjacentBigPhoto(eDirection direction) const {
    return (*shownPhoto_ + (direction == NEXT ? 1 : bigPhotos_.size() - 1)) % bigPhotos_.size();
}

void PhoneJournalScreen::openBigPhoto(const std::string& key) {
    updateBigPhotoIDsDiversity();
    const auto found = std::ranges::find(bigPhotos_, key, &BigPhoto::key);
    if (!photoFrame_ || found == bigPhotos_.end() || !customizeBigPhoto(found - bigPhotos_.begin())) return;
    photoFrame_->setVisible(true);
    setVisibilityOfWhiteBarAndCloseBtn(true);
    KeyboardManager::getInstance().addHandlerToChain(this);
}

void PhoneJournalScreen::closeBigPhoto() {
    if (!std::exchange(shownPhoto_, std::nullopt)) return;
    changingPhoto_ = false;
    photoFrame_->setCustomID("");
    photoFrame_->setVisible(false);
    child(photoFrame_, holderName)->removeFromParent();
    KeyboardManager::getInstance().delHandlerFromChain(this);
}

// The holder carries the photo, and its neighbours beyond the frame's edges and a black bar.
bool PhoneJournalScreen::customizeBigPhoto(size_t index) {
    const RefPtr<Node> shown = createClipping(index), holder = Node::create();
    if (!shown) return false;
    shownPhoto_ = index;
    holder->addChild(shown);
    for (const eDirection side : {PREVIOUS, NEXT}) {
        const RefPtr<Node> neighbour = bigPhotos_.size() > 1 ? createClipping(getAdjacentBigPhoto(side)) : nullptr;
        if (!neighbour) continue;
        neighbour->setPositionX(side == NEXT ? strideIn(*photoFrame_) : -strideIn(*photoFrame_));
        holder->addChild(neighbour, 0, side == NEXT ? "right_photo_sprite" : "left_photo_sprite");
    }
    const Size& size = photoFrame_->getContentSize();
    const auto bars = DrawNode::create();
    bars->drawSolidRect({-gapBetweenPhotos, 0}, {0, size.height}, {0, 0, 0, 1});
    bars->drawSolidRect({size.width, 0}, {size.width + gapBetweenPhotos, size.height}, {0, 0, 0, 1});
    holder->addChild(bars, 10);
    if (Node* previous = child(photoFrame_, holderName)) previous->removeFromParent();
    photoFrame_->addChild(holder, 0, holderName);
    photoFrame_->setCustomID(bigPhotos_[index].key);
    setText(photoFrame_, "white_bar|label", bigPhotos_[index].info->whiteBarStrID);
    tellPhoneListeners(&PhoneGuiListener::onJournalPhotoOpenBig);
    return true;
}

// As high as the frame, and cut off at its sides.
RefPtr<Node> PhoneJournalScreen::createClipping(size_t index) const {
    const std::string& path = BGameManager::getInstance()->getResourceManager()->getResPath(PhotoStorage::getInstance().getBigPhotoID(bigPhotos_[index].info->photoID));
    const auto photo = path.empty() ? nullptr : Sprite::create(path);
    if (!photo) return nullptr;
    const Size& size = photoFrame_->getContentSize();
    photo->setScale(size.height / photo->getContentSize().height);
    photo->setPosition(size.toVec() / 2);
    const auto clipping = Layout::create();
    clipping->setAnchorPoint({});
    clipping->setContentSize(size);
    clipping->setClippingEnabled(true);
    clipping->addChild(photo);
    return clipping;
}

void PhoneJournalScreen::setVisibilityOfWhiteBarAndCloseBtn(bool visible) {
    if (std::exchange(whiteBarVisible_, visible) == visible) return;
    for (const char* name : {"white_bar", "btn_close_photo"}) runAnew(child(photoFrame_, name), fadeTag, fadeTo(0.2, visible ? 255 : 0));
}

// --- Swiping. Right after touching down, a shorter way is enough.

bool PhoneJournalScreen::onBigPhotoTouchBegan(const Vec2& place) {
    const Vec2 inFrame = photoFrame_->convertToNodeSpace(place);
    const Node* close = child(photoFrame_, "btn_close_photo");
    if (changingPhoto_ || (close && close->getBoundingBox().contains(inFrame)) || !Rect({}, photoFrame_->getContentSize()).contains(inFrame)) return false;
    shortSwipeAllowed_ = true;
    stopAllActionsByTag(shortSwipeTag);
    after(*this, settings().phoneJournalTimeToUseShortDistance, [this] { shortSwipeAllowed_ = false; }, shortSwipeTag);
    return true;
}

void PhoneJournalScreen::onBigPhotoDragged(float way) {
    if (!shownPhoto_) return;
    if (!shortSwipeAllowed_ || std::abs(way) > ofScreenHeight(settings().phoneJournalChangePhotoShortDistance)) setVisibilityOfWhiteBarAndCloseBtn(false);
    const float stride = strideIn(*photoFrame_);
    Node* holder = child(photoFrame_, holderName);
    holder->stopAllActions();
    // A lone photo resists.
    holder->setPositionX(bigPhotos_.size() > 1 ? std::clamp(way, -stride, stride) : std::copysign(std::sqrt(3 * std::abs(way)), way));
}

void PhoneJournalScreen::onBigPhotoReleased(float way) {
    const float enough = ofScreenHeight(shortSwipeAllowed_ ? settings().phoneJournalChangePhotoShortDistance : settings().phoneJournalChangePhotoDistance);
    centerBigPhoto(std::abs(way) > enough && bigPhotos_.size() > 1 ? std::optional(way < 0 ? NEXT : PREVIOUS) : std::nullopt);
}

void PhoneJournalScreen::centerBigPhoto(std::optional<eDirection> change) {
    changingPhoto_ = change.has_value();
    const float x = !change ? 0 : change == NEXT ? -strideIn(*photoFrame_) : strideIn(*photoFrame_);
    runAnew(child(photoFrame_, holderName), 0, sequence(eased(Ease::CubicOut, moveTo(0.3, {x, 0})), callWithNode([this, change](Node& holder) {
        const RefPtr<Node> alive(&holder);
        changingPhoto_ = false;
        if (change && !customizeBigPhoto(getAdjacentBigPhoto(*change))) holder.setPositionX(0);
        setVisibilityOfWhiteBarAndCloseBtn(true);
    })));
}
