#include "engine/ui/ImageView.h"

#include "engine/ui/Look.h"

namespace engine {

RefPtr<ImageView> ImageView::create(const Picture& picture) {
    auto view = create();
    return view->setPicture(picture) ? view : nullptr;
}

bool ImageView::init() {
    sprite_ = makeLook();
    if (!Widget::init()) return false;
    addProtectedChild(sprite_, lookZ);
    return true;
}

bool ImageView::setPicture(const Picture& picture) {
    const bool shown = picture.showOn(*sprite_);
    refreshSize();
    return shown;
}

void ImageView::setTextureRect(const Rect& rect) {
    sprite_->setTextureRect(rect);
    refreshSize();
}

void ImageView::setScale9Enabled(bool enabled) {
    sprite_->setScale9Enabled(enabled);
    setSizeFromContent(!enabled);
}

void ImageView::fitContent() { fill(*sprite_, getContentSize()); }

void ImageView::copyFrom(const Widget& other) {
    copyLook(*sprite_, *static_cast<const ImageView&>(other).sprite_);
    Widget::copyFrom(other);
}

} // namespace engine
