#include "tests/engine/StageTest.h"

#include "engine/actions/ActionManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"

using namespace engine;

namespace {

class ActionTest : public StageTest {
protected:
    ActionTest() : node(Node::create()) { scene->addChild(node); }

    // The first step shows the beginning, whatever time has gone by.
    void pass(double seconds) {
        if (!begun) frames(1, 0.1);
        begun = true;
        frames(1, seconds);
    }
    RefPtr<Node> node;
    bool begun = false;
};

TEST_F(ActionTest, changesPassThroughTheirMiddleAndEndExactly) {
    const struct {
        const char* name;
        RefPtr<IntervalAction> action;
        const Property& property;
        Property::Numbers start, middle, end;
    } cases[] = {
        {"move to", moveTo(0.4, {10, 20}), Property::position, {2, 4}, {6, 12}, {10, 20}},
        {"move by", moveBy(0.4, {10, 20}), Property::position, {2, 4}, {7, 14}, {12, 24}},
        {"scale by", scaleBy(0.4, 3, 1), Property::scale, {2, 2}, {4, 2}, {6, 2}},
        {"rotate the short way", rotateTo(0.4, 350), Property::rotation, {10, 10}, {0, 0}, {350, 350}},
        {"fade", fadeTo(0.4, 0), Property::opacity, {200}, {100}, {0}},
        {"tint by", tintBy(0.4, -20, 0, 40), Property::color, {100, 100, 100}, {90, 100, 120}, {80, 100, 140}},
        {"jump", jumpBy(0.4, {8, 0}, 10, 1), Property::position, {0, 0}, {4, 10}, {8, 0}},
        {"bezier to", bezierTo(0.4, {1, 8}, {9, 8}, {10, 0}), Property::position, {0, 0}, {5, 6}, {10, 0}},
        {"ease", eased(Ease::QuadraticIn, moveTo(0.4, {8, 0})), Property::position, {0, 0}, {2, 0}, {8, 0}},
        {"stretch", TimeStretch::create(2, moveTo(0.2, {8, 0})), Property::position, {0, 0}, {4, 0}, {8, 0}},
        {"repeat", repeat(2, moveBy(0.2, {8, 0})), Property::position, {0, 0}, {8, 0}, {16, 0}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        c.property.set(*node, c.start);
        begun = false;
        node->runAction(c.action);
        const auto expect = [&](const Property::Numbers& numbers) {
            for (size_t i = 0; i < 3; ++i) EXPECT_NEAR(c.property.get(*node)[i], numbers[i], 0.001);
        };
        pass(0);
        expect(c.start);
        pass(0.2);
        expect(c.middle);
        pass(0.3);
        expect(c.end);
        EXPECT_EQ(node->getNumberOfRunningActions(), 0u);
    }
}

TEST_F(ActionTest, changesByAddUp) {
    node->runAction(moveBy(0.4, {10, 0}));
    node->runAction(moveBy(0.4, {0, 6}));
    pass(0.2);
    pass(0.2);
    EXPECT_NEAR(node->getPositionX(), 10, 0.001);
    EXPECT_NEAR(node->getPositionY(), 6, 0.001);
}

TEST_F(ActionTest, curvesStartAndEndWhereTheyShould) {
    for (int ease = 0; ease < static_cast<int>(Ease::Bezier); ++ease) {
        const Curve curve = static_cast<Ease>(ease);
        EXPECT_NEAR(curve(0), 0, 0.001) << ease;
        EXPECT_NEAR(curve(1), 1, 0.001) << ease;
        if (ease % 3 == 2) {
            EXPECT_NEAR(curve(0.5), 0.5, 0.001) << ease;
        }
        // The slow start mirrors the slow end; powers have a rule of their own.
        const bool power = ease >= static_cast<int>(Ease::PowerIn) && ease <= static_cast<int>(Ease::PowerInOut);
        if (ease % 3 == 0 && !power) {
            EXPECT_NEAR(curve(0.3), 1 - Curve(static_cast<Ease>(ease + 1))(0.7), 0.001) << ease;
        }
    }
    EXPECT_NEAR(Curve(Ease::PowerOut, 2)(0.25), 0.5, 0.001);
    EXPECT_NEAR(Curve(0, 0, 1, 1)(0.5), 0.5, 0.001);
}

TEST_F(ActionTest, whatAnEaseHoldsSwingsWithItAndHappensOnce) {
    std::string order;
    const auto note = [&](char c) { return call([&order, c] { order += c; }); };
    const auto move = [](double seconds) { return moveBy(seconds, {100, 0}); };
    const struct { const char* name; std::function<RefPtr<IntervalAction>()> make; const char* order; float end; bool swings; } cases[] = {
        {"sequence", [&] { return sequence(note('a'), move(1), note('b')); }, "ab", 100, true},
        {"spawn", [&] { return spawn(note('a'), move(1), moveBy(0, {0, 0})); }, "a", 100, true},
        {"repeat", [&] { return repeat(4, move(0.25)); }, "", 400, false},
    };
    for (const Ease ease : {Ease::BounceIn, Ease::BackIn, Ease::BackOut, Ease::BackInOut, Ease::ElasticIn, Ease::ElasticOut, Ease::ElasticInOut})
        for (const auto& c : cases) {
            SCOPED_TRACE(std::string(c.name) + " " + std::to_string(static_cast<int>(ease)));
            const auto plain = Node::create();
            scene->addChild(plain);
            node->setPosition(0, 0);
            order.clear();
            node->runAction(eased(ease, c.make()));
            plain->runAction(eased(ease, move(1)));
            for (int i = 0; i < 70; ++i) {
                frames(1);
                if (c.swings) {
                    EXPECT_NEAR(node->getPositionX(), plain->getPositionX(), 0.01);
                }
            }
            EXPECT_EQ(order, c.order);
            EXPECT_NEAR(node->getPositionX(), c.end, 0.01);
        }
}

TEST_F(ActionTest, whoeverIsHiddenAfterBlinkingStaysHidden) {
    node->runAction(spawn(blink(0.2, 2), sequence(delay(0.4), hide())));
    frames(6, 0.1);
    EXPECT_FALSE(node->isVisible());
    EXPECT_EQ(node->getNumberOfRunningActions(), 0u);
}

TEST_F(ActionTest, whatTakesNoTimeRunsThroughInOneStep) {
    std::string order;
    const auto note = [&](char c) { return call([&order, c] { order += c; }); };
    node->runAction(sequence(note('a'), note('b'), delay(0), note('c')));
    node->runAction(sequence(note('d'), delay(0.1), note('e')));
    frames(1, 5);
    EXPECT_EQ(order, "abcd");
    frames(1, 0.2);
    EXPECT_EQ(order, "abcde");
}

TEST_F(ActionTest, innerActionsMayComeLaterOrNever) {
    const auto late = Sequence::create();
    const auto loop = RepeatForever::create();
    for (const RefPtr<Action>& empty : {RefPtr<Action>(Sequence::create()), RefPtr<Action>(Spawn::create()), RefPtr<Action>(Repeat::create(3)),
                                       RefPtr<Action>(EaseAction::create(Ease::BackIn)), RefPtr<Action>(RepeatForever::create())})
        node->runAction(empty);
    late->setActions({moveBy(0.1, {1, 0}), moveBy(0.1, {1, 0})});
    loop->setInner(late);
    EXPECT_DOUBLE_EQ(late->getDuration(), 0.2);
    node->runAction(loop);
    pass(0.2);
    EXPECT_NEAR(node->getPositionX(), 2, 0.001);
    EXPECT_EQ(node->getNumberOfRunningActions(), 2u);
}

TEST_F(ActionTest, anEndlessRepeatKeepsItsPaceInsideASequence) {
    const auto track = sequence(repeatForever(moveBy(0.5, {10, 0})), call([] { FAIL(); }));
    node->runAction(track);
    pass(0.25);
    EXPECT_NEAR(node->getPositionX(), 5, 0.001);
    for (int i = 0; i < 3600; ++i) stage->actions().tick(1.0 / 60);
    EXPECT_NEAR(node->getPositionX(), 5 + 1200, 0.01);
    track->setElapsed(100.25); // loops are kept in step by writing their time
    const float before = node->getPositionX();
    stage->actions().tick(0);
    EXPECT_NEAR(std::fmod(node->getPositionX() - before + 1000, 10), 0, 0.01);
}

TEST_F(ActionTest, anEndlessRepeatOfNextToNoTimeLetsTheFrameEnd) {
    int passes = 0;
    node->runAction(repeatForever(sequence(delay(1e-20), call([&] { ++passes; }))));
    for (int frame = 0; frame < 3; ++frame) stage->actions().tick(1.0 / 60);
    EXPECT_EQ(passes, 3);
}

TEST_F(ActionTest, actionsMayStopAnythingWhileTheyRun) {
    size_t counted = 0;
    auto second = Node::create();
    scene->addChild(second);
    const auto never = call([] { FAIL(); });
    Action* other = second->runAction(sequence(delay(0), never));
    node->runAction(sequence(delay(0.1), call([&] {
        counted = node->getNumberOfRunningActions();
        node->stopAllActions();
        second->stopAction(other);
        second->removeFromParent();
        node->removeFromParent();
    }), never));
    second->pause();
    pass(0.2);
    pass(0.2);
    EXPECT_EQ(counted, 1u);
    EXPECT_EQ(node->getNumberOfRunningActions(), 0u);
}

TEST_F(ActionTest, whoeverHearsOfAChangeMayStopIt) {
    struct Stopper : NodeListener {
        void onNodePositionChanged(Node* node, const Vec2& position) override {
            if (position.x > 10) node->stopAllActions();
        }
    } stopper;
    node->addNodeListener(&stopper);
    for (const auto& action : {moveTo(1, {100, 0}), moveBy(1, {100, 0}), jumpBy(1, {100, 0}, 0, 1)}) {
        node->setPosition(0, 0);
        node->runAction(eased(Ease::QuadraticOut, action));
        frames(20, 0.1);
        EXPECT_NEAR(node->getPositionX(), 19, 0.01);
    }
    node->delNodeListener(&stopper);
}

TEST_F(ActionTest, whoeverHearsOfAnActionsEndMayCloseItsNode) {
    struct Closer : ActionDelegate {
        Node* node = nullptr;
        void onActionDelegateActionDone(Action*) override {}
        void onActionDelegateActionDestructed(Action*) override { node->removeFromParent(); }
    } closer;
    for (const auto& stop : {&Node::cleanup, &Node::stopAllActions}) {
        scene->addChild(closer.node = Node::create().get());
        closer.node->runAction(delay(1))->setDelegate(&closer);
        (closer.node->*stop)();
        EXPECT_EQ(scene->getChildren().size(), 1u);
    }
}

TEST_F(ActionTest, timeScaleHoldsAndHurries) {
    Action* action = node->runAction(moveTo(1, {100, 0}));
    pass(0.25);
    action->setTimeScale(0);
    pass(0.25);
    EXPECT_NEAR(node->getPositionX(), 25, 0.001);
    action->setTimeScale(100);
    pass(0.01);
    EXPECT_NEAR(node->getPositionX(), 100, 0.001);
}

struct Watcher : ActionDelegate {
    std::string heard;
    void onActionDelegateActionUpdate(Action*, float, float elapsed) override { heard += elapsed > 0 ? 'u' : '0'; }
    void onActionDelegateActionDone(Action*) override { heard += 'd'; }
    void onActionDelegateActionDestructed(Action*) override { heard += '~'; }
};

TEST_F(ActionTest, aDelegateHearsTheWholeStory) {
    Watcher watcher;
    node->runAction(delay(0.2))->setDelegate(&watcher);
    pass(0.1);
    pass(0.2);
    EXPECT_EQ(watcher.heard, "0uud~");
}

} // namespace
