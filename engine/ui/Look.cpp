#include "engine/ui/Look.h"

namespace engine {

RefPtr<Scale9Sprite> makeLook() {
    auto sprite = Scale9Sprite::create();
    sprite->setScale9Enabled(false);
    return sprite;
}

void fill(Sprite& sprite, const Size& widget) {
    sprite.setPosition(widget.toVec() / 2);
    sprite.setContentSize(widget);
}

void copyLook(Scale9Sprite& to, const Scale9Sprite& from) {
    to.copyPicture(from);
    to.setColor(from.getColor());
    to.setOpacity(from.getOpacity());
}

void showShare(Scale9Sprite& sprite, const Size& widget, float share, bool fromRight) {
    share = std::clamp(share, 0.0f, 1.0f);
    sprite.setVisible(share > 0);
    const bool sliced = sprite.isScale9Enabled();
    const float width = sliced ? widget.width * share : widget.width;
    sprite.setContentSize({width, widget.height});
    sprite.setPosition({fromRight ? widget.width - width / 2 : width / 2, widget.height / 2});
    if (sliced || share == 1) return sprite.setOutline({});
    const Size whole = sprite.getUntrimmedSize();
    const float left = fromRight ? whole.width * (1 - share) : 0;
    // Beyond a trimmed picture lie its neighbours in the sheet.
    const Rect part = sprite.getTrimmedRect().intersection({left, 0, whole.width * share, whole.height});
    sprite.setVisible(part.size.width > 0);
    sprite.setOutline({{part.minX(), part.minY()}, {part.maxX(), part.minY()}, {part.maxX(), part.maxY()}, {part.minX(), part.maxY()}});
}

} // namespace engine
