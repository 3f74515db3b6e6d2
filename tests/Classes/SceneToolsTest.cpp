#include "Classes/Gui/NodeHelper.h"
#include "Classes/SceneTools/BlurNode.h"
#include "Classes/SceneTools/NodeCloner.h"
#include "Classes/SceneTools/NodeMovingAnimator.h"
#include "Classes/SceneTools/SceneCurtain.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/ZoomEventListenerNode.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Sprite.h"
#include "tests/corvel/FrameworkTest.h"

using namespace engine;

namespace {

using SceneTools = FrameworkTest;

RefPtr<Layout> patch(const Rect& rect, const Color3& color) {
    const auto layout = Layout::create();
    layout->setBackground(Layout::Background::Solid);
    layout->setBackgroundColor(color);
    layout->setPosition(rect.origin);
    layout->setContentSize(rect.size);
    return layout;
}

struct CurtainDiary : SceneCurtainListener {
    void onSceneCurtainFadeInFinish(const std::string&) override { text += "black "; }
    void onSceneCurtainFadeOutBegin(const std::string&) override { text += "held "; }
    void onSceneCurtainFadeOutFinish(const std::string&) override { text += "gone "; }
    std::string text;
};

} // namespace

TEST_F(SceneTools, nodesAreLinedUpFoundAndMovedWithoutLosingTheirPlace) {
    const auto wide = patch({0, 0, 40, 10}, {}), tall = patch({0, 0, 10, 30}, {});
    wide->setScale(2);
    tall->setName("tall");
    const auto row = SceneHelper::alignNodesHorizontally({wide.get(), nullptr, tall.get()}, 5);
    EXPECT_EQ(row->getContentSize(), Size(100, 30));
    EXPECT_EQ(tall->getPosition(), Vec2(85, 15));
    EXPECT_EQ(NodeHelper::getNodeSidePosX(wide.get(), false), 80);

    row->setPosition(7, 0);
    scene->addChild(row, 0, "row");
    EXPECT_EQ(NodeHelper::getChild("row|tall", scene.get()), tall.get());
    EXPECT_EQ(NodeHelper::getChild("row|short|tall", scene.get()), nullptr);
    SceneHelper::changeParentNodeWithPositionRecalc(tall.get(), scene.get());
    EXPECT_EQ(tall->getPosition(), Vec2(92, 15));

    EXPECT_EQ(SceneHelper::alignNodesVertically({wide.get(), tall.get()}, 5)->getContentSize(), Size(80, 55));
    EXPECT_EQ(tall->getPosition(), Vec2(40, 30));
    EXPECT_FLOAT_EQ(SceneHelper::getDegreeBetweenVecs({1, 1}, {2, 1}, {1, 2}), -90);
}

TEST_F(SceneTools, aCloneFadesAsOnePictureAndTakesItsTargetAlong) {
    const WeakPtr<Node> target = [&] {
        const auto red = patch({100, 20, 60, 60}, {255, 0, 0});
        red->addChild(patch({0, 30, 60, 30}, {0, 255, 0}));
        scene->addChild(red);
        return red.get();
    }();
    NodeCloner::create(target.get(), false)->setOpacity(128);
    const Image image = picture();
    EXPECT_EQ(colorAt(image, 130, 30), Color4(128, 0, 0));
    EXPECT_EQ(colorAt(image, 130, 70), Color4(0, 128, 0)) << "upside down, or the red shows through";
    EXPECT_EQ(colorAt(image, 10, 10), Color4(0, 0, 0)) << "the target itself is seen";
    EXPECT_TRUE(target->isActive());

    scene->removeAllChildren();
    frames(1);
    EXPECT_FALSE(target);
}

TEST_F(SceneTools, aCurtainTellsEachStageOnceAndLetsNoTapThrough) {
    const struct { float releasedAt; const char* heard; } cases[] = {{0.2f, "black held gone "}, {1, "black gone "}, {4, "black held gone "}};
    int taps = 0;
    const auto button = patch({0, 0, 200, 100}, {});
    button->setTouchEnabled(true);
    button->setClickCallback([&](Widget&) { ++taps; });
    scene->addChild(button);
    const auto tap = [&] {
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) stage->events().touch(phase, 1, {100, 50});
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.releasedAt);
        CurtainDiary diary;
        const auto curtain = SceneCurtain::create();
        scene->addChild(curtain, 1);
        curtain->setSceneCurtainListener(&diary);
        curtain->runCurtainCycle({.curtainID = "NIGHT", .fadeInTime = 0.5f, .holdTime = 2, .fadeOutTime = 0.5f});
        curtain->setFadeOutDelayed();
        frames(static_cast<int>(c.releasedAt * 10), 0.1);
        curtain->runCurtainFadeOutAction();
        frames(2, 0.1);
        taps = 0;
        tap();
        EXPECT_EQ(taps, 0);
        frames(50, 0.1);
        tap();
        EXPECT_EQ(taps, 1);
        EXPECT_EQ(diary.text, c.heard);
    }
}

// Whatever it is made of; and what its view says of its scale, opacity and visibility doesn't count.
TEST_F(SceneTools, aBlurredPictureLooksLikeTheSharpOne) {
    const auto layer = Node::create();
    layer->setContentSize({80, 80});
    layer->setPosition(150, 10);
    layer->setRotation(-90); // about its corner, so that its right side is at the top
    const auto drawing = Node::create();
    drawing->setScale(2);
    layer->addChild(drawing);
    drawing->addChild(patch({0, 0, 40, 40}, {255, 0, 0}));
    const auto right = patch({20, 0, 10, 40}, {0, 255, 0}), gone = patch({0, 0, 20, 40}, {0, 0, 255});
    right->setScaleX(2);
    gone->setVisible(false);
    drawing->addChild(right);
    drawing->addChild(gone);
    scene->addChild(layer);
    const auto colors = [&] { return std::pair(colorAt(picture(), 110, 25), colorAt(picture(), 110, 75)); };
    const auto sharp = colors();
    EXPECT_EQ(sharp, std::pair(Color4(255, 0, 0), Color4(0, 255, 0)));

    layer->setScale(0.1f);
    layer->setOpacity(0);
    layer->setVisible(false);
    const auto blur = BlurNode::create(layer.get());
    EXPECT_EQ(colors(), sharp);
    blur->blur(1, 0.001f, 0, false);
    frames(5);
    EXPECT_FALSE(layer->isVisible());
    EXPECT_EQ(colors(), sharp);
    blur->unblur(0, false);
    EXPECT_EQ(colors(), sharp);
}

TEST_F(SceneTools, aBlurEndsWhetherOrNotAnybodyLooks) {
    struct Diary : BlurNodeListener {
        void onBlurStarted(BlurNode*) override { text += "blurring "; }
        void onBlurFinished(BlurNode*) override { text += "blurred "; }
        void onUnblurStarted(BlurNode*) override { text += "clearing "; }
        void onUnblurFinished(BlurNode*) override { text += "clear "; }
        std::string text;
    };
    for (const bool drawn : {true, false}) {
        Diary diary;
        const auto run = [&](int count) {
            for (int i = 0; i < count; ++i) drawn ? stage->frame(0.1) : stage->advance(0.1);
        };
        const auto target = Sprite::createWithTexture(Texture::create(nullptr, PixelFormat::RGBA8888, 40, 40));
        scene->addChild(target);
        const auto blur = BlurNode::create(target.get());
        blur->setBlurNodeListener(&diary);
        blur->blur(5, 0.003f, 0, false);
        run(3);
        blur->unblur(0.3f, false);
        run(5);
        EXPECT_EQ(target->isVisible(), !drawn);
        blur->unblur(0.3f, false);
        run(6);
        EXPECT_EQ(diary.text, "blurring blurred clearing clear ");
        EXPECT_TRUE(target->isVisible() && target->getOpacity() == 255);
        EXPECT_EQ(blur->getChildren().size(), 1u);
        blur->removeFromParent();
    }
}

TEST_F(SceneTools, aWatcherOfPinchesThatGoesLeavesTheNextOneItsPlace) {
    struct Sum : ZoomEventListenerNodeListener {
        void onZoomEventCatched(const Vec2&, float step) override { amount += step; }
        float amount = 0;
    } sum;
    const auto first = ZoomEventListenerNode::create(), second = ZoomEventListenerNode::create();
    for (const auto& watcher : {first, second}) {
        watcher->setContentSize({100, 100});
        scene->addChild(watcher);
        watcher->setZoomEventListenerNodeEnable(true);
    }
    second->setZoomEventListenerNodeListener(&sum);
    first->setZoomEventListenerNodeEnable(false);

    const auto pinchAround = [&](float x) {
        for (const long finger : {-1, 1}) stage->events().touch(TouchPhase::Began, finger, {x + static_cast<float>(finger) * 10, 50});
        // Each step alone is too small to be told.
        for (float spread = 11; spread <= 40; ++spread) {
            for (const long finger : {-1, 1}) stage->events().touch(TouchPhase::Moved, finger, {x + static_cast<float>(finger) * spread, 50});
            frames(1);
        }
        stage->events().cancelTouches();
    };
    pinchAround(150);
    EXPECT_EQ(sum.amount, 0);
    pinchAround(50);
    EXPECT_NEAR(sum.amount, 0.12f, 0.011f);

    sum.amount = 0;
    engine::MouseEvent wheel;
    wheel.kind = engine::MouseEvent::Kind::Scroll;
    wheel.location = {50, 50};
    wheel.scroll = {0, 1};
    stage->events().dispatchMouse(wheel);
    EXPECT_FLOAT_EQ(sum.amount, 0.05f) << "turned away from the player, it looks closer";
}

TEST_F(SceneTools, aReelsPictureComesBackOnTopOnceItHasLeft) {
    const auto picture = patch({0, 0, 10, 10}, {});
    scene->addChild(picture);
    const auto spin = NodeMovingAnimator::create(3, 1, -5, 5, 5, 2, false);
    spin->setGetLastElementPosFunc([](int element, float& y) { y = static_cast<float>(element) * 100; });
    picture->runAction(spin->clone());
    for (const float y : {-10, -20, -30, 300, 290}) {
        frames(1);
        EXPECT_EQ(picture->getPositionY(), y);
    }
}
