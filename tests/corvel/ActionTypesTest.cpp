/*
 * Plays action tracks on sprites and compares a property of the node at set times. step()
 * describes one action, a track maps ids to such steps, and play() stores the track on the node
 * and starts it; frames() then moves time on by a number of frames of a given length. The first
 * tests go through tables of single and composite actions. The later ones cover tracks that run
 * tracks on other nodes, links that form a circle or are shared, and a node that disappears while
 * its track plays.
 */
#include "tests/corvel/FrameworkTest.h"

#include "corvel/actions/BRunActionTrack.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/NModuleActionTracks.h"
#include "engine/render/Sprite.h"

#include <cmath>
#include <limits>

using engine::Color3;
using engine::Node;
using engine::Size;
using engine::Vec2;

namespace {

// What is read of the node while an action of two seconds plays.
using Read = float (*)(engine::Sprite&);

// begin is read after a frame of no length, middle after one second and end after two and a half,
// when a two-second action is over.
struct Played {
    const char* name;
    BGDParams params;
    Read read;
    float begin, middle, end;
};

// None of these lambdas captures anything, so each converts to the plain function pointer Read.
// All give a float, with false and true as 0 and 1, which lets one table hold every property.
constexpr auto x = [](engine::Sprite& n) { return n.getPositionX(); };
constexpr auto y = [](engine::Sprite& n) { return n.getPositionY(); };
constexpr auto opacity = [](engine::Sprite& n) { return float(n.getOpacity()); };
constexpr auto red = [](engine::Sprite& n) { return float(n.getColor().r); };
constexpr auto width = [](engine::Sprite& n) { return n.getContentSize().width; };
constexpr auto turn = [](engine::Sprite& n) { return n.getRotationX(); };
constexpr auto skew = [](engine::Sprite& n) { return n.getSkewX(); };
constexpr auto scale = [](engine::Sprite& n) { return n.getScaleX(); };
constexpr auto anchor = [](engine::Sprite& n) { return n.getAnchorPoint().x; };
constexpr auto shown = [](engine::Sprite& n) { return float(n.isVisible()); };
constexpr auto layer = [](engine::Sprite& n) { return float(n.getLocalZ()); };
constexpr auto flippedX = [](engine::Sprite& n) { return float(n.isFlippedX()); };
constexpr auto flippedY = [](engine::Sprite& n) { return float(n.isFlippedY()); };

// Parameters are grouped by type. The first group sets the duration of two seconds and the second
// holds the action's own values; actions that work at once show their end value from the first
// frame regardless of the duration.
BGDParams of(eActionType type, std::map<int, BValue> params) { return {{AT_FINITE_TIME, {{0, 2.0f}}}, {type, std::move(params)}}; }

class ActionTypesTest : public FrameworkTest {
protected:
    // node and other are siblings under the scene, where actions find other by its name. Each
    // property of other that a "ToNode" row reads differs from that of node, so an action that
    // does nothing can't reach the expected end.
    ActionTypesTest() {
        node->setContentSize({100, 50});
        node->setPosition(100, 100);
        node->setColor({200, 0, 0});
        other->setName("other");
        other->setPosition(300, 0);
        other->setOpacity(55);
        other->setContentSize({200, 10});
        other->setScaleX(3);
        other->setRotationAngles(40, 40);
        other->setSkewX(20);
        other->setAnchorPoint({1, 1});
        other->setColor({100, 0, 0});
        scene->addChild(node);
        scene->addChild(other);
    }

    // This replaces all tracks of the node, so a test that needs several must set them itself. A
    // failed ASSERT leaves only this function, and the test that called it goes on.
    void play(const BGDTrack& track) {
        BGDHelper::getModuleActionTracks(node.get(), true)->setActionsTracksMap({{"track", track}});
        ASSERT_TRUE(views->playActionTrack(node.get(), "track"));
    }
    // inLinks are the ids of the steps this one takes as inputs, and outLink is the id of the step
    // that takes it, or -1 for none. The id must equal the step's key in the track. The name must
    // belong to a known adapter, because the result of the lookup is used without a check.
    static sBGDActionInfo step(int id, const std::string& name, BGDParams params, std::vector<int> inLinks = {}, int outLink = -1) {
        sBGDActionInfo info;
        info.actId = id;
        info.strId = name;
        info.intTypeId = info.actionType = BGameManager::getInstance()->getBGDManager()->getActionAdapter(name)->getTypeID();
        info.params = std::move(params);
        // The count has to be taken before the vector is moved from on the next line.
        info.inLinksCount = static_cast<int>(inLinks.size());
        info.inLinks = std::move(inLinks);
        info.outLink = outLink;
        return info;
    }

    // Created before the constructor's body runs, which already uses both.
    engine::RefPtr<engine::Sprite> node = engine::Sprite::create(), other = engine::Sprite::create();
};

TEST_F(ActionTypesTest, everyTypeChangesItsNode) {
    // Places and sizes are given as fractions, with 0.1 standing for 200 across: MoveTo ends at
    // 200, while MoveBy ends at 100 + 200 = 300. ScaleBy multiplies, 1 * 3 = 3, but AnchorBy adds,
    // 0.5 + 1 = 1.5. The jumps end at the height they began at, so y is 100 at both ends and 100 +
    // 100 = 200 at the top, halfway through.
    const Played table[] = {
        {"FadeTo", of(AT_FADE_TO, {{0, 55}}), opacity, 255, 155, 55},
        {"TintTo", of(AT_TINT_TO, {{0, 100}}), red, 200, 150, 100},
        {"TintBy", of(AT_TINT_BY, {{0, -100}}), red, 200, 150, 100},
        {"MoveTo", of(AT_MOVE_TO, {{2, 0.1f}, {3, 0.0f}}), x, 100, 150, 200},
        {"MoveBy", of(AT_MOVE_BY, {{2, 0.1f}, {3, 0.0f}}), x, 100, 200, 300},
        {"ResizeTo", of(AT_RESIZE_TO, {{2, 0.1f}, {3, 0.1f}}), width, 100, 150, 200},
        {"ResizeBy", of(AT_RESIZE_BY, {{2, 0.1f}, {3, 0.1f}}), width, 100, 200, 300},
        {"RotateTo", of(AT_ROTATE_TO, {{0, 90.0f}, {1, 90.0f}}), turn, 0, 45, 90},
        {"RotateBy", of(AT_ROTATE_BY, {{0, 90.0f}, {1, 90.0f}}), turn, 0, 45, 90},
        {"SkewTo", of(AT_SKEW_TO, {{0, 20.0f}}), skew, 0, 10, 20},
        {"ScaleTo", of(AT_SCALE_TO, {{0, 3.0f}}), scale, 1, 2, 3},
        {"ScaleBy", of(AT_SCALE_BY, {{0, 3.0f}}), scale, 1, 2, 3},
        {"AnchorTo", of(AT_ANCHOR_TO, {{0, 1.0f}}), anchor, 0.5f, 0.75f, 1},
        {"AnchorBy", of(AT_ANCHOR_BY, {{0, 1.0f}}), anchor, 0.5f, 1, 1.5f},
        {"JumpTo", of(AT_JUMP_TO, {{3, 1}, {4, 0.05f}, {5, 0.1f}, {6, 0.1f}}), y, 100, 200, 100},
        {"JumpBy", of(AT_JUMP_BY, {{3, 1}, {4, 0.05f}, {5, 0.0f}, {6, 0.1f}}), y, 100, 200, 100},
        {"Blink", of(AT_BLINK, {{0, 1}}), shown, 0, 1, 1},
        {"MoveToNode", of(AT_MOVE_TO_NODE, {{0, "other"}}), x, 100, 200, 300},
        {"AnchorToNode", of(AT_ANCHOR_TO_NODE, {{0, "other"}}), anchor, 0.5f, 0.75f, 1},
        {"FadeToNode", of(AT_FADE_TO_NODE, {{0, "other"}}), opacity, 255, 155, 55},
        {"ResizeToNode", of(AT_RESIZE_TO_NODE, {{0, "other"}}), width, 100, 150, 200},
        {"RotateToNode", of(AT_ROTATE_TO_NODE, {{0, "other"}}), turn, 0, 20, 40},
        {"ScaleToNode", of(AT_SCALE_TO_NODE, {{0, "other"}}), scale, 1, 2, 3},
        {"SkewToNode", of(AT_SKEW_TO_NODE, {{0, "other"}}), skew, 0, 10, 20},
        {"TintToNode", of(AT_TINT_TO_NODE, {{0, "other"}}), red, 200, 150, 100},
        {"Show", {}, shown, 1, 1, 1},
        {"Hide", {}, shown, 0, 0, 0},
        {"VisSwitch", {}, shown, 0, 0, 0},
        {"FlipX", of(AT_FLIP_X, {{0, true}}), flippedX, 1, 1, 1},
        {"FlipY", of(AT_FLIP_Y, {{0, true}}), flippedY, 1, 1, 1},
        {"Place", of(AT_PLACE, {{2, 0.1f}, {3, 0.0f}}), x, 200, 200, 200},
        {"Anchor", of(AT_ANCHOR, {{0, 1.0f}}), anchor, 1, 1, 1},
        {"SetAnchor", of(AT_SET_ANCHOR, {{0, 1.0f}}), anchor, 1, 1, 1},
        {"SetContentSize", of(AT_SET_CONTENT_SIZE, {{2, 0.1f}, {3, 0.1f}}), width, 200, 200, 200},
        {"SetLayer", of(AT_SET_LAYER, {{0, 7}}), layer, 7, 7, 7},
        {"SetOpacity", of(AT_SET_OPACITY, {{0, 9}}), opacity, 9, 9, 9},
        {"SetPosition", of(AT_SET_POSITION, {{2, 0.1f}, {3, 0.0f}}), x, 200, 200, 200},
        {"SetRotation", of(AT_SET_ROTATION, {{0, 30.0f}, {1, 30.0f}}), turn, 30, 30, 30},
        {"SetScale", of(AT_SET_SCALE, {{0, 3.0f}, {1, 3.0f}}), scale, 3, 3, 3},
        {"SetSkew", of(AT_SET_SKEW, {{0, 20.0f}}), skew, 20, 20, 20},
        {"SetTint", of(AT_SET_TINT, {{0, 100}}), red, 100, 100, 100},
    };
    for (const Played& played : table) {
        SCOPED_TRACE(played.name);
        // A new sprite for each row keeps the changes of one row out of the next. It starts with
        // the same size, position and colour as the constructor's node, and the begin column
        // counts on these.
        const auto fresh = engine::Sprite::create();
        fresh->setContentSize({100, 50});
        fresh->setPosition(100, 100);
        fresh->setColor({200, 0, 0});
        node->removeFromParent();
        scene->addChild(node = fresh);

        play({{1, step(1, played.name, played.params)}});
        // A frame of no length starts the action without moving it on, so begin is the value at
        // time 0.
        frames(1, 0);
        const float begin = played.read(*node);
        frames(4, 0.25);
        const float middle = played.read(*node);
        // Together with the four frames before, 10 * 0.25 = 2.5 seconds, safely past the end at
        // two.
        frames(6, 0.25);
        EXPECT_NEAR(begin, played.begin, 0.6f);
        EXPECT_NEAR(middle, played.middle, 1.1f);
        EXPECT_NEAR(played.read(*node), played.end, 0.01f);
    }
}

TEST_F(ActionTypesTest, compositesTakeTheirInputs) {
    const BGDParams moving = of(AT_MOVE_BY, {{2, 0.1f}, {3, 0.0f}});
    struct Case {
        const char* name;
        BGDParams params;
        float atOne, atFour;
    };
    // After a second and after four, of a move by 200 in two seconds and another one like it.
    const Case table[] = {
        {"Sequence", {}, 200, 500},       {"Spawn", {}, 300, 500},          {"Repeat", of(AT_REPEAT, {{0, 2}}), 200, 500},
        {"RepeatForever", {}, 200, 500},  {"Easing", of(AT_EASING, {{0, 12}}), 150, 300},
        {"EasingRate", of(AT_EASING_RATE, {{0, 2.0f}, {1, 0}}), 150, 300}, {"EasingScale", of(AT_EASING_SCALE, {{0, 2.0f}}), 150, 300},
    };
    for (const Case& c : table) {
        SCOPED_TRACE(c.name);
        // RepeatForever would otherwise go on pushing the node during the rows after it.
        node->stopAllActions();
        node->setPosition(100, 100);
        play({{1, step(1, c.name, c.params, {2, 3})}, {2, step(2, "MoveBy", moving, {}, 1)}, {3, step(3, "MoveBy", moving, {}, 1)}});
        frames(1, 0);
        frames(4, 0.25);
        EXPECT_NEAR(node->getPositionX(), c.atOne, 1);
        frames(12, 0.25);
        EXPECT_NEAR(node->getPositionX(), c.atFour, 1);
    }
}

TEST_F(ActionTypesTest, tracksStartOtherTracks) {
    // A quarter of the width, 500, is set at once, so a few short frames are enough for both
    // tracks.
    const BGDTrack moving{{1, step(1, "Place", {{AT_PLACE, {{2, 0.25f}, {3, 0.0f}}}})}};
    const auto child = Node::create();
    child->setName("child");
    node->addChild(child);
    BGDHelper::getModuleActionTracks(other.get(), true)->addActionTrack("go", moving);
    BGDHelper::getModuleActionTracks(child.get(), true)->addActionTrack("go", moving);
    const BValue go = "go";
    // The first group names the track to run and the second the node it belongs to: a sibling for
    // RunTrackBro, a child for RunTrackChild. The sequence runs one after the other.
    play({{1, step(1, "Sequence", {}, {2, 3})},
          {2, step(2, "RunTrackBro", {{AT_RUN_TRACK, {{0, go}}}, {AT_RUN_TRACK_BRO, {{0, "other"}}}}, {}, 1)},
          {3, step(3, "RunTrackChild", {{AT_RUN_TRACK, {{0, go}}}, {AT_RUN_TRACK_CHILD, {{0, "child"}}}}, {}, 1)}});
    frames(4, 0.1);
    EXPECT_EQ(other->getPositionX(), 500);
    EXPECT_EQ(child->getPositionX(), 500);
}

TEST_F(ActionTypesTest, tracksOfTracksKeepTheirPace) {
    const auto run = [&](int id, const char* type, const char* track, int outLink = -1) { return step(id, type, {{AT_RUN_TRACK, {{0, track}}}, {AT_RUN_TRACK_BRO, {{0, "other"}}}}, {}, outLink); };
    const sBGDActionInfo move = step(1, "MoveBy", of(AT_MOVE_BY, {{2, 0.1f}, {3, 0.0f}}));
    // The same move as an input of step 1: its id has to match the key 2, and its outLink the step
    // that takes it.
    auto moved = move;
    moved.actId = 2;
    moved.outLink = 1;
    // Both nodes have a track "show", so the name comes up twice on the way from node to the move.
    // That is no circle, since the nodes differ, and the length must still be 2. An endless track
    // inside another endless one must give the largest float and still move at the usual pace, 300
    // + 100 = 400 after a second.
    const struct { const char* name; BGDTrack show, open; float length, atOne; } cases[] = {
        {"a track that runs another of the first one's name", {{1, move}}, {{1, run(1, "RunTrackSelf", "show")}}, 2, 400},
        {"an endless track, endlessly", {{1, step(1, "RepeatForever", {}, {2})}, {2, moved}}, {{1, step(1, "RepeatForever", {}, {2})}, {2, run(2, "RunTrackSelf", "show", 1)}}, std::numeric_limits<float>::max(), 400},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        other->setPosition(300, 0);
        BGDHelper::getModuleActionTracks(other.get(), true)->setActionsTracksMap({{"show", c.show}, {"open", c.open}});
        auto* tracks = BGDHelper::getModuleActionTracks(node.get(), true);
        // "track" runs the node's own "show", which runs "open" on other, which in turn runs the
        // "show" of other.
        tracks->setActionsTracksMap({{"show", {{1, run(1, "RunTrackBro", "open")}}}, {"track", {{1, run(1, "RunTrackSelf", "show")}}}});
        EXPECT_FLOAT_EQ(AAdapter::getActionTrackDuration("show", tracks->getTrackActions("show"), node.get()), c.length);
        node->stopAllActions();
        // play() would replace the map just set and lose "show", so the track is started directly.
        views->playActionTrack(node.get(), "track");
        frames(1, 0);
        frames(4, 0.25);
        EXPECT_NEAR(other->getPositionX(), c.atOne, 0.1f);
    }
}

TEST_F(ActionTypesTest, actionsThatTakeEachOtherPlayOnce) {
    // Step 2 takes step 1, which takes step 2, and it also takes itself. Following these links
    // would never end, so they must be dropped while step 3 is still carried out, and nothing may
    // be left running.
    play({{1, step(1, "Sequence", {}, {2})}, {2, step(2, "Sequence", {}, {1, 2, 3}, 1)}, {3, step(3, "Place", of(AT_PLACE, {{2, 0.25f}, {3, 0.0f}}), {}, 2)}});
    frames(4, 0.1);
    EXPECT_EQ(node->getPositionX(), 500);
    EXPECT_EQ(node->getNumberOfRunningActions(), 0u);
}

TEST_F(ActionTypesTest, anActionThatTwoOthersTakeRunsInBoth) {
    const BGDParams moving = of(AT_MOVE_BY, {{2, 0.1f}, {3, 0.0f}});
    // Steps 4 and 5 are listed as inputs by both sequences, though their outLink can name only
    // step 2. Each sequence must get its own move: two at once give 100 + 200 + 200 = 500, whereas
    // a single one would stop at 300.
    play({{1, step(1, "Spawn", {}, {2, 3})}, {2, step(2, "Sequence", {}, {4, 5}, 1)}, {3, step(3, "Sequence", {}, {4, 5}, 1)}, {4, step(4, "MoveBy", moving, {}, 2)}, {5, step(5, "DelayTime", moving, {}, 2)}});
    // Five seconds, enough for the two of the move and the two of the delay.
    frames(20, 0.25);
    EXPECT_EQ(node->getPositionX(), 500);
}

TEST_F(ActionTypesTest, aTrackOnANodeThatGoesIsOver) {
    auto leaving = Node::create();
    scene->addChild(leaving);
    BGDHelper::getModuleActionTracks(leaving.get(), true)->addActionTrack("go", {{1, step(1, "MoveBy", of(AT_MOVE_BY, {{2, 0.1f}}))}});
    // The action runs on node but plays the track of leaving, so it can outlive the node whose
    // track it plays.
    node->runAction(BRunActionTrack::create("go", leaving.get()));
    frames(2, 0.1);
    // Only 0.2 of the two seconds have passed, so the action ending later can't be put down to its
    // duration.
    EXPECT_EQ(node->getNumberOfRunningActions(), 1u);
    scene->removeChild(leaving.get());
    // The scene's reference went with removeChild() and this was the test's own. The action has to
    // notice that its node is gone and finish early.
    leaving = nullptr;
    frames(2, 0.1);
    EXPECT_EQ(node->getNumberOfRunningActions(), 0u);
}

} // namespace
