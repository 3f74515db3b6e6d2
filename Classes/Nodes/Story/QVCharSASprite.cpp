#include "Classes/Nodes/Story/QVCharSASprite.h"

#include "Classes/Nodes/Story/TapOutline.h"

void QVCharSASprite::setContentSize(const engine::Size& size) {
    Sprite::setContentSize(size);
    updateDebugInfo();
}

void QVCharSASprite::onNodeSetup() {
    tapOutline::prepare(*this);
    updateDebugInfo();
}
