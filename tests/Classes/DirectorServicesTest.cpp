#include "Classes/Director/GameDirector.h"
#include "Classes/Director/SimpleTimer.h"
#include "Classes/Director/TasksPool.h"
#include "Classes/Director/TimeHelper.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Gui/Locks/TrackedLocker.h"
#include "engine/core/Log.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <gmock/gmock.h>

#include <atomic>
#include <optional>

using testing::ElementsAre;

namespace {

TEST(ScreenRatio, isTheNearestOfThoseThatAreKnown) {
    const struct { float width, height; GameDirector::eScreenRatio ratio; } cases[] = {
        {1024, 768, GameDirector::SR_4X3},    {2388, 1668, GameDirector::SR_4_3X3},  {1920, 1080, GameDirector::SR_16X9},
        {2220, 1080, GameDirector::SR_18_5X9}, {2340, 1080, GameDirector::SR_19_5X9}, {3440, 1080, GameDirector::SR_20X9},
    };
    for (const auto& c : cases) EXPECT_EQ(GameDirector::nearestScreenRatioTo(c.width / c.height), c.ratio) << c.width;
}

TEST(DeepLinks, onlyWhatIsALinkIsKept) {
    GameDirector& director = GameDirector::getInstance();
    director.pushDeeplinkForHandle("tollmere://shop?x=1");
    for (const std::string& text : {std::string("shop"), std::string("://x"), std::string("a://"), std::string("a://b\nc"), "a://" + std::string(5000, 'x')})
        director.pushDeeplinkForHandle(text);
    EXPECT_EQ(director.getCurrentDeeplink(), "tollmere://shop?x=1");
    director.releaseCurrentDeeplink();
}

TEST(TimeText, padsMinutesAndSecondsOnly) {
    EXPECT_EQ(TimeHelper::getTimeStr(90061, TimeHelper::TF_HOURS), "25:01:01");
    EXPECT_EQ(TimeHelper::getTimeStr(3725, TimeHelper::TF_MINUTES), "02:05");
    EXPECT_EQ(TimeHelper::getTimeStr(-5, TimeHelper::TF_MINUTES), "00:00");
}

TEST(BackButton, goesDownTheChainTheNewestOfEqualsFirstUnlessItIsLocked) {
    struct Handler : KeyboardHandler {
        Handler(int p, std::function<bool()> h) : priority(p), handle(std::move(h)) { KeyboardManager::getInstance().addHandlerToChain(this); }
        int getKeyboardHandlerPriority() const override { return priority; }
        bool handleBackButtonReleaseEvent() override { return handle(); }
        int priority;
        std::function<bool()> handle;
    };
    KeyboardManager& keys = KeyboardManager::getInstance();
    std::string heard;
    const auto says = [&](char name, bool takes) { return [&heard, name, takes] { return heard += name, takes; }; };
    Handler lowest(100, says('l', true)), taker(101, says('t', true)), older(103, says('o', false));
    std::optional<Handler> doomed(std::in_place, 102, says('d', true));
    Handler newer(103, [&] { return doomed.reset(), says('n', false)(); });
    keys.addHandlerToChain(&older);
    keys.onKeyReleased(engine::KeyCode::Space);
    keys.onKeyReleased(engine::KeyCode::Escape);
    EXPECT_EQ(std::exchange(heard, ""), "not");

    TrackedLocker locker;
    locker.addLockersTracker(&keys);
    locker.addLock();
    keys.onKeyReleased(engine::KeyCode::Escape);
    EXPECT_EQ(heard, "");
    keys.onTransitionCSStartShowFirstPage("CS");
    keys.onKeyReleased(engine::KeyCode::Escape);
    keys.onTransitionCSEnded("CS");
    EXPECT_EQ(heard, "not");
}

TEST(SimpleTimer, endsOnceWaitsWhilePausedAndFallsSilentWhenItGoes) {
    struct Counter : SimpleTimerListener {
        void onTimerCountdownFinish(SimpleTimer*) override { ++ends; }
        int ends = 0;
    } counter;
    engine::Stage stage;
    const auto pass = [&](int tenths) { for (int i = 0; i < tenths; ++i) stage.scheduler().tick(0.1); };
    std::optional<SimpleTimer> timer(std::in_place, 1.0f);
    timer->setListener(&counter);
    timer->start("T");
    pass(5);
    timer->setPaused(true);
    pass(20);
    EXPECT_NEAR(timer->getTimeLeft(), 0.5, 0.11);
    timer->setPaused(false);
    pass(30);
    EXPECT_EQ(counter.ends, 1);
    timer->reset();
    pass(11);
    EXPECT_EQ(counter.ends, 2);
    timer->reset();
    timer.reset();
    pass(20);
    EXPECT_EQ(counter.ends, 2);
}

TEST(TasksPool, reportsEveryTaskOnceEvenOneThatThrows) {
    struct Chain : TasksPoolListener {
        void onTaskCompleted(const std::string& name) override {
            heard.push_back(name);
            if (name == "B") TasksPool::getInstance().runTask("C", [] {});
        }
        std::vector<std::string> heard;
    } chain;
    engine::Stage stage;
    TasksPool& pool = TasksPool::getInstance();
    pool.addListener(&chain);
    const int errors = engine::errorsLogged();
    std::atomic<int> runs = 0;
    pool.runTask("B", [] { throw std::runtime_error("damaged"); });
    for (int time = 0; time < 2; ++time) pool.runTask("A", [&] { ++runs; });
    pool.waitFor("A");
    pool.runTask("A", [&] { ++runs; });
    pool.waitFor("A");
    pool.waitFor("B");
    EXPECT_FALSE(pool.isTaskCompleted("A"));
    while (!pool.isIdle()) stage.scheduler().tick(0.02);
    EXPECT_THAT(chain.heard, ElementsAre("A", "B", "C"));
    EXPECT_EQ(runs, 2) << "the second was still under way, and the third wasn't";
    EXPECT_EQ(engine::errorsLogged(), errors + 1);
}

} // namespace
