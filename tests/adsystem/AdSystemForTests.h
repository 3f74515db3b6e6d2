/*
 * Gives tests of the ad SDK a listener that turns every callback into a line of text, and a
 * fixture that runs the SDK against a Java machine in the test process. Callbacks may come on
 * other threads, so the lines are gathered under a mutex, and heard() hands them over and empties
 * the list. The fixture moves time on by hand, sets Java properties that last for one test, and
 * counts calls in a file that the Java side records. A test also fails if an error was logged that
 * it did not allow for.
 */
#pragma once

#include "adsystem/AdSystem.h"
#include "adsystem/Banners.h"
#include "adsystem/Communicator.h"
#include "adsystem/DLC.h"
#include "adsystem/Friends.h"
#include "adsystem/Interstitials.h"
#include "adsystem/Offers.h"
#include "adsystem/Offerwalls.h"
#include "adsystem/Parameters.h"
#include "adsystem/Points.h"
#include "adsystem/Privacy.h"
#include "adsystem/SablewrightInterstitial.h"
#include "adsystem/SablewrightOfferwall.h"
#include "adsystem/Saves.h"
#include "adsystem/Video.h"
#include "engine/core/Log.h"
#include "tests/engine/JavaMachineForTests.h"

#include <gmock/gmock.h>

#include <fstream>
#include <mutex>

using namespace adsystem;
using ::testing::ElementsAre;

using Lines = std::vector<std::string>;

// Listens to everything, as the game does, and writes it down.
class Listening : public ICommunicator, public IPrivacy, public IPoints, public IVideo, public IInterstitials, public IBanners,
                  public ISablewrightInterstitial, public IOfferwalls, public ISablewrightOfferwall, public IOffers, public ISaves,
                  public IDLC, public IFriends {
public:
    // Release belongs here and not in a base class, because the overrides, the mutex and the list
    // are still whole at this point. After this body they are gone, and a call arriving late would
    // write into a destroyed list.
    ~Listening() override { Release(); }

    // Taking and emptying happen under one lock, so each line is handed out once, and a test sees
    // only what came since it last asked.
    Lines heard() {
        const std::lock_guard lock(mutex_);
        return std::exchange(heard_, {});
    }

    void OnCommunicatorResponseReceived() override { hear("connected"); }
    void OnCommunicatorResponseReceiveFailed() override { hear("not connected"); }
    void OnCommunicatorDeviceIdLoaded() override { hear("device known"); }
    void OnGDPRConsentPopupClosed() override { hear("consent closed"); }
    // The answer goes back to the caller, so a test can refuse points by setting takesPoints to
    // false. The last number is not written down.
    bool OnPointsReceived(const std::string& name, int count, int) override {
        hear("points", name, count);
        return takesPoints;
    }

    void OnVideoLoad(const std::string& unit, const StringMap&) override { hear("video loaded", unit); }
    // at() throws when there is no "error" entry, so the reason is a required part of this
    // callback. The impression below needs "valueInMicros" in the same way.
    void OnVideoLoadFailed(const std::string& unit, const StringMap& why) override { hear("video not loaded", unit, why.at("error")); }
    void OnVideoOpen(const std::string& unit, const StringMap&) override { hear("video open", unit); }
    void OnVideoOpenFailed(const std::string& unit, const StringMap& why) override { hear("video not open", unit, why.at("error")); }
    void OnVideoClose(const std::string& unit, const StringMap&) override { hear("video closed", unit); }
    void OnVideoReward(const std::string& currency, int points, const std::string& unit, const StringMap&) override {
        hear("reward", currency, points, unit);
    }
    void OnVideoImpression(EProviders provider, const std::string&, const StringMap& values) override {
        hear("impression", provider, values.at("valueInMicros"));
    }
    void OnVideoProviderInitialized(EProviders provider, const StringMap&) override { hear("videos from", provider); }

    void OnSablewrightInterstitialShow() override { hear("ad shown"); }
    void OnSablewrightInterstitialClose(ESablewrightInterstitialButtons button) override { hear("ad closed", button); }
    void OnSablewrightInterstitialButtonPress(ESablewrightInterstitialButtons button) override { hear("ad pressed", button); }
    void OnSablewrightInterstitialButtonWithError(ESablewrightInterstitialButtons button, ESablewrightInterstitialError error) override {
        hear("ad failed", button, error);
    }
    void OnSablewrightInterstitialReloaded() override { hear("ad loaded"); }
    void OnSablewrightInterstitialRemoved(ESablewrightInterstitialRemoveReason reason) override { hear("ad removed", reason); }
    // Only the size in bytes is noted, not the picture itself.
    void OnSablewrightInterstitialImageBitmapReady(const Bytes& bitmap, int width, int height) override {
        hear("bitmap", static_cast<int>(bitmap.size()), width, height);
    }
    void OnSablewrightInterstitialCustomShow() override { hear("custom shown"); }
    void OnSablewrightInterstitialCustomClose(ESablewrightInterstitialButtons button) override { hear("custom closed", button); }
    void OnSablewrightInterstitialCustomButtonPress(ESablewrightInterstitialButtons button) override { hear("custom pressed", button); }
    void OnSablewrightInterstitialCustomButtonWithError(ESablewrightInterstitialButtons button, ESablewrightInterstitialError error) override {
        hear("custom failed", button, error);
    }
    void OnSablewrightInterstitialCustomReloaded() override { hear("custom loaded"); }
    void OnSablewrightInterstitialCustomRemoved(ESablewrightInterstitialRemoveReason reason) override { hear("custom removed", reason); }

    void OnInterstitialsShow(EProviders provider) override { hear("interstitial shown", provider); }
    void OnInterstitialsHide(EProviders provider) override { hear("interstitial hidden", provider); }
    void OnBannersOpen(EProviders provider) override { hear("banner open", provider); }
    void OnBannersClose(EProviders provider) override { hear("banner closed", provider); }
    void OnOfferwallsShow(EProviders provider) override { hear("offerwall shown", provider); }
    void OnOfferwallsHide(EProviders provider) override { hear("offerwall hidden", provider); }
    void OnOfferwallsPointsReceived(EProviders provider, int points) override { hear("offerwall points", provider, points); }
    void OnSablewrightOfferwallLoaded(int count) override { hear("games loaded", count); }
    void OnSablewrightOfferwallLoadFailed() override { hear("no games"); }

    void OnOffersUpdate(int id, int type, int timeLeft, const std::string& data) override { hear("offer", id, type, timeLeft, data); }
    void OnOffersUpdateNext(int type, int timeUntilStart) override { hear("next offer", type, timeUntilStart); }
    void OnOffersExpired() override { hear("offer over"); }

    void OnSavesModuleReady() override { hear("saves ready"); }
    void OnPlayerConnect(const std::string& player) override { hear("player", player); }
    void OnPlayerDisconnect() override { hear("no player"); }
    void OnSavesConnectionError() override { hear("saves not connected"); }
    void OnPlayerConnectionError() override { hear("player not connected"); }
    // The saved bytes are written as text, so tests should use readable data here.
    void OnSavesConflict(int conflict, const Bytes& data, int number, const std::string& text) override {
        hear("conflict", conflict, std::string(data.begin(), data.end()), number, text);
    }
    void OnSavesStateChange(ESaveState state) override { hear("save state", state); }

    void OnDlcListUpdated() override { hear("files listed"); }
    void OnDlcListLoadedFromCache() override { hear("files listed before"); }
    void OnDlcFileUpdateStart(int id, int64_t size) override { hear("file begun", id, size); }
    void OnDlcFileUpdateProgress(int id, int64_t done, int64_t total) override { hear("file", id, done, total); }
    // The folder depends on the machine, so only the file's name is kept: "/a/b/c.txt" gives
    // "c.txt". Without a slash, rfind returns npos, adding 1 wraps round to 0, and the whole path
    // stays.
    void OnDlcFileUpdateComplete(int id, const std::string& path) override { hear("file complete", id, path.substr(path.rfind('/') + 1)); }
    void OnDlcFileUpdateCanceled(int id) override { hear("file canceled", id); }
    void OnDlcFileUpdateFailed(int id, EDLCError error) override { hear("file failed", id, error); }
    void OnDlcFileUpdateUpToDate(int id) override { hear("file up to date", id); }
    void OnDlcIsFileUpToDate(int id, bool upToDate) override { hear("file checked", id, upToDate); }

    void OnFriendsInviteFailed(int request) override { hear("nobody invited", request); }
    // One line is added for each friend, in the order of their ids, since the map is sorted. An
    // empty map leaves no trace.
    void OnFriendsInviteResponseReceived(int request, const std::map<std::string, EFacebookInviteStatus>& invitations) override {
        for (const auto& [id, status] : invitations) hear("invited", request, id, status);
    }
    void OnFriendsProgressReceived(int request, const std::map<std::string, Bytes>& progress) override {
        for (const auto& [id, bytes] : progress) hear("progress", request, id, static_cast<int>(bytes.size()));
    }
    void OnFriendsChallengersReceived(int request, const Lines& challengers) override {
        for (const auto& id : challengers) hear("challenger", request, id);
    }

    bool takesPoints = true;

private:
    // Joins the parts with spaces, so "points", "gold" and 5 become "points gold 5". The line is
    // finished before the lock is taken, which is then held only for adding it.
    template <class... Parts> void hear(std::string line, const Parts&... parts) {
        // With no parts the fold below is empty and the lambda is not called, hence the attribute.
        [[maybe_unused]] const auto add = [&](const auto& part) {
            line += ' ';
            // Strings go in as they are. Numbers, enums and bools go through std::to_string, so an
            // enum appears as its number and true as 1. A string literal as a part would not
            // compile; only the first argument may be one.
            if constexpr (std::is_same_v<std::decay_t<decltype(part)>, std::string>) line += part;
            else line += std::to_string(part);
        };
        (add(parts), ...);
        const std::lock_guard lock(mutex_);
        heard_.push_back(line);
    }

    std::mutex mutex_;
    Lines heard_;
};

// The SDK, started, in the game's own time.
class AdSystemTest : public ::testing::Test {
protected:
    // Runs once for all tests of a suite. They share one Java machine, so whatever a test changes
    // there stays until it is undone.
    static void SetUpTestSuite() {
        startJava();
        ASSERT_TRUE(AdSystem::SetUp());
    }
    // Clears the properties that set() noted, then compares the error count. This runs before the
    // members are destroyed, so errors logged while the communicator is released are not counted.
    // A test that expects errors has to raise errorsBefore by their number.
    ~AdSystemTest() override {
        for (const auto& setting : changed_)
            java::call<std::string>("java/lang/System", "clearProperty", "(Ljava/lang/String;)Ljava/lang/String;", setting);
        EXPECT_EQ(engine::errorsLogged(), errorsBefore);
    }

    // Until the end of the test.
    void set(const std::string& setting, std::string_view value) {
        // At the end the property is cleared, not put back to an earlier value.
        setJava(setting, value);
        changed_.push_back(setting);
    }

    // Starts the communicator and lets two seconds pass in two steps. What was heard meanwhile is
    // thrown away, so the lines of a test begin with its own actions.
    void start() {
        communicator.Start();
        passTime(1);
        passTime(1);
        listener.heard();
    }

    // Time passes in steps of 0.1 and not in one leap. Lines that were already waiting are
    // returned as well, and with zero seconds nothing but those is.
    Lines heardWithin(double seconds) {
        for (; seconds > 0; seconds -= 0.1) passTime(0.1);
        return listener.heard();
    }

    // How often Java was asked for something during this test.
    int timesRecorded(std::string_view call) const {
        // Reading starts where the recording ended when the test was set up, so calls made by
        // earlier tests do not count. The text is compared with the start of each line: a bare
        // method name finds all its calls, a name with arguments only those that match. If the
        // file cannot be opened, the result is 0.
        std::ifstream file(recording());
        file.seekg(static_cast<std::streamoff>(recordedBefore_));
        int count = 0;
        for (std::string line; std::getline(file, line);) count += line.starts_with(call);
        return count;
    }

    // Being the first member, it is read before the communicator is made, so errors logged while
    // making it count against the test.
    int errorsBefore = engine::errorsLogged();
    Listening listener;
    Parameters parameters;
    // Declared after the listener it points to, and therefore destroyed before it.
    Communicator communicator{&listener, parameters};

private:
    static std::string recording() { return engine::Files::get().writableFolder() + "recording.txt"; }
    static uintmax_t recordedSize() { return std::filesystem::exists(recording()) ? std::filesystem::file_size(recording()) : 0; }

    Lines changed_;
    // Has to stay behind the communicator: the size is then taken after that is built, and the
    // calls made in building it are not counted.
    uintmax_t recordedBefore_ = recordedSize();
};
