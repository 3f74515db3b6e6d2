/*
 * Opens a window and runs a scene of twelve tinted, turned squares in a row, all drawn from one
 * tiny texture. If the window can't be created, the launch answers false before the stage is
 * touched.
 */
#include "app/Gallery.h"

#include "engine/host/Launcher.h"
#include "engine/host/Window.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"

using namespace engine;

bool GalleryApplication::onLaunched() {
    if (!Window::create("Tollmere", LaunchOptions::get().window)) return false;
    Stage& stage = Stage::get();
    stage.screen().setDesignSize({1920, 886}, ResolutionPolicy::FixedHeight);

    auto scene = Scene::create();
    // Two by two pixels of four bytes make 16; all 255 is opaque white, which takes on any tint.
    const std::vector<uint8_t> white(16, 255);
    const auto texture = Texture::create(white.data(), PixelFormat::RGBA8888, 2, 2);
    for (int i = 0; i < 12; ++i) {
        auto sprite = Sprite::createWithTexture(texture);
        sprite->setScale(60);
        sprite->setRotation(static_cast<float>(i) * 7.5f);
        // The last i is 11, giving 220 and 35, so both values fit in a byte.
        sprite->setColor({static_cast<uint8_t>(i * 20), 120, static_cast<uint8_t>(255 - i * 20)});
        sprite->setPosition(150.0f * static_cast<float>(i) + 130, 443);
        scene->addChild(sprite);
    }
    stage.run(scene);
    return true;
}
