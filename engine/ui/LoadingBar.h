#pragma once

#include "engine/render/Scale9Sprite.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Widget.h"

namespace engine {

// Shows a share of a picture.
class LoadingBar : public Widget {
public:
    static RefPtr<LoadingBar> create() { return make<LoadingBar>(); }
    // Null where there is no such picture.
    static RefPtr<LoadingBar> create(const Picture& picture, float percent = 0);
    bool init() override;

    bool setPicture(const Picture& picture);
    Scale9Sprite& getSprite() const { return *sprite_; }
    // On, the picture grows and keeps its borders; off, it is uncovered. On at first.
    void setScale9Enabled(bool enabled);
    bool isScale9Enabled() const { return sprite_->isScale9Enabled(); }

    // The end that it fills from. The numbers are known to view files.
    enum class Direction { Left, Right };
    void setDirection(Direction direction);
    Direction getDirection() const { return direction_; }
    void setPercent(float percent);
    float getPercent() const { return percent_; }

protected:
    Size getOwnSize() const override { return sprite_->getUntrimmedSize(); }
    void fitContent() override;
    RefPtr<Widget> createEmptyClone() const override { return create(); }
    void copyFrom(const Widget& other) override;

private:
    RefPtr<Scale9Sprite> sprite_;
    Direction direction_ = Direction::Left;
    float percent_ = 0;
};

} // namespace engine
