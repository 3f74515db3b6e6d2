#include "tests/corvel/FrameworkTest.h"

#include "corvel/actions/BAnimStateAction.h"
#include "corvel/actions/BSpineAnimActions.h"
#include "corvel/nodes/BCatcherNode.h"
#include "corvel/nodes/BClippingNode.h"
#include "corvel/nodes/BShimmerSprite.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Image.h"

using engine::Color4;
using engine::Node;
using engine::RefPtr;
using engine::TouchPhase;
using engine::Vec2;

namespace {

class FrameworkNodesTest : public FrameworkTest {};

// --- Shapes

TEST_F(FrameworkNodesTest, shapesFollowTheSizeOfTheirNode) {
    using Map = BValue::IntMap;
    const struct { eDrawNodeType type; BValue relative, absolute; } cases[] = {
        {DNT_RECT, Map{{0, 0.0f}, {1, 0.5f}, {2, 1.0f}, {3, 1.0f}}, Map{{0, 0.0f}, {1, 50.0f}, {2, 200.0f}, {3, 100.0f}}},
        {DNT_CIRCLE, Map{{0, 0.5f}, {1, 0.5f}, {4, 0.5f}}, Map{{0, 100.0f}, {1, 100.0f}, {4, 50.0f}}},
        {DNT_POLY, BValue::Vector{0.0f, 0.0f, 1.0f, 0.0f, 0.5f, 1.0f}, BValue::Vector{0.0f, 0.0f, 200.0f, 0.0f, 100.0f, 100.0f}},
    };
    const auto node = engine::make<BDrawNode>();
    node->setContentSize({200, 100});
    for (const auto& c : cases) {
        SCOPED_TRACE(c.type);
        node->setDrawType(c.type);
        node->setRelativeDrawInfo(c.relative);
        EXPECT_EQ(node->getDrawInfo(), c.absolute);
        EXPECT_EQ(node->getRelativeDrawInfo(), c.relative);
        node->setDrawType(c.type);
        EXPECT_EQ(node->getDrawInfo(), c.absolute);
    }
}

TEST_F(FrameworkNodesTest, clippingNodesShowTheirChildrenInsideOrOutsideTheShape) {
    const auto node = engine::make<BClippingNode>();
    node->setContentSize({200, 100});
    node->setDrawType(DNT_RECT);
    node->setDrawInfo(BValue::IntMap{{0, 100.0f}, {1, 100.0f}, {2, 0.0f}, {3, 0.0f}});
    node->setIsSolidDraw(true);
    node->setIsDrawVisible(false);
    scene->addChild(node);
    const auto addSheet = [&] {
        const auto sheet = engine::make<BDrawNode>();
        sheet->setContentSize({200, 100});
        sheet->setDrawColor({1, 0, 0, 1});
        sheet->setIsSolidDraw(true);
        sheet->setDrawType(DNT_RECT);
        sheet->removeAllChildren();
        node->addChild(sheet, 0, "sheet");
    };
    const auto expect = [&](bool left, bool right) {
        const engine::Image image = picture();
        EXPECT_EQ(colorAt(image, 50, 50).r, left ? 255 : 0);
        EXPECT_EQ(colorAt(image, 150, 50).r, right ? 255 : 0);
    };
    addSheet();
    expect(true, true);
    node->setIsClippingEnabled(true);
    expect(true, false);
    node->setIsInverted(true);
    expect(false, true);

    node->removeChild(node->getChildByName("sheet"));
    expect(false, false);
    addSheet();
    node->removeAllChildren();
    EXPECT_TRUE(node->getChildren().empty());
    addSheet();
    expect(false, true);
}

// --- Catchers

class CatcherTest : public FrameworkTest, protected BCatcherNodeListener {
protected:
    RefPtr<BCatcherNode> add(const std::string& id) {
        const auto node = engine::make<BCatcherNode>();
        node->setContentSize({100, 40});
        node->setDrawType(DNT_RECT);
        node->setCustomID(id);
        node->setCatcherNodeListener(this);
        node->setIsTouchEnabled(true);
        scene->addChild(node);
        return node;
    }
    std::string drag(Vec2 from, Vec2 to) {
        heard.clear();
        stage->events().touch(TouchPhase::Began, 0, from);
        stage->events().touch(TouchPhase::Ended, 0, to);
        return heard;
    }
    void onCatcherNodeTouchBegan(BCatcherNode*, const std::string& id, engine::Touch*, engine::Event*) override { heard += id + " began;"; }
    void onCatcherNodeTouchEnded(BCatcherNode*, const std::string& id, engine::Touch*, engine::Event*) override { heard += id + " ended;"; }
    void onCatcherNodeTouchCancelled(BCatcherNode*, const std::string& id, engine::Touch*, engine::Event*) override { heard += id + " cancelled;"; }

    std::string heard;
};

// A window that opens from nothing mustn't take touches elsewhere before it is seen.
TEST_F(CatcherTest, aCatcherIsHitWhereItIsSeen) {
    const auto catcher = add("door");
    const struct { const char* name; std::function<void()> change; float height; } cases[] = {
        {"as it is", [] {}, 40},
        {"flat", [&] { catcher->setScaleY(0); }, 0},
        {"nothing at all", [&] { catcher->setScale(0); }, 0},
        {"tipped over", [&] { catcher->setScale(1); catcher->setTilt(60); }, 20},
        {"tipped to its edge", [&] { catcher->setTilt(90); }, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        c.change();
        for (const float y : {10.0f, 30.0f}) EXPECT_EQ(catcher->checkTouchWorldPos({50, y}), y < c.height);
    }
}

TEST_F(CatcherTest, shapesDecideWhatIsHit) {
    const BValue rect = BValue::IntMap{{0, 30.0f}, {1, 0.0f}, {2, 10.0f}, {3, 20.0f}}, circle = BValue::IntMap{{0, 0.0f}, {1, 0.0f}, {4, 10.0f}};
    const BValue triangle = BValue::Vector{0.0f, 0.0f, 20.0f, 0.0f, 0.0f, 20.0f};
    const struct { eDrawNodeType type; BValue info; Vec2 point; bool hit; } cases[] = {
        {DNT_RECT, rect, {10, 20}, true},   {DNT_RECT, rect, {31, 10}, false},    {DNT_RECT, BValue::IntMap{{0, 0.0f}}, {0, 0}, false},
        {DNT_CIRCLE, circle, {9.9f, 0}, true}, {DNT_CIRCLE, circle, {10, 0}, false}, {DNT_CIRCLE, triangle, {0, 0}, false},
        {DNT_POLY, triangle, {5, 5}, true}, {DNT_POLY, triangle, {15, 15}, false}, {DNT_POLY, BValue::Vector{0.0f}, {0, 0}, false},
        {DNT_NONE, rect, {20, 10}, false},
    };
    for (const auto& c : cases) {
        const auto node = engine::make<BCatcherNode>();
        node->setDrawType(c.type);
        node->setDrawInfo(c.info);
        EXPECT_EQ(node->checkTouchPos(c.point), c.hit) << c.type << " " << c.point.x;
    }
}

TEST_F(CatcherTest, touchesEndWhereTheyCount) {
    const auto below = add("below"), above = add("above");
    EXPECT_EQ(drag({50, 20}, {50, 20}), "above began;above ended;");
    EXPECT_EQ(drag({50, 20}, {50, 90}), "above began;above cancelled;");
    EXPECT_EQ(drag({150, 20}, {50, 20}), "");
    above->setIsTouchEndAreaShiftEnabled(true);
    above->setTouchEndAreaShift({0.1f, 0.1f});
    EXPECT_EQ(drag({50, 20}, {55, 20}), "above began;above ended;");
    EXPECT_EQ(drag({50, 20}, {65, 20}), "above began;");
    EXPECT_EQ(drag({50, 20}, {50, 90}), "above began;above cancelled;");
    above->setIsSwallowTouches(false);
    EXPECT_EQ(drag({50, 20}, {50, 20}), "above began;below began;above ended;below ended;");
    above->setIsTouchEnabled(false);
    EXPECT_EQ(drag({50, 20}, {50, 20}), "below began;below ended;");
}

// --- Shimmering

TEST_F(FrameworkNodesTest, shimmeringFadesThereAndBackAgain) {
    const Color4 white(255, 255, 255);
    const auto sprite = BShimmerSprite::createWithTexture(engine::Texture::create(&white, engine::PixelFormat::RGBA8888, 1, 1));
    ASSERT_TRUE(sprite);
    EXPECT_FALSE(BShimmerSprite::createWithSpriteFrameName("nothing"));
    EXPECT_EQ(sprite->getBlendFunc(), (engine::BlendFunc{1, 772}));
    scene->addChild(sprite);
    sprite->setBaseAlpha(200);
    sprite->setFlickAlpha(100);
    sprite->setBetweenFadeTime(0.25f);
    sprite->setDelayTime(0.25f);
    sprite->setStartDelayTime(0.5f);
    const auto after = [&](int quarters) {
        frames(quarters, 0.25);
        return int(sprite->getOpacity());
    };
    EXPECT_EQ(after(8), 200);
    sprite->animIFPlay();
    sprite->removeFromParent();
    scene->addChild(sprite);
    EXPECT_EQ(after(2), 200);
    EXPECT_EQ(after(2), 150);
    EXPECT_EQ(after(3), 125); // the end of a fade isn't shown, and holding has taken a frame
    sprite->animIFPause();
    EXPECT_EQ(after(5), 125);
    sprite->animIFResume();
    EXPECT_EQ(after(2), 150);
    sprite->animIFStop();
    EXPECT_EQ(after(5), 200);
}

// --- Skeletons

class SkeletonNodeTest : public FrameworkTest, protected BSpineAnimationListener {
protected:
    SkeletonNodeTest() {
        raven->setName("raven");
        raven->setBSpineAnimationListener(this);
        scene->addChild(raven);
    }
    std::string after(double seconds) {
        heard.clear();
        for (double left = seconds; left > 0.001; left -= 0.1) frames(1, 0.1);
        return heard;
    }
    void onBSpineAnimationTrackStart(const std::string& track, engine::TrackEntry*) override { heard += track + " starts;"; }
    void onBSpineAnimationTrackEnd(const std::string& track, engine::TrackEntry*) override {
        heard += track + " ends;";
        if (!std::exchange(leaves, false)) return;
        raven->removeFromParent();
        raven = nullptr;
    }
    void onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) override { heard += track + " completes;"; }
    void onBSpineAnimationTrackEvent(const std::string&, engine::TrackEntry*, const std::string& name, const engine::SkeletonEvent*) override { heard += name + "!"; }
    void setAnimationCompletedName(const std::string& node) override { heard += node + ": "; }

    RefPtr<BSpineAnimation> raven = BSpineAnimation::createWithBinaryFile("skeletons/raven.skel", "skeletons/raven.atlas");
    std::string heard;
    bool leaves = false; // at the next end
};

TEST_F(SkeletonNodeTest, listenersMayRemoveWhatTheyHearOf) {
    raven->playTrack("swing");
    after(0.2);
    leaves = true;
    raven->setAnimIFState(AIS_PLAYED);
    EXPECT_FALSE(raven);
}

TEST_F(SkeletonNodeTest, playsOneAnimationAtATime) {
    ASSERT_EQ(raven->getLastErrorStr(), "");
    EXPECT_EQ(raven->getTrackNames(), (std::vector<std::string>{"swing", "caw", "flap"}));
    ASSERT_TRUE(raven->playTrack("caw")); // of 1.7 seconds
    EXPECT_EQ(after(4), "caw starts;caw!caw!raven: caw completes;");
    EXPECT_TRUE(raven->isAnimIFFinished());

    raven->setLoopMode(SLM_LOOP);
    raven->playTrack("caw");
    after(2);
    EXPECT_NEAR(raven->getCurTrackTime(), 0.3f, 0.01f);
    raven->pauseAnimation();
    EXPECT_EQ(after(2), "");
    raven->setCurTrackTime(1);
    EXPECT_NEAR(raven->getCurTrackTime(), 1, 0.01f);
    raven->setCurTrackTime(9);
    EXPECT_EQ(raven->getCurTrackTime(), 0);

    raven->runAction(BAnimStateAction::create("flap", true, AIS_PLAYED));
    after(0.3);
    EXPECT_EQ(raven->getCurTrackName(), "flap");
    EXPECT_FALSE(raven->isAnimationPaused());
    EXPECT_FALSE(raven->playTrack("sing"));
    EXPECT_EQ(raven->getCurTrackName(), "");
    EXPECT_EQ(raven->getMaxTrackTime(), 0);
    EXPECT_TRUE(raven->isAnimIFFinished());
}

TEST_F(SkeletonNodeTest, whatBeginsShowsItsFirstPoseWithoutWaitingForTheNextFrame) {
    for (const bool atOnce : {false, true}) {
        atOnce ? raven->setAnimation(0, "swing", true) : raven->playTrack("flap");
        const std::vector<float> shown = raven->getSkeleton()->pose.numbers;
        raven->update(0);
        EXPECT_EQ(raven->getSkeleton()->pose.numbers, shown);
    }
}

TEST_F(SkeletonNodeTest, whatGivesWayBeforeItsFirstFrameLeavesNothing) {
    const auto other = BSpineAnimation::createWithBinaryFile("skeletons/raven.skel", "skeletons/raven.atlas");
    other->playTrack("caw");
    for (const bool atOnce : {false, true}) {
        raven->playTrack("swing");
        atOnce ? raven->setAnimation(0, "caw", false) : raven->playTrack("caw");
        EXPECT_EQ(raven->getSkeleton()->pose.numbers, other->getSkeleton()->pose.numbers);
        raven->update(0);
        EXPECT_EQ(raven->getSkeleton()->pose.numbers, other->getSkeleton()->pose.numbers);
    }
}

TEST_F(SkeletonNodeTest, whatIsStoppedTellsNothingOfItsStart) {
    const auto cat = BSpineAnimation::createWithBinaryFile("skeletons/lantern-cat.skel", "skeletons/lantern-cat.atlas");
    cat->setBSpineAnimationListener(this);
    scene->addChild(cat);
    cat->runAction(BAnimStateAction::create("walk", true, AIS_PLAYED)); // steps at once
    EXPECT_EQ(after(0.3), "walk ends;walk starts;step!");
    heard.clear();
    cat->animIFStop();
    EXPECT_EQ(heard, "walk ends;");
    cat->setBSpineAnimationListener(nullptr);
}

TEST_F(SkeletonNodeTest, goesOnWhereItIsPutBack) {
    raven->playTrack("flap", SLM_LOOP);
    raven->removeFromParent();
    scene->addChild(raven);
    after(0.5);
    EXPECT_NEAR(raven->getCurTrackTime(), 0.5f, 0.01f);
}

TEST_F(SkeletonNodeTest, withGlobalMixANewAnimationWaitsForTheRunningLoop) {
    raven->setIsGlobalMixEnabled(true);
    raven->playTrack("flap", SLM_LOOP); // of 1.6 seconds
    after(0.5);
    raven->playTrack("swing", SLM_LOOP);
    after(1);
    EXPECT_EQ(raven->getCurTrackName(), "flap");
    after(0.3);
    EXPECT_EQ(raven->getCurTrackName(), "swing");
    EXPECT_EQ(raven->getState()->getMixTimes().get("flap", "swing"), 0.25f);
}

TEST_F(SkeletonNodeTest, slotsAreHiddenAndPaintedByName) {
    raven->getSlotModifier("hat", true)->visible = false;
    EXPECT_FALSE(raven->isSlotVisible("hat"));
    raven->clearSlotModifier("hat");
    EXPECT_TRUE(raven->isSlotVisible("hat"));
    raven->clearSlotColor("hat");
    EXPECT_FALSE(raven->getSlotModifier("hat", false));

    raven->setColorInSlot("hat", {1, 0, 0, 1});
    raven->runAction(BSpineSlotFadeTo::create("hat", 1, 0));
    raven->runAction(BSpineSlotColorTo::create("hat", 1, {0, 1, 0, 1}));
    raven->runAction(BSpineAnimTimeScaleTo::create(1, 0));
    frames(3, 0.25);
    engine::Color4F shown;
    raven->fillSlotColor4F(raven->getSkeleton()->findSlot("hat"), shown);
    EXPECT_EQ(shown, engine::Color4F(0.5f, 0.5f, 0, 0.5f));
    EXPECT_EQ(raven->getTimeScale(), 0.5f);
    raven->clearSlotModifier("hat"); // under the actions' hands
    frames(4, 0.25);
    EXPECT_EQ(raven->getTimeScale(), 0);
    EXPECT_FALSE(raven->getSlotModifier("hat", false));
}

TEST_F(SkeletonNodeTest, markersFollowTheirPoint) {
    const RefPtr<BSpineAnimationMarker> marker(raven->createSpineMarker("beak-upper", "beak-upper", "beak", ""));
    ASSERT_TRUE(marker);
    EXPECT_EQ(raven->getSpineMarker("beak"), marker.get());
    EXPECT_FALSE(raven->createSpineMarker("beak-upper", "beak-upper", "beak", ""));
    EXPECT_FALSE(raven->createSpineMarker("beak-upper", "beak-upper", "tail", "other"));
    marker->setIsTrackingRotation(false);
    raven->playTrack("swing", SLM_LOOP);
    after(0.5);
    const Vec2 before = marker->getPosition();
    after(0.5);
    EXPECT_NE(marker->getPosition(), before);
    EXPECT_EQ(marker->getRotation(), 0);

    scene->addChild(marker); // it may hang elsewhere and outlive the skeleton
    raven->removeFromParent();
    raven = nullptr;
    marker->updateMarker();
}

TEST_F(SkeletonNodeTest, aMeshTakesThePictureOfAnotherFrameWhileItShows) {
    std::string error;
    const auto atlas = engine::SkeletonAtlas::parse("\na.png\n size 8 4\nplain\n at 0 0 4 4\nturned\n at 4 0 4 4\n turned\n", error);
    const std::string square = R"("kind": "mesh", "corners": [0, 0, 4, 0, 4, 4, 0, 4], "picture-corners": [0, 1, 1, 1, 1, 0, 0, 0], "triangles": [0, 1, 2, 0, 2, 3]})";
    const auto file = engine::readSkeletonJson(R"({"bones": [{"name": "root"}],
        "slots": [{"name": "one", "bone": "root", "attachment": "plain"}, {"name": "two", "bone": "root", "attachment": "turned"}],
        "skins": [{"attachments": [{"slot": "one", "name": "bare", "picture": "plain", "size": [4, 4]}, {"slot": "one", "name": "plain", )" + square + R"(, {"slot": "two", "name": "turned", )" + square + R"(]}],
        "animations": [{"name": "undress", "timelines": [{"kind": "attachment", "slot": "one", "times": [0], "values": ["bare"]}]}]})", atlas);
    ASSERT_TRUE(file.skeleton) << file.error;
    const std::vector<Color4> pixels(32);
    for (auto& attachment : file.skeleton->attachments) attachment.vertices.texture = engine::Texture::create(pixels.data(), engine::PixelFormat::RGBA8888, 8, 4);

    const auto node = BSpineAnimation::createWithData(file.skeleton);
    const auto picture = engine::Texture::create(pixels.data(), engine::PixelFormat::RGBA8888, 4, 4);
    const auto slot = [&](const char* name) { return node->getSkeleton()->findSlot(name); };
    for (const char* name : {"one", "two"})
        for (const bool turned : {false, true}) {
            SCOPED_TRACE(std::string(name) + (turned ? " turned" : ""));
            node->setSpriteFrameInSlot(name, engine::SpriteFrame::create(picture, {0, 0, 4, 4}, turned));
            const auto& vertices = node->getSlotAttachmentVertices(slot(name))->vertices;
            // The bottom corners, left and right; a turned frame has its bottom on the left.
            EXPECT_EQ(vertices[0].texCoord, turned ? Vec2(0, 0) : Vec2(0, 1));
            EXPECT_EQ(vertices[1].texCoord, turned ? Vec2(0, 1) : Vec2(1, 1));
        }
    node->playTrack("undress");
    node->update(0);
    EXPECT_EQ(slot("one")->getAttachment()->name, "bare");
    EXPECT_EQ(node->getSlotAttachmentVertices(slot("one")), &slot("one")->getAttachment()->vertices);
}

} // namespace
