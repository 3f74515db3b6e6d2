#pragma once

#include "engine/render/Scale9Sprite.h"

namespace engine {

// Sprites that widgets are made of.

// Under whatever is put into the widget.
constexpr int lookZ = -2;

// Stretches as a whole until it is told to keep its borders.
RefPtr<Scale9Sprite> makeLook();
// Spreads a sprite over a widget.
void fill(Sprite& sprite, const Size& widget);
// Everything but the place.
void copyLook(Scale9Sprite& to, const Scale9Sprite& from);
// Shows a share of a sprite from one end. Sliced ones grow and shrink, others are uncovered.
void showShare(Scale9Sprite& sprite, const Size& widget, float share, bool fromRight = false);

} // namespace engine
