#include "corvel/view/adapters/Insets.h"

using engine::Rect;
using engine::Scale9Sprite;
using engine::Size;

// Views leave out a width or height of 0. The one that a new widget has, all of the picture, then reaches beyond it.
static constexpr float beyond = 1.001f;

void setInset(Scale9Sprite& sprite, Inset inset, float value, OtherBorder other) {
    Rect center = sprite.getCapInsets();
    const Size& whole = sprite.getUntrimmedSize();
    if (other == OtherBorder::Stays) {
        if (inset == Inset::Left) center.size.width += center.origin.x - value;
        if (inset == Inset::Top) center.size.height += center.origin.y - value;
    }
    switch (inset) {
    case Inset::Left: center.origin.x = value; break;
    case Inset::Top: center.origin.y = value; break;
    case Inset::Right: center.size.width = whole.width - center.origin.x - value; break;
    case Inset::Bottom: center.size.height = whole.height - center.origin.y - value; break;
    case Inset::X:
        center.origin.x = value * whole.width;
        if (center.maxX() > whole.width * beyond) center.size.width = 0;
        break;
    case Inset::Y:
        center.origin.y = value * whole.height;
        if (center.maxY() > whole.height * beyond) center.size.height = 0;
        break;
    case Inset::Width: center.size.width = value * whole.width; break;
    case Inset::Height: center.size.height = value * whole.height; break;
    }
    sprite.setCapInsets(center);
}

float getInset(const Scale9Sprite& sprite, Inset inset) {
    const Rect center = sprite.getCapInsets();
    const Size& whole = sprite.getUntrimmedSize();
    const auto part = [](float value, float of) { return of > 0 ? value / of : 0.0f; };
    switch (inset) {
    case Inset::Left: return center.origin.x;
    case Inset::Top: return center.origin.y;
    case Inset::Right: return whole.width - center.maxX();
    case Inset::Bottom: return whole.height - center.maxY();
    case Inset::X: return part(center.origin.x, whole.width);
    case Inset::Y: return part(center.origin.y, whole.height);
    case Inset::Width: return part(center.size.width, whole.width);
    case Inset::Height: return part(center.size.height, whole.height);
    }
    return 0;
}
