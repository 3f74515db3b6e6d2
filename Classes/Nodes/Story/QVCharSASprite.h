#pragma once

#include "Classes/Nodes/Story/QVCharSceneAvatar.h"
#include "engine/render/Sprite.h"

// A character in the scene, as a picture.
class QVCharSASprite : public engine::Sprite, public QVCharSceneAvatar {
public:
    QVCharSASprite() : QVCharSceneAvatar(static_cast<engine::Node&>(*this)) {}

    void setContentSize(const engine::Size& size) override;
    void onNodeSetup() override;
};
