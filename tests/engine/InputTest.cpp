#include "tests/engine/StageTest.h"

#include "engine/input/EventDispatcher.h"
#include "engine/scene/FadeScene.h"

#include <gmock/gmock.h>

#include <map>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class InputTest : public StageTest {
protected:
    EventDispatcher& events() { return stage->events(); }

    // A listener that claims every finger and notes what it hears, as "name+" for a beginning, then "~", "-" and "x".
    RefPtr<TouchListener> listener(const std::string& name) {
        auto listener = TouchListener::create();
        listener->onBegan = [this, name](Touch&, Event&) {
            heard.push_back(name + "+");
            return true;
        };
        listener->onMoved = [this, name](Touch&, Event&) { heard.push_back(name + "~"); };
        listener->onEnded = [this, name](Touch&, Event&) { heard.push_back(name + "-"); };
        listener->onCancelled = [this, name](Touch&, Event&) { heard.push_back(name + "x"); };
        return listener;
    }

    RefPtr<Node> node(const std::string& name, Node& parent, int z = 0) {
        auto node = Node::create();
        parent.addChild(node, z, name);
        listeners[name] = listener(name);
        events().add(listeners[name], *node);
        return node;
    }

    void touch(TouchPhase phase, long finger = 0, Vec2 place = {}) {
        events().touch(phase, finger, place);
        events().flushMoves();
    }
    void tap() {
        touch(TouchPhase::Began);
        touch(TouchPhase::Ended);
    }

    std::vector<std::string> told() { return std::exchange(heard, {}); }

    std::vector<std::string> heard;
    std::map<std::string, RefPtr<TouchListener>> listeners;
};

TEST_F(InputTest, theTopmostNodeHearsFirst) {
    events().add(listener("late"), 1);
    auto below = node("below", *scene), above = node("above", *scene);
    node("behind", *above, -1);
    auto child = node("child", *above);
    events().add(listener("early"), -2);
    events().add(listener("first"), -5);
    touch(TouchPhase::Began);
    EXPECT_THAT(told(), ElementsAre("first+", "early+", "child+", "above+", "behind+", "below+", "late+"));
    touch(TouchPhase::Ended);
    told();

    // The order follows whatever changes who is drawn above whom.
    below->setLocalZ(5);
    child->setGlobalZ(-1);
    touch(TouchPhase::Began);
    EXPECT_THAT(told(), ElementsAre("first+", "early+", "below+", "above+", "behind+", "child+", "late+"));
    touch(TouchPhase::Ended);
    told();

    // Invisible nodes go on hearing; paused ones and those that have left don't, but for their children's sake.
    below->setVisible(false);
    above->pause();
    child->removeFromParent();
    touch(TouchPhase::Began);
    EXPECT_THAT(told(), ElementsAre("first+", "early+", "below+", "behind+", "late+"));
}

TEST_F(InputTest, theTopmostNodeHearsFirstAfterAChangeOfScenes) {
    auto next = Scene::create();
    auto below = node("below", *next), above = node("above", *next);
    tap(); // while the next scene is only made ready
    EXPECT_THAT(told(), IsEmpty());
    stage->run(FadeScene::create(0.5f, next));
    for (const char* when : {"in the fade", "after it"}) {
        SCOPED_TRACE(when);
        frames(20);
        touch(TouchPhase::Began);
        EXPECT_THAT(told(), ElementsAre("above+", "below+"));
        touch(TouchPhase::Ended);
        told();
    }
}

TEST_F(InputTest, whoClaimsAFingerHearsTheRestOfIt) {
    auto below = node("below", *scene), middle = node("middle", *scene), above = node("above", *scene);
    int together = 0;
    auto all = AllTouchesListener::create();
    all->onBegan = [&](const Touches& touches, Event&) { together += static_cast<int>(touches.size()); };
    events().add(all, 1);

    listeners["above"]->onBegan = [](Touch&, Event&) { return false; };
    // Only while the touch begins does it turn out that it is not for others.
    listeners["middle"]->onBegan = [&](Touch&, Event&) {
        listeners["middle"]->setSwallowing(true);
        return true;
    };
    touch(TouchPhase::Began);
    touch(TouchPhase::Moved, 0, {5, 5});
    touch(TouchPhase::Cancelled);
    EXPECT_THAT(told(), ElementsAre("middle~", "middlex"));
    EXPECT_EQ(together, 0);

    // A stopped event leaves the claim of the one that stopped it.
    listeners["middle"]->setSwallowing(false);
    listeners["middle"]->onBegan = [](Touch&, Event& event) {
        event.stop();
        return true;
    };
    tap();
    EXPECT_THAT(told(), ElementsAre("middle-"));
    tap();
    EXPECT_THAT(told(), ElementsAre("middle-"));
    EXPECT_EQ(together, 0);
}

TEST_F(InputTest, listenersComeAndGoWhileTheyAreTold) {
    auto below = node("below", *scene), middle = node("middle", *scene), above = node("above", *scene);
    listeners["above"]->onBegan = [&](Touch&, Event&) {
        scene->removeChild(middle.get());
        middle = nullptr;
        events().remove(listeners["above"].get());
        node("new", *scene);
        return true;
    };
    touch(TouchPhase::Began);
    EXPECT_THAT(told(), ElementsAre("below+"));

    // One that comes back doesn't go on with a finger it had let go.
    events().remove(listeners["below"].get());
    events().add(listeners["below"], *below);
    touch(TouchPhase::Ended);
    EXPECT_THAT(told(), IsEmpty());

    // A node that taps another place from inside a tap.
    listeners["below"]->onEnded = [&](Touch&, Event&) {
        listeners["below"]->onEnded = nullptr;
        touch(TouchPhase::Began, 7);
        touch(TouchPhase::Ended, 7);
    };
    tap();
    EXPECT_THAT(told(), ElementsAre("new+", "below+", "new-", "new+", "below+", "new-"));
}

TEST_F(InputTest, fingersAreNumberedFromTheFirst) {
    std::vector<int> ids;
    Vec2 start, previous;
    auto all = AllTouchesListener::create();
    all->onBegan = [&](const Touches& touches, Event&) { ids.push_back(touches[0]->id); };
    all->onMoved = [&](const Touches& touches, Event&) {
        for (const Touch* touch : touches) ids.push_back(10 + touch->id);
        start = touches[0]->start;
        previous = touches[0]->previous;
    };
    events().add(all, 1);
    node("ordinary", *scene);

    touch(TouchPhase::Began, 33, {1, 1});
    touch(TouchPhase::Began, 44);
    // Moves within a frame make one event.
    events().touch(TouchPhase::Moved, 33, {2, 2});
    events().touch(TouchPhase::Moved, 44, {9, 9});
    touch(TouchPhase::Moved, 33, {3, 3});
    EXPECT_THAT(ids, ElementsAre(0, 1, 10, 11));
    EXPECT_EQ(start, Vec2(1, 1));
    EXPECT_EQ(previous, Vec2(1, 1));
    EXPECT_THAT(told(), ElementsAre("ordinary+", "ordinary~"));

    touch(TouchPhase::Ended, 33);
    touch(TouchPhase::Began, 55);
    EXPECT_EQ(ids.back(), 0);
    // The second finger was never the first; the new one is, though the second still lies there.
    EXPECT_THAT(told(), ElementsAre("ordinary-", "ordinary+"));
    events().cancelTouches();
    EXPECT_THAT(told(), ElementsAre("ordinaryx"));
    // A finger whose lifting was never told begins anew.
    touch(TouchPhase::Began, 3);
    tap();
    touch(TouchPhase::Began, 3);
    EXPECT_THAT(told(), ElementsAre("ordinary+", "ordinaryx", "ordinary+"));
}

class Master : public EventListenerTouchesMasterListener {
public:
    explicit Master(std::vector<std::string>& heard) : heard_(heard) {}
    void onEventListenerTouchesMasterTouchesBegan(EventListenerTouchesMaster*, const Touches&, Touch* touch, Event*) override { note("+", touch); }
    void onEventListenerTouchesMasterTouchesMoved(EventListenerTouchesMaster*, const Touches& all, Touch* touch, Event*) override {
        note("~" + std::to_string(all.size()), touch);
    }
    void onEventListenerTouchesMasterTouchesEnded(EventListenerTouchesMaster*, const Touches&, Touch* touch, Event*) override { note("-", touch); }

private:
    void note(const std::string& phase, const Touch* touch) { heard_.push_back("master" + std::to_string(touch->id) + phase); }
    std::vector<std::string>& heard_;
};

TEST_F(InputTest, theMasterWithholdsAGestureFromThoseBelow) {
    auto below = node("below", *scene), home = Node::create(), above = node("above", *scene);
    scene->addChild(home);
    above->setLocalZ(1);
    Master watcher(heard);
    auto master = EventListenerTouchesMaster::create(home.get(), &watcher);
    events().setEventListenerTouchesMaster(master.get());

    touch(TouchPhase::Began, 1);
    touch(TouchPhase::Began, 2);
    EXPECT_THAT(told(), ElementsAre("above+", "master0+", "below+", "master1+"));
    master->setSkipTouchesMoved(true);
    master->setSkipTouchesEnded(true);
    touch(TouchPhase::Moved, 2, {5, 5});
    EXPECT_THAT(told(), ElementsAre("above~", "master0~2", "master1~2"));
    touch(TouchPhase::Ended, 1);
    master->setSkipTouchesEnded(false);
    touch(TouchPhase::Ended, 2);
    EXPECT_THAT(told(), ElementsAre("above-", "master0-", "master1-"));

    // A beginning that was withheld is no claim.
    master->setSkipTouchesBegan(true);
    tap();
    EXPECT_THAT(told(), ElementsAre("above+", "master0+", "above-", "master0-"));
    // What a window above keeps to itself is no business of the master's.
    master->setSkipTouchesBegan(false);
    listeners["above"]->setSwallowing(true);
    tap();
    EXPECT_THAT(told(), ElementsAre("above+", "above-"));

    // There is one; without a listener, or after its node, there is none.
    listeners["above"]->setSwallowing(false);
    Master other(heard);
    auto second = EventListenerTouchesMaster::create(below.get(), &other);
    events().setEventListenerTouchesMaster(second.get());
    EXPECT_FALSE(master->isRegistered());
    scene->removeChild(below.get());
    below = nullptr;
    tap();
    EXPECT_THAT(told(), ElementsAre("above+", "above-"));
    events().setEventListenerTouchesMaster(second.get());
    EXPECT_FALSE(second->isRegistered());
}

TEST_F(InputTest, aPressThatHaltsTheGameIsCancelled) {
    const auto button = node("button", *scene);
    listeners["button"]->onBegan = [&](Touch&, Event&) {
        stage->halt(); // an advertisement opens over it
        return true;
    };
    tap();
    EXPECT_THAT(told(), ElementsAre("buttonx"));
}

TEST_F(InputTest, aFingerLiftedUnheardFreesTheNext) {
    node("ordinary", *scene);
    touch(TouchPhase::Began);
    events().setEnabled(false);
    touch(TouchPhase::Ended);
    events().setEnabled(true);
    tap();
    EXPECT_THAT(told(), ElementsAre("ordinary+", "ordinary+", "ordinary-"));
}

} // namespace
