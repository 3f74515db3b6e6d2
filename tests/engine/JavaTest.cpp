/*
 * Checks the bridge between C++ and Java itself: how values and texts are converted, what failed
 * calls return, and what other threads can reach. Each test starts the shared machine first, so
 * each can also run alone.
 */
#include "tests/engine/JavaMachineForTests.h"

#include "engine/core/Log.h"

#include <gtest/gtest.h>

#include <clocale>
#include <thread>

using namespace engine;

namespace {

const char* const integer = "java/lang/Integer";

TEST(Java, callsTakeAndReturnEveryKindOfValue) {
    startJava();
    EXPECT_EQ(java::call<int>(integer, "parseInt", "(Ljava/lang/String;I)I", "-7f", 16), -0x7f);
    EXPECT_EQ(java::call<std::string>(integer, "toHexString", "(I)Ljava/lang/String;", 255), "ff");
    EXPECT_TRUE(java::call<bool>("java/lang/Boolean", "parseBoolean", "(Ljava/lang/String;)Z", std::string("true")));
    // A class may be named with dots as well as slashes. The 1 << 40 doesn't fit in 32 bits, so a
    // cut value would show.
    EXPECT_EQ(java::call<jlong>("java.lang.Math", "max", "(JJ)J", jlong(1) << 40, jlong(2)), jlong(1) << 40);
    EXPECT_EQ(java::call<float>("java/lang/Math", "abs", "(F)F", -1.5f), 1.5f);
    // An object returned by one call can be handed to the next as an argument.
    const auto boxed = java::call<java::Local<>>(integer, "valueOf", "(I)Ljava/lang/Integer;", 12);
    EXPECT_EQ(java::call<std::string>("java/lang/String", "valueOf", "(Ljava/lang/Object;)Ljava/lang/String;", boxed), "12");
}

TEST(Java, failedCallsAreEmptyAndLoggedAndLeaveNothingPending) {
    startJava();
    const int before = errorsLogged();
    // Five kinds of failure, one logged error each: an exception in Java, a missing method, a
    // missing class, an argument that isn't the text the signature names, and a result asked for
    // as another type.
    EXPECT_EQ(java::call<int>(integer, "parseInt", "(Ljava/lang/String;)I", "pine"), 0);
    EXPECT_EQ(java::call<std::string>(integer, "noSuchMethod", "()Ljava/lang/String;"), "");
    EXPECT_EQ(java::call<int>("no/such/Class", "parseInt", "()I"), 0);
    EXPECT_EQ(java::call<int>(integer, "parseInt", "(Ljava/lang/String;)I", 5), 0);
    EXPECT_EQ(java::call<std::string>(integer, "parseInt", "(Ljava/lang/String;)I", "5"), "");
    EXPECT_EQ(errorsLogged(), before + 5);
    // An exception left pending would spoil the next JNI call.
    EXPECT_FALSE(java::environment()->ExceptionCheck());
    EXPECT_EQ(java::findClass("no.such.Class"), nullptr);
}

TEST(Java, textsSurviveBothWays) {
    startJava();
    // A zero byte and a character beyond 16 bits are what JNI's own modified UTF-8 writes
    // differently from standard UTF-8.
    for (const std::string& text : {std::string(), std::string("a\0b", 3), std::string("\u0416\uD55C \U0001F600")})
        EXPECT_EQ(java::text(java::string(text).get()), text);
    EXPECT_EQ(java::text(java::string("\xFF").get()), "\uFFFD");
    const auto bytes = java::bytes(java::byteArray(std::string("\0\xFF", 2)).get());
    EXPECT_EQ(bytes, (std::vector<unsigned char>{0, 0xFF}));
}

TEST(Java, lettersAndNumbersOfOurFilesMeanTheSameEverywhere) {
    startJava();
    // With nullptr this only asks. Another locale could turn the decimal point into a comma when
    // numbers are read or printed.
    EXPECT_STREQ(std::setlocale(LC_ALL, nullptr), "C");
}

TEST(Java, everyThreadFindsOurClasses) {
    startJava();
    std::atomic<int> found = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < 40; ++i) {
        // These threads weren't made by Java. 40 threads with two classes each make the 80 below.
        threads.emplace_back([&] {
            for (const char* path : {"corvel/BSound", "corvel.desktop.Natives"}) found += java::findClass(path) != nullptr;
        });
    }
    for (auto& thread : threads) thread.join();
    EXPECT_EQ(found, 80);
}

} // namespace
