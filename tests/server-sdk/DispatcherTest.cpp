#include "server-sdk/Dispatcher.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

using VXN::Utils::Dispatcher;
using testing::ElementsAre;

TEST(Dispatcher, callsEveryHandlerAtItsTime) {
    Dispatcher<int> event;
    std::vector<std::string> calls;
    const auto note = [&](const char* name) { return [&calls, name](int value) { calls.push_back(name + std::to_string(value)); }; };

    event.Register(note("plain"));
    event.Register(note("once"), true);
    const auto safe = event.RegisterSafe(note("safe"));
    auto dropped = event.RegisterSafe(note("dropped"));
    dropped.reset();
    event.Register([&](int) { event.Register(note("late"), true); }, true);

    event.Invoke(1);
    EXPECT_THAT(calls, ElementsAre("safe1", "plain1", "once1"));
    calls.clear();
    event.Invoke(2);
    EXPECT_THAT(calls, ElementsAre("safe2", "plain2", "late2"));
    calls.clear();
    event.Clear();
    event.Invoke(3);
    EXPECT_TRUE(calls.empty());
}

// A handler may raise the same event again, end its own registration, or clear everything.
TEST(Dispatcher, survivesWhatHandlersDo) {
    Dispatcher<int> event;
    int once = 0, later = 0;
    Dispatcher<int>::Registration self;
    event.Register(
        [&](int value) {
            ++once;
            event.Invoke(value + 1);
        },
        true);
    self = event.RegisterSafe([&](int) { self.reset(); });
    event.Register([&](int value) {
        ++later;
        if (value == 5) event.Clear();
    });
    event.Register([&](int) { ++later; });

    event.Invoke(1);
    EXPECT_EQ(once, 1);
    EXPECT_EQ(later, 4);
    event.Invoke(5);
    EXPECT_EQ(later, 5) << "cleared before the last handler's turn";
}

// The session goes on after an answer that a handler can't read. Nobody may be left out from then on.
TEST(Dispatcher, takesNewHandlersAfterOneHasThrown) {
    Dispatcher<> event;
    int calls = 0;
    event.Register([] { throw 1; }, true);
    EXPECT_ANY_THROW(event.Invoke());
    event.Register([&] { ++calls; });
    event.Invoke();
    EXPECT_EQ(calls, 1);
}
