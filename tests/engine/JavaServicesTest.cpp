/*
 * Calls Java's services by class, method and signature, and checks the answers that Java gives
 * through native callbacks. Each callback turns its arguments into one line of text with hear(),
 * which appends it to a shared list; next() lets frames pass until a line is there and takes the
 * oldest. The list, the virtual machine, its properties and the writable folder outlive a single
 * test. The fixture therefore empties the list before each test, while files and properties stay
 * as the last test left them.
 */
#include "tests/engine/JavaMachineForTests.h"

#include "engine/core/Log.h"
#include "tests/engine/WebServerForTests.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include <fstream>
#include <functional>
#include <mutex>
#include <set>
#include <thread>

using namespace engine;

namespace {

constexpr const char* android = "corvel/CorvelAndroid";
constexpr const char* utils = "com/sablewright/vxn/Utils";
constexpr const char* gameService = "com/vuzovederorered/BGameService";
constexpr const char* facebook = "com/libbfacebook/BFacebook";
constexpr const char* pages = "com/sablewright/vxn/SablewrightIdViews";

// Guards the list and the thread id below: a callback may run on a thread of Java's while the
// test's own thread waits in next().
std::mutex heardMutex;
std::vector<std::string> heard;
std::thread::id hearer;

// Joins the parts with single spaces. An empty text still adds its space, so an answer of false,
// "", "" and "canceled" reads "player 0   canceled", with three spaces in the middle.
template <class... Parts> void hear(const Parts&... parts) {
    std::string line;
    const auto add = [&](const auto& part) {
        // A jboolean is an unsigned char and so counts as a number here: true becomes "1", not a
        // character.
        if constexpr (std::is_arithmetic_v<std::decay_t<decltype(part)>>) line += std::to_string(part);
        else if constexpr (std::is_same_v<std::decay_t<decltype(part)>, jstring>) line += java::text(part);
        else line += part;
        line += ' ';
    };
    (add(parts), ...);
    // Takes off the space behind the last part only. If that part was empty, the space before it
    // stays, as in "login 7 ".
    line.pop_back();
    // The line is put together before locking, so Java is asked for texts without holding the
    // mutex.
    const std::lock_guard lock(heardMutex);
    heard.push_back(line);
    hearer = std::this_thread::get_id();
}

} // namespace

// What the game's own halves would hear.
extern "C" {
// These names follow JNI's scheme: Java_, the class with underscores for slashes, then the method.
// Renaming one here or in Java breaks the link between them.
JNIEXPORT void JNICALL Java_corvel_CorvelAndroid_systemVideoEnd(JNIEnv*, jclass) { hear("video ended"); }
JNIEXPORT void JNICALL Java_corvel_CorvelAndroid_alertWindowCallback(JNIEnv*, jclass, jint tag, jint button) { hear("alert", tag, button); }
JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnFail(JNIEnv*, jclass, jlong, jint id, jint error) { hear("failed", id, error); }
JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnFinish(JNIEnv*, jclass, jlong, jint id) { hear("finished", id); }
JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnRunnable(JNIEnv*, jclass) { hear("runnable"); }
JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnInternetDisconnected(JNIEnv*, jclass) { hear("offline"); }
JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnInternetConnectionCheck(JNIEnv*, jclass, jboolean reachable) { hear("reachable", reachable); }
JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnCalculatedHash(JNIEnv*, jclass, jint, jstring hash) { hear("hash", hash); }
// The message comes as bytes, not as a Java string, and is copied into a text as it is, without
// conversion.
JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnPushNotificationAction(JNIEnv*, jclass, jbyteArray message, jstring action, jboolean local, jlong time) {
    const auto bytes = java::bytes(message);
    hear("push", std::string(bytes.begin(), bytes.end()), action, local, time);
}
JNIEXPORT void JNICALL Java_com_vuzovederorered_BGameService_authRespond(JNIEnv*, jclass, jboolean ok, jstring id, jstring name, jstring error) {
    hear("player", ok, id, name, error);
}
JNIEXPORT void JNICALL Java_com_libbfacebook_BFacebook_loginCallback(JNIEnv*, jclass, jstring user, jstring error) { hear("login", user, error); }
// Parsing and dumping again sorts the members by key and drops white space, so the test can
// compare against one fixed text.
JNIEXPORT void JNICALL Java_com_libbfacebook_BFacebook_loadAppFriendListResponce(JNIEnv*, jclass, jstring json) {
    hear("friends", nlohmann::json::parse(java::text(json)).dump()); // in whatever order the members came
}
JNIEXPORT void JNICALL Java_com_sablewright_vxn_SablewrightIdViews_nativeReportOpenState(JNIEnv*, jclass, jboolean open) { hear("pages", open); }
// Plays the game's part for a page's hook. The hook named "unknown" is refused with false; any
// other is finished by calling back into Java with the id it came with, while Java is still
// waiting for this very call to return.
JNIEXPORT jboolean JNICALL Java_com_sablewright_vxn_SablewrightIdViews_nativeInvoke(JNIEnv*, jclass, jstring hook, jstring id, jstring arguments) {
    hear("hook", hook, arguments);
    const std::string callback = java::text(id);
    if (java::text(hook) == "unknown") return false;
    java::call(pages, "javascriptFinish", "(Ljava/lang/String;)V", callback);
    return true;
}
}

namespace {

class JavaServices : public ::testing::Test {
protected:
    // Starting again does nothing once the machine runs. Clearing the list keeps answers that an
    // earlier test left unread from being taken for this test's.
    JavaServices() {
        startJava();
        heard.clear();
    }

    // Lets the game's time pass until something was heard; work on other threads needs real time as well.
    std::string next(double seconds = 0.2) {
        // At most 5000 rounds of at least a millisecond each, so a missing answer costs five
        // seconds or more before the test goes on.
        for (int i = 0; i < 5000; ++i) {
            // Only the first round moves the game's clock. The later ones pass zero seconds: they
            // deliver what other threads have finished meanwhile without setting off timers that
            // aren't due.
            passTime(i == 0 ? seconds : 0);
            {
                const std::lock_guard lock(heardMutex);
                if (!heard.empty()) {
                    // Takes one line and leaves the rest, so several answers are read by several
                    // calls, in the order they were heard.
                    const std::string first = heard.front();
                    heard.erase(heard.begin());
                    return first;
                }
            }
            // The lock is released by now; sleeping with it would keep callbacks on other threads
            // from adding their line.
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // No callback here writes this line, so it fails every comparison and shows up readably in
        // the message.
        return "nothing";
    }

    // Names are joined to this as they are, so the slash between them has to come from the folder.
    static std::string home() { return Files::get().writableFolder(); }
    static void writeHome(const std::string& name, std::string_view text) {
        // Everything up to the last slash is the folder: for "DLC/abc" that is DLC in the writable
        // folder, which write() then finds in place.
        Files::get().createFolder((home() + name).substr(0, (home() + name).rfind('/')));
        Files::get().write(text, home() + name);
    }
    static std::string readHome(const std::string& name) { return Files::get().readBytes(home() + name); }
};

TEST_F(JavaServices, theCacheKeepsEveryTextUnderEveryName) {
    const auto load = [](std::string_view key) { return java::call<std::string>(utils, "LoadCache", "(Ljava/lang/String;)Ljava/lang/String;", key); };
    // Keys that would be awkward as file names: with colons, with a path leading upwards, with 500
    // characters, and the empty one.
    for (const std::string& key : {std::string("VXN::SESSION::ID"), std::string("../a/b \u0416"), std::string(500, 'x'), std::string()}) {
        EXPECT_EQ(load(key), "");
        // The short text follows the long one under the same key, so it also shows that nothing of
        // the 100000 letters is left behind. Its first character lies beyond 16 bits and takes two
        // units in a Java string.
        for (const std::string& value : {std::string(100000, 'v'), std::string("\U0001F600\n\"")}) {
            java::call(utils, "SaveCache", "(Ljava/lang/String;Ljava/lang/String;)V", key, value);
            EXPECT_EQ(load(key), value);
        }
        java::call(utils, "RemoveCache", "(Ljava/lang/String;)V", key);
        EXPECT_EQ(load(key), "");
    }
}

TEST_F(JavaServices, hashesAreShaInLowerCase) {
    writeHome("DLC/abc", "abc");
    // The SHA-1 of the three bytes "abc".
    const char* const abc = "a9993e364706816aba3e25717850c26c9cd0d89d";
    EXPECT_EQ(java::call<std::string>(utils, "GetDataHash", "([B)Ljava/lang/String;", java::byteArray("abc")), abc);
    // A relative path counts from the writable folder, so both forms name the same file.
    for (const std::string& path : {std::string("DLC/abc"), home() + "DLC/abc"})
        EXPECT_EQ(java::call<std::string>(utils, "GetFileHash", "(Ljava/lang/String;)Ljava/lang/String;", path), abc);
    // The call itself returns only a positive number; the hash follows through OnCalculatedHash.
    EXPECT_GT(java::call<int>(utils, "GetFileHashAsync", "(Ljava/lang/String;)I", "DLC/abc"), 0);
    EXPECT_EQ(next(), std::string("hash ") + abc);
    EXPECT_EQ(java::call<std::string>(utils, "GetFileHash", "(Ljava/lang/String;)Ljava/lang/String;", "none"), "");
}

TEST_F(JavaServices, everyQuestionIsAnswered) {
    // The two files and two properties hold what Java will answer: user 7 comes back in "login 7
    // ", and the push action's true and 5 as the "1 5" at the end of its line.
    writeHome("friends.json", R"({"user": "7", "friends": [{"id": "8", "name": "Ann"}]})");
    writeHome("push-actions.json", R"([{"action": "open", "message": "hi", "local": true, "time": 5}])");
    setJava("alerts", "1");
    setJava("player.error", "canceled");
    const char* const show = "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;I)V";
    const struct { std::function<void()> ask; const char* answer; } cases[] = {
        {[&] { java::call(android, "showSystemAlertWindow", show, "Title", "Text", "Yes", "No", "", 4); }, "alert 4 1"},
        {[] { java::call(android, "systemVideoPlay", "(Ljava/lang/String;Ljava/lang/String;FF)V", "a.mp4", "", 0.f, 0.f); }, "video ended"},
        {[] { java::call(gameService, "authentificatePlayer", "()V"); }, "player 0   canceled"},
        {[] { java::call(facebook, "facebookLogin", "(I)V", 1); }, "login 7 "},
        {[] { java::call(facebook, "loadAppFriendList", "()V"); }, R"(friends {"data":[{"id":"8","name":"Ann"}]})"},
        {[] { java::call(utils, "CheckPushNotificationActions", "()V"); }, "push hi open 1 5"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.answer);
        c.ask();
        // Checked before any time passes: callers may rely on the question returning before its
        // answer arrives.
        EXPECT_TRUE(heard.empty()); // answers never come from within the question
        EXPECT_EQ(next(), c.answer);
    }
}

TEST_F(JavaServices, answersMayArriveOnThreadsOfTheirOwn) {
    setJava("callbacks", "threads");
    java::call(gameService, "authentificatePlayer", "()V");
    // Only the first eight characters count, as the error behind them depends on what an earlier
    // test put into player.error.
    EXPECT_EQ(next().substr(0, 8), "player 0");
    EXPECT_NE(hearer, std::this_thread::get_id());
    // The property holds for the whole machine, and other tests count on answers coming in
    // passTime().
    setJava("callbacks", "frames");
}

TEST_F(JavaServices, theTimerFiresOnceAndTheNewestTimeCounts) {
    // The timer is set in milliseconds, passTime() counts seconds. The 500 replaces the 100:
    // nothing is heard after 0.4 s, one line after 0.6 s, and none is added by another whole
    // second.
    java::call(utils, "PostRunnable", "(I)V", 100);
    java::call(utils, "PostRunnable", "(I)V", 500);
    passTime(0.4);
    EXPECT_TRUE(heard.empty());
    passTime(0.2);
    passTime(1);
    EXPECT_EQ(heard, std::vector<std::string>{"runnable"});
    java::call(utils, "PostRunnable", "(I)V", 100);
    java::call(utils, "RemoveRunnable", "()V");
    passTime(1);
    EXPECT_EQ(heard.size(), 1u);
}

TEST_F(JavaServices, accountPagesOpenCallTheirHooksAndClose) {
    // The first hook has no arguments and is heard with {}. Its refusal doesn't stop the page: the
    // second hook still follows, then the closing.
    writeHome("pages.json", R"({"login": [{"hook": "unknown"}, {"hook": "lang", "arguments": {"a": [1.5, null]}}]})");
    java::call(pages, "showView", "(Ljava/lang/String;Ljava/lang/String;Z)V", "login", nullptr, true);
    for (const char* const line : {"pages 1", "hook unknown {}", R"(hook lang {"a":[1.5,null]})", "pages 0"}) EXPECT_EQ(next(), line);
}

TEST_F(JavaServices, foldersAreListedInThePackageAndOutside) {
    Files::get().setPackageFolder(home() + "package");
    // b.txt is written first but listed second. Folders end in a slash, each name in a line feed,
    // and a slash behind the folder asked for changes nothing.
    writeHome("package/data/b.txt", "");
    writeHome("package/data/a/c.txt", "");
    for (const std::string& folder : {std::string("assets/data"), std::string("assets/data/"), home() + "package/data"})
        EXPECT_EQ(java::call<std::string>(android, "androidEnumFolder", "(Ljava/lang/String;)Ljava/lang/String;", folder), "a/\nb.txt\n") << folder;
    EXPECT_EQ(java::call<std::string>(android, "androidEnumFolder", "(Ljava/lang/String;)Ljava/lang/String;", "assets/none"), "");
}

TEST_F(JavaServices, whatCannotBeKeptYetIsKeptWithWhatComesNext) {
    // An earlier test may have left a real folder of this name; it has to go before a file can
    // take its place.
    std::filesystem::remove_all(home() + "device");
    writeHome("device", "in the way, as a full disk is");
    const auto identifier = [] { return java::call<std::string>("corvel/desktop/Device", "identifier", "(Ljava/lang/String;)Ljava/lang/String;", "device"); };
    const std::string made = identifier();
    // Nothing could be written, so the same answer twice means the identifier is held in memory.
    EXPECT_EQ(identifier(), made);

    std::filesystem::remove(home() + "device");
    // Saving an unrelated text, now that the folder can be made, also writes the identifier that
    // was waiting.
    java::call(utils, "SaveCache", "(Ljava/lang/String;Ljava/lang/String;)V", "some", "text");
    EXPECT_EQ(readHome("device/device"), made);
}

TEST_F(JavaServices, downloadsGoOnWhereTheyWereBrokenOff) {
    // The size is the length the whole file must have, and 9 is the id that returns in the answer.
    // Each download waits for its answer, so they run one after another.
    const auto download = [&](const std::string& url, const char* path, int size) {
        java::call(utils, "DownloadFile", "(JLjava/lang/String;Ljava/lang/String;Ljava/lang/String;II)V", jlong(1), url, path, "player 1", size, 9);
        return next();
    };
    {
        // Promises ten bytes and sends five. The download fails, but the five stay on disk for the
        // next attempt.
        WebServer server("HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\n01234");
        EXPECT_EQ(download(server.url, "/DLC/pack.zip", 10), "failed 9 2");
        EXPECT_NE(server.request().find("Player: player 1"), std::string::npos);
    }
    {
        // A server that is busy doesn't cost the five bytes: the next request still asks from byte
        // 5.
        WebServer server("HTTP/1.1 503 Service Unavailable\r\nContent-Length: 0\r\n\r\n");
        EXPECT_EQ(download(server.url, "DLC/pack.zip", 10), "failed 9 5");
    }
    {
        WebServer server("HTTP/1.1 206 Partial Content\r\nContent-Length: 5\r\n\r\n56789");
        EXPECT_EQ(download(server.url, "DLC/pack.zip", 10), "finished 9");
        EXPECT_NE(server.request().find("Range: bytes=5-"), std::string::npos);
    }
    EXPECT_EQ(readHome("DLC/pack.zip"), "0123456789");
    // Nothing needs to answer at this address, because the file already has the ten bytes asked
    // for.
    EXPECT_EQ(download("http://127.0.0.1:1/", "DLC/pack.zip", 10), "finished 9"); // all is there already
    {
        WebServer server("HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n");
        // Ten bytes are there but eleven are wanted, so the server is asked; after its 404 the old
        // part is deleted, unlike after the 503.
        EXPECT_EQ(download(server.url, "DLC/pack.zip", 11), "failed 9 5");
        EXPECT_FALSE(Files::get().exists(home() + "DLC/pack.zip"));
    }
    {
        // No length is announced and far more than eleven bytes come, so the download fails and
        // leaves no file.
        WebServer server("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + std::string(2'000'000, 'x'));
        EXPECT_EQ(download(server.url, "DLC/endless.zip", 11), "failed 9 5");
        EXPECT_FALSE(Files::get().exists(home() + "DLC/endless.zip"));
    }
    EXPECT_EQ(download("http://127.0.0.1:1/", "DLC/other.zip", 0), "failed 9 3");
    EXPECT_EQ(download("http://127.0.0.1:1/", "../outside.zip", 0), "failed 9 5");
    setJava("network", "offline");
    // Being offline gives two answers, the failure and the notice. The second wait passes three
    // seconds of game time so that the later one is due as well.
    const std::string one = download("http://127.0.0.1:1/", "DLC/other.zip", 0), other = next(3);
    EXPECT_EQ(std::set({one, other}), (std::set<std::string>{"failed 9 1", "offline"})) << "in either order";
    setJava("network", "online");
}

} // namespace
