#include "tests/engine/StageTest.h"

#include "engine/core/Log.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Sprite.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/FadeScene.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {

RefPtr<Sprite> square(const Color3& color, const Vec2& position, float side = 20) {
    const uint8_t white[4] = {255, 255, 255, 255};
    auto sprite = Sprite::createWithTexture(Texture::create(white, PixelFormat::RGBA8888, 1, 1));
    sprite->setScale(side);
    sprite->setColor(color);
    sprite->setPosition(position);
    return sprite;
}

TEST(Screen, scenesStayWholeInAWindowOfAnotherShape) {
    Screen screen;
    screen.setFrameSize({1280, 591});
    screen.setDesignSize({1920, 886}, ResolutionPolicy::FixedHeight);
    const Size design = screen.getDesignSize();
    EXPECT_EQ(design, Size(1919, 886));
    EXPECT_EQ(screen.getViewport().size.height, 591);
    for (const Size& window : {Size(1600, 591), Size(700, 591), Size(1280, 591)}) {
        screen.setFrameSize(window);
        EXPECT_EQ(screen.getDesignSize(), design);
        const Vec2 middle = screen.toDesign({window.width / 2, window.height / 2}), shown = screen.getVisibleRect().size.toVec();
        EXPECT_NEAR(middle.x, design.width / 2, 0.01f);
        EXPECT_NEAR(middle.y, design.height / 2, 0.01f);
        EXPECT_NEAR(shown.x, design.width, 1) << "all of it is on the screen";
    }
}

TEST_F(StageTest, whoIsDrawnAboveWhom) {
    auto red = square({255, 0, 0}, {50, 50}), green = square({0, 255, 0}, {50, 50});
    scene->addChild(red);
    scene->addChild(green);
    EXPECT_EQ(colorAt(picture(), 50, 50), Color4(0, 255, 0));
    red->setLocalZ(1);
    EXPECT_EQ(colorAt(picture(), 50, 50), Color4(255, 0, 0));
    green->setGlobalZ(1);
    EXPECT_EQ(colorAt(picture(), 50, 50), Color4(0, 255, 0));
    EXPECT_EQ(colorAt(picture(), 80, 50), Color4(0, 0, 0));
    EXPECT_EQ(stage->renderer().lastFrame().vertices, 8u);
}

// A node that does something with its children's coming and going, or its own end.
struct Busy : Node {
    std::function<void(Busy&, Node&)> onRemoved;
    std::function<void()> onEntered, onLeft, onGone;
    void onNodeRemoveChild(Node* child, const std::string&) override { if (onRemoved) onRemoved(*this, *child); }
    void onEnter() override {
        Node::onEnter();
        if (onEntered) onEntered();
    }
    void onExit() override {
        Node::onExit();
        if (onLeft) onLeft();
    }
    ~Busy() override { if (onGone) onGone(); }
};

TEST_F(StageTest, whoeverIsLetGoMayCloseItsParentOrBeTakenBack) {
    const auto close = [](Busy& parent, Node&) { parent.removeFromParent(); };
    const auto takeBack = [](Busy& parent, Node& child) {
        parent.onRemoved = nullptr;
        parent.addChild(&child);
    };
    const auto removeOthers = [](Busy& parent, Node&) { parent.removeAllChildren(); };
    const struct { std::function<void(Busy&, Node&)> hook; size_t parents, children; } cases[] = {{close, 0, 0}, {takeBack, 1, 1}, {removeOthers, 1, 0}};
    for (const bool all : {false, true}) {
        for (const auto& c : cases) {
            SCOPED_TRACE(testing::Message() << c.children << " kept, all " << all);
            const auto child = Node::create();
            Busy* parent = nullptr;
            {
                const auto made = make<Busy>();
                made->onRemoved = c.hook;
                made->addChild(child);
                scene->addChild(parent = made.get());
            }
            all ? parent->removeAllChildren() : parent->removeChild(child.get());
            ASSERT_EQ(scene->getChildren().size(), c.parents);
            ASSERT_TRUE(c.parents == 0 || parent->getChildren().size() == c.children);
            scene->removeAllChildren();
        }
    }

    // The same on the way in.
    const auto child = make<Busy>();
    child->onEntered = [&] { child->getParent()->removeFromParent(); };
    Node* parent = nullptr;
    scene->addChild(parent = Node::create().get());
    parent->addChild(child);
    EXPECT_TRUE(scene->getChildren().empty());

    // And on the way from one parent to another, which the old one closes or forestalls.
    const auto old = make<Busy>(), other = make<Busy>();
    const auto moving = Node::create();
    for (const auto& hook : {std::function<void()>([&] { parent->removeFromParent(); }), std::function<void()>([&] { other->addChild(moving); })}) {
        scene->removeAllChildren();
        scene->addChild(parent = Node::create().get());
        old->addChild(moving);
        old->onRemoved = [&](Busy&, Node&) { hook(); };
        parent->addChild(moving);
        old->onRemoved = nullptr;
    }
    EXPECT_EQ(moving->getParent(), other.get());
    EXPECT_TRUE(parent->getChildren().empty());
}

// Whoever went on running in a closed window would go on taking touches there.
TEST_F(StageTest, whatAChildDoesOnItsWayLeavesItsSiblingsInOrder) {
    const auto window = make<Busy>(), first = make<Busy>();
    const auto second = Node::create(), shelf = Node::create();
    window->addChild(first);
    window->addChild(second);
    first->onEntered = [&] { window->removeFromParent(); };
    scene->addChild(window);
    EXPECT_FALSE(second->isRunning());

    first->onEntered = nullptr;
    first->onLeft = [&] { shelf->addChild(second); };
    scene->addChild(window);
    window->removeFromParent();
    EXPECT_FALSE(second->isRunning());

    first->onLeft = nullptr;
    window->addChild(second);
    window->onRemoved = [&](Busy&, Node& child) { if (&child == second.get()) window->addChild(first); };
    window->removeAllChildren();
    EXPECT_EQ(window->getChildren(), Node::Children{first});
}

TEST_F(StageTest, whoeverHearsOfAMoveMayCloseTheNode) {
    struct Closer : NodeListener {
        void onNodePositionChanged(Node* node, const Vec2&) override { node->removeFromParent(); }
    } closer;
    Node* node = nullptr;
    scene->addChild(node = Node::create().get());
    node->addNodeListener(&closer);
    node->setRelativePosition({0.5f, 0.5f});
    EXPECT_TRUE(scene->getChildren().empty());
}

TEST_F(StageTest, nobodyHangsUnderItself) {
    const auto window = Node::create(), child = Node::create();
    scene->addChild(window);
    window->addChild(child);
    const int errors = errorsLogged();
    child->addChild(window);
    window->addChild(window);
    EXPECT_EQ(errorsLogged(), errors + 2);
    EXPECT_EQ(window->getParent(), scene.get());
}

// Functions may hold the last of a node, whose end reaches for the very list that is letting them go.
TEST_F(StageTest, listsSurviveTheEndOfWhatTheyHeld) {
    int ticks = 0;
    const auto holder = Node::create();
    for (int i = 0; i < 8; ++i) {
        const auto node = make<Busy>();
        stage->events().add(TouchListener::create(), *node);
        node->onGone = [&, i] {
            for (int k = 0; k < 8; ++k) stage->scheduler().schedule(&ticks, std::to_string(i * 8 + k), [&](float) { ++ticks; });
            stage->textures().unbindImageAsync("other");
        };
        switch (i % 3) {
        case 0: stage->scheduler().schedule(holder.get(), std::to_string(i), [node](float) {}, {.times = 1}); break;
        case 1: {
            const auto listener = TouchListener::create();
            listener->onBegan = [node](Touch&, Event&) { return false; };
            stage->events().add(listener, *holder);
            break;
        }
        default:
            stage->textures().addImageAsync("none.png", [node](Texture*) {}, "mine");
            stage->textures().addImageAsync("none.png", [](Texture*) {}, "other");
        }
    }
    stage->textures().unbindImageAsync("mine");
    stage->events().removeAll(*holder);
    frames(1);
    ticks = 0;
    frames(1);
    EXPECT_EQ(ticks, 64);
    stage->scheduler().unscheduleAll(&ticks);
}

TEST_F(StageTest, aNodeMayRemoveItselfInItsOwnTime) {
    struct Ephemeral : Node {
        bool& removed;
        explicit Ephemeral(bool& r) : removed(r) {}
        void update(float) override {
            removeFromParent();
            removed = getTag() == noTag;
        }
    };
    bool removed = false;
    auto* const node = new Ephemeral(removed);
    scene->addChild(RefPtr<Node>::adopt(node));
    node->scheduleUpdate();
    frames(1);
    EXPECT_TRUE(removed);
}

TEST_F(StageTest, theLastSceneAskedForComes) {
    stage->run(Scene::create());
    stage->run(scene);
    frames(1);
    EXPECT_EQ(stage->runningScene(), scene.get());
}

TEST_F(StageTest, nothingMovesBeforeItsNodeEnters) {
    int ticks = 0;
    const auto node = Node::create();
    node->schedule("tick", [&](float) { ++ticks; });
    node->pause();
    node->resume();
    frames(1);
    EXPECT_EQ(ticks, 0);
    scene->addChild(node);
    frames(1);
    EXPECT_EQ(ticks, 1);
}

TEST_F(StageTest, whoeverOutlivesAFadedParentIsSeenAgain) {
    const auto child = Node::create();
    {
        const auto window = Node::create();
        window->setCascadeOpacity(true);
        window->addChild(child);
        window->setOpacity(0);
    }
    scene->addChild(child);
    EXPECT_EQ(child->getDisplayedOpacity(), 255);
}

TEST_F(StageTest, aSceneThatLoadsLongStillFadesIn) {
    const auto next = Scene::create();
    stage->run(FadeScene::create(0.5f, next));
    frames(1);
    frames(1, 3);
    EXPECT_NE(stage->runningScene(), next.get());
    frames(40);
    EXPECT_EQ(stage->runningScene(), next.get());
}

} // namespace
