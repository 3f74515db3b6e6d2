#include "Classes/Phone/Camera/PhotosAnimator.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Phone/Camera/PhotosAnimatorListener.h"
#include "Classes/Phone/PhoneViews.h"
#include "Classes/SceneTools/NodeCloner.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Program.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"

using namespace engine;
using namespace phone;

namespace {

constexpr float fanStep = 10.1f, shownScale = 0.6f, timeBetweenPhotos = 0.8f, timeToLook = 5;

Vec2 middleOf(const Node& node) { return node.getContentSize().toVec() / 2; }

// A pack may hold it by that path.
RefPtr<Sprite> spriteOf(const std::string& resourceID) {
    const std::string& path = BGameManager::getInstance()->getResourceManager()->getResPath(resourceID);
    if (path.empty()) return nullptr;
    const RefPtr<Sprite> packed = Sprite::createWithFrameName(path);
    return packed ? packed : Sprite::create(path);
}

void stretch(Sprite& sprite, const Vec2& borders, const Size& size) {
    sprite.setCenterRect({borders, Size(sprite.getContentSize().toVec() - borders * 2)});
    sprite.setContentSize(size);
}

} // namespace

RefPtr<PhotosAnimator> PhotosAnimator::create(const std::vector<RefPtr<Sprite>>& photos, const std::string& photoGroupID) {
    const auto animator = make<PhotosAnimator>();
    animator->pushPhotosInFlyAnimQueue(photos);
    animator->photoGroupID_ = photoGroupID;
    return animator;
}

bool PhotosAnimator::init() {
    setContentSize(BGameManager::getInstance()->getConfiguration()->getGameDesignSize());
    setAnchorPoint({0.5f, 0.5f});
    const auto touches = TouchListener::create();
    touches->setSwallowing(true);
    touches->onBegan = [](Touch&, Event&) { return true; };
    touches->onEnded = touches->onCancelled = [this](Touch&, Event&) { onTouchEnded(); };
    Stage::get().events().add(touches, *this);
    scheduleUpdate();
    return true;
}

void PhotosAnimator::pushPhotosInFlyAnimQueue(const std::vector<RefPtr<Sprite>>& photos) {
    for (const RefPtr<Sprite>& photo : photos) {
        photo->removeFromParent();
        photo->setOpacity(255);
        const RefPtr<Node> framed = addFrameToSprite(*photo);
        framed->setPosition(middleOf(*this));
        addChild(framed);
        const auto print = NodeCloner::create(framed.get(), false);
        print->setScale(0);
        print->setOpacity(0);
        prints_.push_back(print.get());
    }
}

RefPtr<Node> PhotosAnimator::addFrameToSprite(Sprite& photo) {
    const RefPtr<Sprite> frame = spriteOf("PHOTO_FRAME_S");
    if (!frame) return &photo;
    const Size natural = frame->getContentSize(), size = photo.getContentSize();
    const float border = 0.085f * natural.height;
    stretch(*frame, {border, border}, Size(size.width + 2 * border, size.height + 2.2f * 0.0798f * natural.width) * 1.03f);
    frame->setName(photo.getName() + "_frame");
    frame->setCascadeOpacity(true);
    photo.setPosition(middleOf(*frame));
    frame->addChild(&photo, 10);

    if (const RefPtr<Sprite> edging = spriteOf("UI_PHOTO_PHOTO_FRAME_PNG")) {
        const float width = 0.15f * edging->getContentSize().width;
        stretch(*edging, {width * 1.085f, width}, size * 1.075f);
        edging->setPosition(middleOf(photo));
        photo.addChild(edging);
    }
    return frame;
}

// --- The show

float PhotosAnimator::getFanAngle(size_t index, size_t count) {
    const int below = static_cast<int>(count - 1 - index);
    return count == 1 ? fanStep : fanStep * static_cast<float>(below % 2 ? below / 2 + 1 : -below / 2);
}

void PhotosAnimator::runCameraPhotosShowAnimation() {
    if (prints_.empty()) return runCameraPhotosFlyAnimation();
    state_ = SHOWING;
    float wait = 0;
    for (size_t i = 0; i < prints_.size(); ++i, wait += timeBetweenPhotos) {
        prints_[i]->setRotation(getFanAngle(i, prints_.size()));
        prints_[i]->setLocalZ(100 + static_cast<int>(i));
        const auto announce = call([this, i] {
            if (listener_) listener_->onPhotoAppearStart(i);
        });
        prints_[i]->runAction(sequence(delay(wait), announce, spawn(scaleTo(0.2, 0.75f), fadeIn(0.2)), scaleTo(0.2, shownScale)));
    }
    after(*this, wait, [this] { onAllCameraPhotosShowed(); });
}

void PhotosAnimator::onTouchEnded() {
    if (state_ == SHOWING) {
        setShowedPhotoToFinalState();
        onAllCameraPhotosShowed();
    } else if (state_ == SHOWN) {
        runCameraPhotosFlyAnimation();
        report(eMetricType::CAMERA_VIEWPHOTO_END, {{"photo_group_id", photoGroupID_}});
    }
}

void PhotosAnimator::setShowedPhotoToFinalState() {
    stopAllActions();
    for (NodeCloner* print : prints_) {
        print->stopAllActions();
        print->setScale(shownScale);
        print->setOpacity(255);
    }
}

void PhotosAnimator::onAllCameraPhotosShowed() {
    state_ = SHOWN;
    after(*this, timeToLook, [this] { runCameraPhotosFlyAnimation(); });
}

// --- The flight

void PhotosAnimator::runCameraPhotosFlyAnimation() {
    state_ = FLYING;
    stopAllActions();
    if (listener_) listener_->onAllPhotosStartFly();
    if (const IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) target_ = convertToNodeSpace(hud->getPhoneBtnWorldPos());

    const sPhoneCameraParams& params = DataManager::getInstance().getPhoneCameraParams();
    const float time = params.photoFlyTime;
    float wait = 0.4f, end = 0;
    for (NodeCloner* print : prints_) {
        if (Sprite* picture = print->getDisplayedSprite()) picture->setProgramState(SceneHelper::createShaderState("GENIE_DISTORTION", "distortAmount", 0));
        const auto announce = call([this] {
            if (listener_) listener_->onPhotoFinishFly();
        });
        print->runAction(sequence(delay(wait), spawn(moveTo(time, target_), scaleTo(time, 0), fadeOut(time)), announce));
        end = wait + time;
        wait += params.nextPhotoFlyDelay;
    }
    after(*this, end, [this] { onAllCameraPhotosFlown(); });
}

void PhotosAnimator::update(float) {
    const float way = target_.distance(middleOf(*this));
    if (state_ != FLYING || way <= 0) return;
    for (const NodeCloner* print : prints_)
        if (ProgramState* genie = print->getDisplayedSprite() ? print->getDisplayedSprite()->getProgramState() : nullptr)
            genie->setUniform("distortAmount", std::clamp(1 - target_.distance(print->getPosition()) / way, 0.0f, 1.0f));
}

void PhotosAnimator::onAllCameraPhotosFlown() {
    const RefPtr<Node> alive(this);
    state_ = FLOWN;
    prints_.clear();
    removeAllChildren();
    if (listener_) listener_->onAllPhotosFinishFly(photoGroupID_);
}
