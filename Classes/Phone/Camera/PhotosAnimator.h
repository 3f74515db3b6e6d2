#pragma once

#include "engine/scene/Node.h"

class NodeCloner;
class PhotosAnimatorListener;
namespace engine {
class Sprite;
}

// Fans new photos out like prints on a table and then lets them fly into the phone's button. It takes every touch.
class PhotosAnimator : public engine::Node {
public:
    enum eAnimatorState { CREATED, SHOWING, SHOWN, FLYING, FLOWN };

    static engine::RefPtr<PhotosAnimator> create(const std::vector<engine::RefPtr<engine::Sprite>>& photos, const std::string& photoGroupID);
    bool init() override;

    void setPhotosAnimatorListener(PhotosAnimatorListener* listener) { listener_ = listener; }
    eAnimatorState getAnimatorState() const { return state_; }
    void runCameraPhotosShowAnimation();
    // Of one among so many; the last lies straight on top, unless it is alone.
    static float getFanAngle(size_t index, size_t count);

    void update(float seconds) override;

private:
    void pushPhotosInFlyAnimQueue(const std::vector<engine::RefPtr<engine::Sprite>>& photos);
    static engine::RefPtr<engine::Node> addFrameToSprite(engine::Sprite& photo);
    void onTouchEnded();
    void setShowedPhotoToFinalState();
    void onAllCameraPhotosShowed();
    void runCameraPhotosFlyAnimation();
    void onAllCameraPhotosFlown();

    eAnimatorState state_ = CREATED;
    std::string photoGroupID_;
    std::vector<NodeCloner*> prints_;
    engine::Vec2 target_;
    PhotosAnimatorListener* listener_ = nullptr;
};
