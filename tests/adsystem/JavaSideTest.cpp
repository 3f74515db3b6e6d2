/*
 * Checks the border between C++ and Java in both directions: that the Java methods and the native
 * ones exist with the right signatures, that text and maps cross it unharmed, and that listeners
 * may go away at any time. Calls from Java are imitated through a listener's twin, the Java object
 * that passes callbacks on to it. The later tests make such calls from several threads at once,
 * and look at whether destruction waits for them and whether references or memory stay behind.
 */
#include "adsystem/Events.h"
#include "adsystem/Module.h"
#include "engine/core/Text.h"
#include "tests/adsystem/AdSystemForTests.h"

#include <atomic>
#include <barrier>
#include <cstring>
#include <future>
#include <memory>
#include <thread>

namespace {

// Names in braces stand for the SDK's own classes and for these.
std::string signature(std::string_view brief) {
    static const std::map<std::string_view, std::string> known = {
        {"String", "java/lang/String"}, {"Object", "java/lang/Object"}, {"Map", "java/util/Map"}, {"List", "java/util/List"},
        {"Iterator", "java/util/Iterator"}, {"URL", "java/net/URL"}, {"Pair", "android/support/v4/util/Pair"},
        {"JSONObject", "org/json/JSONObject"}, {"JSONArray", "org/json/JSONArray"}};
    std::string result;
    for (size_t at = 0; at < brief.size(); ++at) {
        if (brief[at] != '{') {
            result += brief[at];
            continue;
        }
        const auto name = brief.substr(at + 1, brief.find('}', at) - at - 1);
        const auto found = known.find(name);
        result += "L" + (found != known.end() ? found->second : "com/sablewright/adsystem/" + std::string(name)) + ";";
        // Moves on to the closing brace, which the loop then steps over. For "{Map}" at 0 the name
        // has 3 letters and at becomes 4.
        at += name.size() + 1;
    }
    return result;
}

// What a phone's Java side must have as well.
TEST_F(AdSystemTest, everyJavaMethodOfTheSdkExists) {
    // Each entry is a list split at spaces, so a literal that is continued on the next line must
    // end in one, or two methods would merge. The part before the bracket is the name and the rest
    // the signature in short form; constructors are called <init>, as JNI wants it.
    const struct { std::string type; const char* methods; } classes[] = {
        {"adsystem/AdSystem", "GetPrivacy(){Privacy} SetPlayerId({String})V SetPlayerIdForProvider({String}I)V "
            "SetRemotePushNotificationsToken({String})V GetVersion(){String} ExecuteCallbacks()I"},
        {"adsystem/Privacy", "AddListener({Privacy$IPrivacy}Z)V RequestGDPRConsentPopup()V ShowGDPROptionsPopup()V "
            "GetGDPRConsentStatus(){Privacy$EGDPRConsentStatus} GetGoogleAdsConfiguration(){Privacy$EGoogleAdsConfiguration}"},
        {"adsystem/Privacy$EGDPRConsentStatus", "GetCode()I"},
        {"adsystem/Privacy$EGoogleAdsConfiguration", "GetCode()I"},
        {"adsystem/Communicator", "<init>({Communicator$ICommunicator}{Map})V Release()V Start()V IsTestMode()Z IsConnected()Z "
            "SetLanguage({String})V GetTimeStamp()J GetServerTime()J GetDeviceID(){String} GetLastResponse(){String} "
            "GetSablewrightGamesTriedOnDevice(){List} WasSablewrightGameTriedOnDevice({String})Z ReportError({String}Z)V "
            "AddListener({Communicator$ICommunicator}Z)V"},
        {"adsystem/Advertisers", "<init>({Communicator}{Map})V Release()V"},
        {"adsystem/Events", "<init>({Communicator}{Map})V Release()V SendEvent({String}I)V SendEvent(I{String}{Map}{Map})V "
            "SendEvent(II)V SetSessionParameter(I{String}{String})V SetStoreLocale({String})V"},
        {"adsystem/Points", "<init>({Communicator}{Points$IPoints})V Release()V"},
        {"adsystem/Video", "<init>({Communicator}{Video$IVideo}{Map})V Release()V IsAvailable({String})Z Load({String})V "
            "Show({String})V GetRewardCurrency({String}){String} GetRewardAmount({String})F"},
        {"adsystem/Interstitials", "<init>({Communicator}{Interstitials$IInterstitials}{Map})V Release()V Show()Z"},
        {"adsystem/Banners", "<init>({Communicator}{Banners$IBanners}{Map})V Release()V Show()V Hide()V AllowedToShow()Z"},
        {"adsystem/SablewrightInterstitial", "<init>({Communicator}{SablewrightInterstitial$ISablewrightInterstitial}{Map})V Release()V "
            "Show()Z Hide()V ShowCustom()Z HideCustom()V GetInstallRewardCount()I GetInstallRewardType()I GetImageLink(){String} "
            "GetInstallLink(){String} GetText(){String} RequestImageBitmap()V SetButtonTexts({String}{String})V"},
        {"adsystem/Offerwalls", "<init>({Communicator}{Offerwalls$IOfferwalls}{Map})V Release()V Show()Z"},
        {"adsystem/SablewrightOfferwall", "<init>({Communicator}{SablewrightOfferwall$ISablewrightOfferwall}{Map})V Release()V "
            "RefreshAdsList()V GetAdCount()I GetAdByIndex(I){SablewrightOfferwall$GameAd}"},
        {"adsystem/Offers", "<init>({Communicator}{Offers$IOffers})V Release()V"},
        {"adsystem/Saves", "<init>({Communicator}{Saves$ISaves})V Release()V IsPlayerSet()Z IsConflictPending()Z IsSavePending()Z "
            "SetPlayerId({String})V UnsetPlayerId()V Read()[B Write([B)V ResolveConflict(I[BZZ)V Flush()V GetDeviceId(){String} "
            "GetTimestamp()J GetLastResponseTimestamp()J GetServerTime()J"},
        {"adsystem/DLC", "<init>({Communicator}{DLC$IDLC}{Map})V Release()V UpdateDlcFile({String}{String}Z)I CancelDlcUpdate(I)V "
            "DlcFileExists({String})Z DlcFileUpToDate({String}{String})I DlcFileSize({String})I GetPathToDlcFolder(){String}"},
        {"adsystem/Friends", "<init>({Communicator}{Friends$IFriends})V Release()V SetId(I{String})V UnsetId(I)V "
            "InviteFriends(I[{String}I)I SetProgress([B)V RequestFriendsProgress([{String})I GetChallengers()I"},
        {"adsystem/Connection", "<init>()V <init>({String})V <init>([{URL})V <init>([{URL}{String})V Release()V "
            "Request({Request$Data}){Request} RequestStartWithListener({Request$Data}{Request$Listener}){Request} "
            "SyncRequest({Request$Data}){String} SyncRequestWithoutValidation({Request$Data}){Pair} Validate({Pair}){String} "
            "GetHash({String}){String} SetRetryCount(I)V"},
        {"adsystem/Request", "<init>({Request$Data}{Connection})V Release()V SetListener({Request$Listener})V Start()V Cancel()V "
            "Sync(){String} SyncWithoutValidation(){Pair} SetRetryCount(I)V"},
        {"adsystem/Request$Data", "<init>()V <init>({String})V <init>({JSONObject}Z)V SetData({JSONObject})V SetRawData({String})V "
            "SetAddDefaults(Z)V Build(){String}"},
        {"adsystem/Session", "<init>({Connection})V Release()V SetListener({Session$Listener})V Request({Request$Data}{Object})V "
            "Cancel()V SetRetryCount(I)V"},
        {"adsystemnative/Module", "<init>(J{Communicator}{String})V Release()V PostInit()V Communicator(){Communicator} "
            "Connection(){Connection} OpenSession(){Session} IsTestMode()Z"},
    };
    JNIEnv* const env = java::environment();
    Lines missing;
    for (const auto& [type, methods] : classes) {
        const jclass found = java::findClass("com/sablewright/" + type);
        for (const auto& method : engine::split(methods, ' ')) {
            const size_t end = method.find('(');
            // GetMethodID finds constructors and instance methods, but not static ones. When a
            // class is not found, every method listed for it is reported.
            if (found && env->GetMethodID(found, method.substr(0, end).c_str(), signature(method.substr(end)).c_str())) continue;
            // A failed lookup leaves an exception pending in Java, and further JNI calls are not
            // allowed until it is cleared. Going on this way lists all that is missing in one run.
            env->ExceptionClear();
            missing.push_back(type + "." + method);
        }
    }
    EXPECT_THAT(missing, ElementsAre());
}

// Calls each native method with the address of a living object, and null or zero for all other
// arguments. None may crash or log an error. The methods are found by reflection, so a new one is
// tried without being added here.
TEST_F(AdSystemTest, everyNativeMethodIsThereAndBearsNulls) {
    struct Silent : ICommunicator, IPrivacy, IPoints, IVideo, IInterstitials, IBanners, ISablewrightInterstitial, IOfferwalls,
                    ISablewrightOfferwall, IOffers, ISaves, IDLC, IFriends, Request::Listener, Session::Listener {} silent;
    Module module(communicator, "silent");
    // Silent has many bases, each at an address of its own inside the object. The cast to the
    // right interface has to come before the pointer loses its type as void*, or a native method
    // would get the address of the wrong part.
    const struct { const char* name; void* address; const Listener* owner; } twins[] = {
        {"Communicator", static_cast<ICommunicator*>(&silent), &silent}, {"Privacy", static_cast<IPrivacy*>(&silent), &silent},
        {"Points", static_cast<IPoints*>(&silent), &silent}, {"Video", static_cast<IVideo*>(&silent), &silent},
        {"Interstitials", static_cast<IInterstitials*>(&silent), &silent}, {"Banners", static_cast<IBanners*>(&silent), &silent},
        {"SablewrightInterstitial", static_cast<ISablewrightInterstitial*>(&silent), &silent},
        {"Offerwalls", static_cast<IOfferwalls*>(&silent), &silent},
        {"SablewrightOfferwall", static_cast<ISablewrightOfferwall*>(&silent), &silent}, {"Offers", static_cast<IOffers*>(&silent), &silent},
        {"Saves", static_cast<ISaves*>(&silent), &silent}, {"DLC", static_cast<IDLC*>(&silent), &silent},
        {"Friends", static_cast<IFriends*>(&silent), &silent}, {"Request", static_cast<Request::Listener*>(&silent), &silent},
        {"Session", static_cast<Session::Listener*>(&silent), &silent}, {"Module", &module, &module},
    };
    int called = 0;
    for (const auto& [name, address, owner] : twins) {
        const java::Object twin = Listener::twin(owner, name);
        ASSERT_TRUE(twin) << name;
        const java::Object type(java::findClass(std::string("com/sablewright/adsystemnative/") + name));
        // getDeclaredMethods returns private methods as well, and leaves out inherited ones. Those
        // whose names do not begin with "native" are passed over below.
        const auto methods = type.as("java/lang/Class").call<java::Local<jobjectArray>>("getDeclaredMethods", "()[Ljava/lang/reflect/Method;");
        for (const auto& element : elements(methods.get())) {
            const java::Object method = element.as("java/lang/reflect/Method");
            const auto methodName = method.call<std::string>("getName", "()Ljava/lang/String;");
            if (!methodName.starts_with("native")) continue;
            SCOPED_TRACE(methodName);
            // Only the first value is given and the other seven are zero, which Java reads as
            // null, 0 or false. A native method with more than eight parameters would need a
            // longer array.
            const jvalue arguments[8] = {{.j = reinterpret_cast<jlong>(address)}};
            const jmethodID id = java::environment()->FromReflectedMethod(method.get());
            // JNI has a separate call for each kind of result. Boolean and void are the two
            // handled here, so a native method that returns something else needs a branch of its
            // own.
            if (method.call<java::Object>("getReturnType", "()Ljava/lang/Class;").text() == "boolean")
                java::environment()->CallBooleanMethodA(twin.get(), id, arguments);
            else
                java::environment()->CallVoidMethodA(twin.get(), id, arguments);
            // Clears what the call may have thrown before the next one is made. The error count is
            // compared inside the loop, so that a failure names the method from the trace above.
            java::clearException(name);
            EXPECT_EQ(engine::errorsLogged(), errorsBefore);
            ++called;
        }
    }
    // The exact number shows that the loop did find methods, since without it an empty list would
    // pass. It has to be changed when native methods are added or removed.
    EXPECT_EQ(called, 79);
}

TEST_F(AdSystemTest, valuesReachJavaAndComeBackWhole) {
    using enum Parameters::EKey;
    // The second character lies outside the 16 bit range. Java stores it as two units, and JNI's
    // own form of UTF-8 differs from the standard one there, so a plain copy of the bytes would
    // spoil it.
    const std::string name = "M\u00FChle \U0001F600";
    parameters.Set(Language, name);
    parameters.Set(0x500, 16);
    // Setting a key again replaces its value, so 17 is read back below.
    parameters.Set(0x500, 17);
    parameters.Set(0x600, StringMap{{"", name}, {"a", ""}});
    EXPECT_EQ(parameters.Get<std::string>(Language), name);
    EXPECT_EQ(parameters.Get<int>(0x500), 17);
    EXPECT_EQ(parameters.Get<StringMap>(0x600), (StringMap{{"", name}, {"a", ""}}));
    // Asking for another type than was stored gives that type's empty value and no error, as does
    // a key that was not set.
    EXPECT_EQ(parameters.Get<int>(Language), 0);
    EXPECT_EQ(parameters.Get<std::string>(1), "");
    EXPECT_EQ(parameters.Get<StringMap>(1), StringMap());

    Events events(communicator, parameters);
    events.SendEvent(EProviders(1), "door", {{"room", name}, {"key", ""}}, {{"count", boxed(3)}});
    // The recording shows the maps as Java prints them. The key without a value arrives as an
    // empty text and is not dropped.
    EXPECT_EQ(timesRecorded("Events.SendEvent [1,\"door\",\"{key=, room=" + name + "}\",\"{count=3}\"]"), 1);

    set("ads.games", "ZUQAndroid,Other");
    EXPECT_THAT(communicator.GetSablewrightGamesTriedOnDevice(), ElementsAre("ZUQAndroid", "Other"));
    EXPECT_TRUE(communicator.WasSablewrightGameTriedOnDevice("ZUQAndroid"));
    set("ads.games", "");
    // An empty property means no games, not a list with one empty name.
    EXPECT_THAT(communicator.GetSablewrightGamesTriedOnDevice(), ElementsAre());
    // The communicator has not been started in this test, so there is no response yet.
    EXPECT_EQ(communicator.GetLastResponse(), "");
}

TEST_F(AdSystemTest, deviceIdFillsTheRoomThereIs) {
    const Saves saves(communicator, nullptr);
    char buffer[64] = "???";
    // Without any room the call only tells the length, which includes the closing zero: an id of
    // 36 characters gives 37. The usual way is to ask first and then call again with a buffer of
    // that size.
    const int length = saves.GetDeviceId(nullptr, 0);
    EXPECT_EQ(saves.GetDeviceId(buffer, 0), length);
    // With room for nothing the buffer is left untouched, even its first character.
    EXPECT_STREQ(buffer, "???");
    EXPECT_EQ(saves.GetDeviceId(buffer, 64), length);
    EXPECT_EQ(communicator.GetDeviceID(), buffer);
    // Room for exactly the length is enough for the whole id and its zero.
    EXPECT_EQ(saves.GetDeviceId(buffer, length), length);
    EXPECT_EQ(strlen(buffer), static_cast<size_t>(length - 1));
}

TEST_F(AdSystemTest, sharedCommunicatorIsReleasedOnce) {
    {
        Communicator copy;
        EXPECT_FALSE(copy.Valid());
        {
            const Communicator first(nullptr, parameters);
            // Communicators that are copies of each other share one Java object, and the module
            // holds it too. When first and module go at the end of this block, copy alone keeps it
            // alive, so nothing may be released yet.
            copy = first;
            const Module module(first, "module");
            EXPECT_TRUE(module.GetCommunicator().Valid());
        }
        EXPECT_EQ(copy.GetDeviceID(), communicator.GetDeviceID());
        EXPECT_EQ(timesRecorded("Communicator.Release"), 0);
    }
    // The fixture's own communicator still exists, so the single release is that of the shared
    // one.
    EXPECT_EQ(timesRecorded("Communicator.Release"), 1);
}

TEST_F(AdSystemTest, answersComeFromThreadsOfJava) {
    struct Waiting : IPrivacy {
        ~Waiting() override { Release(); }
        void OnGDPRConsentPopupClosed() override { closed.set_value(std::this_thread::get_id()); }
        std::promise<std::thread::id> closed;
    } waiting;
    Privacy::AddListener(waiting);
    // Set directly and not through set(), because the mode has to go back to "frames" within the
    // test and not just at its end.
    setJava("callbacks", "threads");
    Privacy::RequestGDPRConsentPopup();
    setJava("callbacks", "frames");
    // get() blocks until the callback has come, so no time has to be passed by hand. The callback
    // notes its own thread, which must not be this one.
    EXPECT_NE(waiting.closed.get_future().get(), std::this_thread::get_id());
}

// Does what the SDK's Java side does when a video is ready: the call goes to the twin, from there
// into native code and on to the listener's OnVideoLoad.
void loadVideo(const java::Object& twin, std::string_view unit) {
    twin.call("OnVideoLoad", "(Ljava/lang/String;Ljava/util/Map;)V", unit, javaMap(StringMap{{"key", "value"}}));
}

// Deletes a listener while another thread is calling it. The destructor has to wait in Release
// until running calls are over, and calls that come later must find nobody.
TEST_F(AdSystemTest, listenersGoWhileTheyAreCalled) {
    struct Slow : IVideo {
        explicit Slow(std::atomic<int>& count) : inside(count) {}
        ~Slow() override { Release(); }
        void OnVideoLoad(const std::string& unit, const StringMap&) override {
            // Release then runs within a call to the same listener and must not wait for that call
            // to end. Nothing of the object may be touched after this.
            if (unit == "last") return delete this;
            ++inside;
            for (int i = 0; i < 100; ++i) {
                std::this_thread::yield();
                // Yielding a hundred times keeps the call open long enough for the delete to fall
                // into it.
                calls.push_back(unit); // the destructor must not have begun with this
            }
            --inside;
        }
        Lines calls;
        std::atomic<int>& inside;
    };
    std::atomic<int> inside = 0;
    for (int round = 0; round < 50; ++round) {
        auto* const slow = new Slow(inside);
        // The twin is fetched while the listener lives, for it is still needed after the delete.
        const java::Object twin = Listener::twin(slow, "Video");
        std::atomic<bool> gone = false;
        std::thread caller([&] { while (!gone) loadVideo(twin, "hall"); });
        while (!inside) std::this_thread::yield();
        delete slow;
        // The count of running calls is kept outside the listener, so it can be read after the
        // delete. Anything but 0 means that the destructor did not wait.
        EXPECT_EQ(inside, 0);
        loadVideo(twin, "nobody");
        // Set only now, so the other thread has gone on calling through the twin during and after
        // the delete.
        gone = true;
        caller.join();
    }
    // No one else owns this listener; it deletes itself when it hears "last".
    loadVideo(Listener::twin(new Slow(inside), "Video"), "last");
}

// References that Java holds for us, and what they keep alive.
struct Held {
    // It is -1 when the number could not be found.
    int references;
    jlong bytes;
};

// The number of global references is read from a thread dump, which the machine offers as a
// management command and which has a line for it. Collecting garbage first keeps the memory figure
// to what is still in use.
Held held() {
    const auto runtime = java::call<java::Object>("java/lang/Runtime", "getRuntime", "()Ljava/lang/Runtime;").as("java/lang/Runtime");
    runtime.call("gc", "()V");
    const auto server = java::call<java::Object>("java/lang/management/ManagementFactory", "getPlatformMBeanServer", "()Ljavax/management/MBeanServer;");
    const auto command = java::Object::create("javax/management/ObjectName", "(Ljava/lang/String;)V", "com.sun.management:type=DiagnosticCommand");
    // The command takes a single argument, an array of strings, so the empty array is itself
    // wrapped in an array of objects. The last argument names that type the way Java does.
    const auto threads = server.as("javax/management/MBeanServer").call<java::Object>(
        "invoke", "(Ljavax/management/ObjectName;Ljava/lang/String;[Ljava/lang/Object;[Ljava/lang/String;)Ljava/lang/Object;", command,
        "threadPrint", objectArray("java/lang/Object", {java::Object(stringArray({}).get())}), stringArray({"[Ljava.lang.String;"})).text();
    const std::string label = "JNI global refs: ";
    const size_t at = threads.find(label);
    // stoi stops at the first character that is no digit, so whatever follows the number on that
    // line does no harm. The memory in use is the total less what is free.
    return {at == std::string::npos ? -1 : std::stoi(threads.substr(at + label.size())),
            runtime.call<jlong>("totalMemory", "()J") - runtime.call<jlong>("freeMemory", "()J")};
}

TEST_F(AdSystemTest, callsFromManyThreadsLeaveNothingBehind) {
    // Each round makes two calls, one into Java and one back. 100,000 / 4 / 2 gives 12,500 rounds
    // for each of the four threads, and 100,000 calls together.
    constexpr int threadCount = 4, rounds = 100'000 / threadCount / 2;
    struct Counting : IVideo {
        ~Counting() override { Release(); }
        // Counts only calls whose text and map both arrived whole. The counter is atomic because
        // the four threads call at the same time.
        void OnVideoLoad(const std::string& unit, const StringMap& map) override { count += unit == "hall" && map.at("key") == "value"; }
        std::atomic<int> count = 0;
    } counting;
    const Video video(communicator, &counting, parameters);
    const java::Object twin = Listener::twin(&counting, "Video");
    const auto work = [&](int times) {
        for (int i = 0; i < times; ++i) {
            EXPECT_EQ(video.GetRewardCurrency("hall"), "video_reward");
            loadVideo(twin, "hall");
        }
    };
    // Classes and methods looked up on first use may be kept for good. This short run gets that
    // done before the first measurement, so it is not taken for a leak.
    work(100);
    // The first result is dropped, because measuring makes lasting objects of its own. The second
    // one is the starting point.
    held();
    const Held before = held();

    // The threads stay until all is measured: their end would hide what they leave behind.
    std::barrier done(threadCount + 1), measured(threadCount + 1);
    std::vector<std::thread> threads;
    for (int i = 0; i < threadCount; ++i)
        threads.emplace_back([&] {
            work(rounds);
            done.arrive_and_wait();
            measured.arrive_and_wait();
        });
    done.arrive_and_wait();
    const Held after = held();
    measured.arrive_and_wait();
    for (auto& thread : threads) thread.join();

    // The 100 calls of the warm-up and 4 * 12,500 from the threads make 50,100. One lost or
    // damaged call shows here.
    EXPECT_EQ(counting.count, 100 + threadCount * rounds);
    // If the line was not found in the dump, both numbers would be -1 and the comparison below
    // would prove nothing.
    EXPECT_GT(before.references, 0);
    EXPECT_EQ(after.references, before.references);
    EXPECT_LT(after.bytes - before.bytes, 500'000); // a single text kept by each call would be millions
}

} // namespace
