/*
 * Measures a game session in which nothing happens: the time of its frames beside drawing the same
 * sprites in a bare scene, and the number of allocations that its frames make. For the count, the
 * program's global operator new is replaced by one that adds to a counter. The session is built up
 * with sprites and catchers, put on a substrate in the running scene and opened before the first
 * measured frame.
 */
#include "bench-cases/Bench.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/SessionSubstrate.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/actions/ActionManager.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"

#include <cstdlib>

using namespace engine;

namespace {

// One for each thread, so allocations made elsewhere at the same time don't disturb the count.
thread_local size_t allocations = 0;

constexpr int sprites = 200, catchers = 30, frames = 100;

void furnish(Node& room, const RefPtr<Texture>& texture) {
    room.setContentSize({1280, 720});
    for (int i = 0; i < sprites; ++i) {
        const auto sprite = Sprite::createWithTexture(texture);
        sprite->setPosition(static_cast<float>(i * 6), static_cast<float>(i * 3));
        // Rising in steps of ten, the orders run from 0 to 1990; the catchers at 50 come in among
        // the sprites, not behind or above them all.
        room.addChild(sprite, i * 10);
    }
}

// All enabled, and every third with a gesture.
void addCatchers(GameSession& session) {
    for (int i = 0; i < catchers; ++i) {
        const auto catcher = QVCatcherNode::create();
        const std::string name = "cr_" + std::to_string(i);
        catcher->setContentSize({100, 100});
        catcher->setDrawType(DNT_RECT);
        // With 30 catchers these are numbers 0, 3, 6 and so on to 27, ten in all.
        if (i % 3 == 0) BGDHelper::getModulePolygons(catcher.get(), true)->addPercentPoly("GE_SWIPE", BGDPoly{{0, 0}, {1, 1}});
        session.addChild(catcher, 50, name);
        // The catcher is enabled by its name in the next step, so the session has to know it under
        // that name first.
        session.addCatcherNode(name, catcher.get());
        session.setCatcherEnabled(name, true);
        catcher->notifyNodeSetup();
    }
}

const bench::Case stillRoom([] {
    constexpr std::string_view name = "frames of a still room", allocationsName = "allocations in frames of a still room";
    // The longer name contains the shorter one, so a search for any part of either finds it.
    if (!bench::isAsked(allocationsName)) return;
    struct Fresh : BGameManager {};
    BGameManager::forceSharedInstance(new Fresh);
    BGameManager::getInstance()->create();
    BGameManager::getInstance()->createBGDManager();

    Stage& stage = Stage::get();
    const std::vector<uint8_t> white(32 * 32 * 4, 255);
    const auto texture = Texture::create(white.data(), PixelFormat::RGBA8888, 32, 32);
    const auto scene = Scene::create(), bare = Scene::create();
    stage.run(scene);
    // One empty frame lets the stage take up the scene before anything is put into it.
    stage.frame(0);
    furnish(*bare, texture);

    const auto substrate = SessionSubstrate::create();
    const auto session = make<GameSession>();
    (new LCSessionLogic)->setGameSession(session.get());
    furnish(*session, texture);
    addCatchers(*session);
    scene->addChild(substrate);
    substrate->placeNodeOnSubstrate(session, SZO_SESSION);
    session->setup(nullptr, nullptr);
    session->setSubstrate(substrate.get());
    session->onSceneOpen();

    const auto draw = [&](Node& root) {
        root.visit(stage.renderer(), {});
        // Throws away what the visit queued: nothing reaches the screen, and the queue doesn't
        // grow from frame to frame.
        stage.renderer().discard();
    };
    const auto play = [&] {
        for (int i = 0; i < frames; ++i) {
            stage.scheduler().tick(1.0 / 60);
            stage.actions().tick(1.0 / 60);
            draw(*scene);
        }
    };
    bench::compare(name, 2, play, [&] {
        for (int i = 0; i < frames; ++i) draw(*bare);
    });

    // A round that isn't counted lets buffers reach their size, so that only what recurs in later
    // frames is left to count.
    play();
    const size_t before = allocations;
    play();
    // The count is reported beside a limit of 0: a single allocation in 100 frames is already too
    // many.
    bench::report(allocationsName, 0, static_cast<double>(allocations - before), 0);
    // The stage outlives this case, so its scene is relieved of the session.
    substrate->removeFromParent();
});

} // namespace

// For the whole program: the one way to count.
void* operator new(size_t size) {
    // The standard array form of new ends up here as well, so arrays are counted too.
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}

// Memory came from malloc, so both forms must give it back with free; the size isn't needed for
// that.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
