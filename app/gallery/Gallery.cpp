#include "app/gallery/Gallery.h"

#include "app/gallery/Garden.h"
#include "engine/host/Launcher.h"
#include "engine/host/Window.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

using namespace engine;

bool GalleryApplication::onLaunched() {
    if (!Window::create("Tollmere", LaunchOptions::get().window)) return false;
    Stage& stage = Stage::get();
    stage.screen().setDesignSize({1920, 886}, ResolutionPolicy::FixedHeight);

    auto scene = Scene::create();
    auto garden = Garden::create();
    scene->addChild(garden);
    auto mouse = MouseListener::create();
    mouse->onMove = [garden = garden.get()](MouseEvent& event) { garden->lean(event.location.x / garden->getContentSize().width * 2 - 1); };
    stage.events().add(mouse, *garden);
    stage.run(scene);
    return true;
}
