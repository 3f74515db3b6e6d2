#include "Classes/HiddenObjects/HObjSprite.h"

#include "corvel/value/BValue.h"
#include "corvel/view/adapters/CreationResource.h"

engine::RefPtr<HObjSprite> HObjSprite::create(const BValue& creation) {
    const auto sprite = engine::make<HObjSprite>();
    sprite->Sprite::init();
    showCreationPicture(*sprite, creation);
    return sprite;
}
