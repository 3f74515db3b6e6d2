#include "tests/engine/StageTest.h"

#include "engine/input/EventDispatcher.h"
#include "engine/ui/ScrollView.h"

#include <map>

using namespace engine;

namespace {

// A view of 100 x 100 onto a container of 100 x 500.
class ScrollViewTest : public StageTest {
protected:
    ScrollViewTest() {
        view = ScrollView::create();
        view->setContentSize({100, 100});
        view->setInnerContainerSize({100, 500});
        view->setEventCallback([this](ScrollView&, ScrollEvent event) { ++events[event]; });
        scene->addChild(view);
    }

    float y() const { return view->getInnerContainerPosition().y; }
    void touch(TouchPhase phase, Vec2 place) {
        stage->events().touch(phase, 0, place);
        frames(1);
    }
    // A steady drag of some frames, then the finger lifts.
    void fling(Vec2 from, Vec2 step, int steps = 6) {
        touch(TouchPhase::Began, from);
        for (int i = 1; i <= steps; ++i) touch(TouchPhase::Moved, from + step * float(i));
        stage->events().touch(TouchPhase::Ended, 0, from + step * float(steps));
    }

    RefPtr<ScrollView> view;
    std::map<ScrollEvent, int> events;
};

TEST_F(ScrollViewTest, whatShowsStaysWhenSizesChange) {
    EXPECT_EQ(y(), -400); // the top
    view->setInnerContainerSize({100, 600});
    EXPECT_EQ(y(), -500);
    view->jumpToPercentVertical(50);
    EXPECT_EQ(y(), -250);
    view->setInnerContainerSize({100, 700});
    EXPECT_EQ(y(), -350);
    view->setContentSize({100, 200});
    EXPECT_EQ(y(), -250);
    // No gap opens where the content ends, and a container is never smaller than its view.
    view->jumpToBottom();
    view->setInnerContainerSize({100, 300});
    EXPECT_EQ(y(), 0);
    view->setInnerContainerSize({});
    EXPECT_EQ(view->getInnerContainerSize(), Size(100, 200));
    view->setContentSize({100, 100});
    EXPECT_EQ(view->getInnerContainerSize(), Size(100, 100));
    EXPECT_GT(events[ScrollEvent::ContainerMoved], 0);

    auto child = Node::create();
    view->addChild(child, 1, "row");
    EXPECT_EQ(view->getChildByName("row"), child.get());
    EXPECT_EQ(child->getParent(), view->getInnerContainer());
    view->removeAllChildren();
    EXPECT_EQ(child->getParent(), nullptr);
}

TEST_F(ScrollViewTest, codeScrollsInTheTimeAsked) {
    view->scrollToBottom(1, false);
    frames(30);
    EXPECT_NEAR(y(), -200, 1);
    frames(31);
    EXPECT_EQ(y(), 0);
    EXPECT_EQ(events[ScrollEvent::AutoScrollEnded], 1);
    view->scrollToPercentVertical(25, 1, true);
    frames(20);
    EXPECT_LT(y(), -200); // most of the way is made at first
    EXPECT_TRUE(view->isAutoScrolling());
    frames(60);
    EXPECT_EQ(y(), -300);
    EXPECT_FLOAT_EQ(view->getScrolledPercent().y, 25);
    // Also where fingers can't.
    view->setDirection(ScrollView::Direction::None);
    view->scrollToTop(0.1f, true);
    frames(10);
    EXPECT_EQ(y(), -400);
}

TEST_F(ScrollViewTest, theFingerDragsAndFlings) {
    touch(TouchPhase::Began, {50, 20});
    touch(TouchPhase::Moved, {80, 50});
    EXPECT_EQ(view->getInnerContainerPosition(), Vec2(0, -370));
    // A finger that rests before it lifts leaves the container where it is.
    frames(40);
    touch(TouchPhase::Ended, {80, 50});
    frames(10);
    EXPECT_EQ(y(), -370);
    EXPECT_EQ(events[ScrollEvent::Began], 1);
    EXPECT_EQ(events[ScrollEvent::Ended], 1);

    fling({50, 20}, {0, 2});
    const float lifted = y();
    frames(1);
    EXPECT_NEAR(y() - lifted, 2, 0.8f); // goes on as fast as the finger was
    frames(30);
    EXPECT_GT(y(), lifted + 20);
    // A touch stops it.
    touch(TouchPhase::Began, {50, 20});
    const float stopped = y();
    frames(5);
    EXPECT_EQ(y(), stopped);
    touch(TouchPhase::Ended, {50, 20});

    fling({50, 20}, {0, 12});
    frames(300);
    EXPECT_EQ(y(), 0);
    EXPECT_FALSE(view->isAutoScrolling());
    view->setInertiaEnabled(false);
    fling({50, 80}, {0, -10});
    frames(60);
    EXPECT_EQ(y(), -60);
}

TEST_F(ScrollViewTest, aBouncingContainerComesBack) {
    view->setBounceEnabled(true);
    touch(TouchPhase::Began, {50, 80});
    touch(TouchPhase::Moved, {50, 40});
    EXPECT_LT(y(), -400);
    EXPECT_GT(y(), -440); // harder to pull than the finger is
    touch(TouchPhase::Ended, {50, 40});
    EXPECT_EQ(events[ScrollEvent::BouncedTop], 1);
    frames(60);
    EXPECT_EQ(y(), -400);

    fling({50, 10}, {0, 15});
    float highest = y();
    for (int i = 0; i < 300; ++i) {
        frames(1);
        highest = std::max(highest, y());
    }
    EXPECT_GT(highest, 1);
    EXPECT_LE(highest, 12);
    EXPECT_EQ(y(), 0);
    EXPECT_EQ(events[ScrollEvent::BouncedBottom], 1);
    EXPECT_EQ(events[ScrollEvent::AutoScrollEnded], 2);
}

TEST_F(ScrollViewTest, aListThatStopsHearingTheFingerComesToRest) {
    const struct { const char* name; std::function<void(bool)> toggle; } cases[] = {
        {"it is disabled", [&](bool on) { view->setEnabled(!on); }},
        {"its touches are off", [&](bool on) { view->setTouchEnabled(!on); }},
        {"it is paused", [&](bool on) { on ? view->pause() : view->resume(); }},
        {"it is taken away", [&](bool on) { on ? view->removeFromParent() : scene->addChild(view); }},
    };
    view->setBounceEnabled(true);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        events.clear();
        touch(TouchPhase::Began, {50, 80});
        touch(TouchPhase::Moved, {50, 40});
        const float pulled = y();
        EXPECT_LT(pulled, -400);
        c.toggle(true);
        touch(TouchPhase::Moved, {50, 10});
        EXPECT_GE(y(), pulled);
        touch(TouchPhase::Ended, {50, 10});
        c.toggle(false);
        frames(60);
        EXPECT_EQ(y(), -400);
        EXPECT_EQ(events[ScrollEvent::Ended], 1);
    }
}

TEST_F(ScrollViewTest, aListPutToRestByItsOwnPressForgetsTheFinger) {
    view->setTouchCallback([&](Widget&, TouchPhase) { view->setTouchEnabled(false); });
    touch(TouchPhase::Began, {50, 50});
    touch(TouchPhase::Ended, {50, 50});
    view->setTouchCallback({});
    view->setTouchEnabled(true);
    MouseEvent turn;
    turn.kind = MouseEvent::Kind::Scroll;
    turn.location = {50, 50};
    turn.scroll = {0, -1};
    stage->events().dispatchMouse(turn);
    EXPECT_TRUE(view->isAutoScrolling());
}

TEST_F(ScrollViewTest, whoeverHearsOfAListMayCloseIt) {
    const std::function<void(ScrollView&)> changes[] = {
        [](ScrollView& list) { list.setEnabled(false); }, // while a finger drags it
        [](ScrollView& list) { list.setContentSize({100, 50}); },
    };
    for (const auto& change : changes) {
        scene->removeAllChildren();
        ScrollView* list = nullptr;
        scene->addChild(list = ScrollView::create().get());
        list->setContentSize({100, 100});
        list->setInnerContainerSize({100, 500});
        touch(TouchPhase::Began, {50, 50});
        touch(TouchPhase::Moved, {50, 60});
        list->setEventCallback([](ScrollView& closing, ScrollEvent) { closing.removeFromParent(); });
        change(*list);
        EXPECT_TRUE(scene->getChildren().empty());
        stage->events().cancelTouches();
    }
}

TEST_F(ScrollViewTest, aListTakesTheFingerOverFromItsButtons) {
    std::string heard;
    view->setAnchorPoint({0.5f, 0.5f});
    view->setPosition({50, 50});
    for (const bool swallows : {true, false}) {
        auto button = Widget::create();
        button->setContentSize({80, 40});
        button->setPosition({50, 450});
        button->setSwallowingTouches(swallows);
        button->setTouchEnabled(true);
        button->setTouchCallback([&](Widget&, TouchPhase phase) { heard += std::to_string(static_cast<int>(phase)); });
        view->addChild(button);

        // Sideways it is the button's.
        touch(TouchPhase::Began, {50, 50});
        touch(TouchPhase::Moved, {60, 50});
        touch(TouchPhase::Ended, {60, 50});
        EXPECT_EQ(std::exchange(heard, {}), "012");
        EXPECT_EQ(y(), -400);

        for (const auto& [turned, place] : {std::pair(90.0f, Vec2(60, 50)), {0.0f, Vec2(50, 60)}}) {
            view->setRotation(turned);
            view->jumpToTop();
            touch(TouchPhase::Began, {50, 50});
            touch(TouchPhase::Moved, place);
            EXPECT_FALSE(button->isHighlighted());
            EXPECT_FLOAT_EQ(y(), -390);
            frames(40);
            touch(TouchPhase::Ended, place);
            EXPECT_EQ(std::exchange(heard, {}), "013");
        }

        // One that keeps its fingers to itself doesn't scroll.
        button->setPropagatingTouches(false);
        button->setSwallowingTouches(true);
        touch(TouchPhase::Began, {50, 60});
        touch(TouchPhase::Moved, {50, 65});
        touch(TouchPhase::Ended, {50, 65});
        EXPECT_EQ(std::exchange(heard, {}), "012");
        EXPECT_EQ(y(), -390);
        view->removeAllChildren();
        view->jumpToTop();
    }
}

TEST_F(ScrollViewTest, theWheelTurnsTheListUnderTheMouse) {
    using Direction = ScrollView::Direction;
    view->setInnerContainerSize({500, 500});
    const auto turn = [&](Vec2 mouse, Vec2 notches) {
        view->jumpToPercent({50, 50});
        const Vec2 before = view->getInnerContainerPosition();
        for (int i = 0; i < 2; ++i) {
            MouseEvent event;
            event.kind = MouseEvent::Kind::Scroll;
            event.location = mouse;
            event.scroll = notches;
            stage->events().dispatchMouse(event);
        }
        frames(20);
        return view->getInnerContainerPosition() - before;
    };
    const struct { Direction direction; Vec2 mouse, notches, way; } cases[] = {
        {Direction::Vertical, {50, 50}, {0, 1}, {0, -40}}, // up, towards the top
        {Direction::Vertical, {50, 50}, {0, -20}, {0, 200}},
        {Direction::Vertical, {150, 50}, {0, 1}, {}},
        {Direction::Horizontal, {50, 50}, {0, -1}, {-40, 0}},
        {Direction::Both, {50, 50}, {1, 0}, {-40, 0}},
        {Direction::None, {50, 50}, {0, 1}, {}},
    };
    for (const auto& c : cases) {
        view->setDirection(c.direction);
        const Vec2 way = turn(c.mouse, c.notches);
        EXPECT_LT(way.distance(c.way), 0.01f) << way.x << " " << way.y << " in place of " << c.way.x << " " << c.way.y;
    }
}

TEST_F(ScrollViewTest, theBarHidesWhenNothingMoves) {
    auto litAt = [&] { return colorAt(picture(), 92, 85) != Color4(0, 0, 0); };
    frames(5);
    EXPECT_FALSE(litAt());
    view->scrollToPercentVertical(10, 0.2f, false);
    frames(2);
    EXPECT_TRUE(litAt());
    frames(60);
    EXPECT_FALSE(litAt());
    view->setScrollBarAutoHide(false);
    frames(1);
    EXPECT_TRUE(litAt());
    view->setScrollBarEnabled(false);
    EXPECT_FALSE(litAt());
}

} // namespace
