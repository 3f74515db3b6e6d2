#pragma once

#include "engine/render/Scale9Sprite.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Widget.h"

namespace engine {

// Shows a picture.
class ImageView : public Widget {
public:
    static RefPtr<ImageView> create() { return make<ImageView>(); }
    // Null where there is no such picture.
    static RefPtr<ImageView> create(const Picture& picture);
    bool init() override;

    bool setPicture(const Picture& picture);
    // Shows a part of the picture.
    void setTextureRect(const Rect& rect);
    // Keeps the picture's borders while it takes the widget's size. Its insets are set on the sprite.
    void setScale9Enabled(bool enabled);
    bool isScale9Enabled() const { return sprite_->isScale9Enabled(); }
    Scale9Sprite& getSprite() const { return *sprite_; }

protected:
    Size getOwnSize() const override { return sprite_->getUntrimmedSize(); }
    void fitContent() override;
    RefPtr<Widget> createEmptyClone() const override { return create(); }
    void copyFrom(const Widget& other) override;

private:
    RefPtr<Scale9Sprite> sprite_;
};

} // namespace engine
