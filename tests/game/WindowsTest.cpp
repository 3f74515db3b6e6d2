#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Resources/ViewsLoader.h"
#include "engine/core/Random.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Layout.h"
#include "tests/game/GameTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

const std::string fading = "WND_TEST_FADE", tracked = "WND_TEST_TRACK", instant = "WND_TEST_INSTANT";
const WindowClass<BaseWindow> testWindowClass{fading, tracked, instant};

class WindowsTest : public GameTest, private GuiManagerListener {
protected:
    void SetUp() override { options.window = {1024, 768}; }

    bool startListening() {
        if (!start()) return false;
        windows.addGuiManagerListener(this);
        return true;
    }

    bool comesToRest() { return game().passUntil([this] { return !windows.isWindowActionRunning() && !sight::hud()->isMainGuiLocked(); }, 20); }

    std::vector<std::string> openIDs() const {
        std::vector<std::string> ids;
        for (const BaseWindow* window : windows.getOpennedWindows()) ids.push_back(window->getID());
        return ids;
    }

    GuiManager& windows = GuiManager::getInstance();
    std::vector<std::string> heard;

private:
    void onWindowStartOpen(const std::string& id) override { heard.push_back("opening " + id); }
    void onWindowOpened(const std::string& id) override { heard.push_back("opened " + id); }
    void onWindowStartClose(const std::string& id) override { heard.push_back("closing " + id); }
    void onWindowClosed(const std::string& id) override { heard.push_back("closed " + id); }
};

TEST_F(WindowsTest, moveOneGroupAfterAnotherWhileTheHudIsLocked) {
    ASSERT_TRUE(startListening());
    for (const std::string& id : {fading, fading, std::string("WND_UNHEARD_OF"), instant, tracked}) windows.addOpenWndAction(id);
    EXPECT_THAT(sight::hud()->getLockHolders(), ElementsAre("WINDOW_ACTION"));
    EXPECT_THAT(heard, ElementsAre("opening " + fading));
    ASSERT_TRUE(comesToRest());
    EXPECT_THAT(heard, ElementsAre("opening " + fading, "opening " + instant, "opened " + instant, "opening " + tracked, "opened " + fading, "opened " + tracked));

    // Among equals the newest counts as the lowest.
    EXPECT_THAT(openIDs(), ElementsAre(tracked, instant, fading));
    heard.clear();
    windows.addCloseOverWindowsByCascadAction({}, tracked);
    EXPECT_THAT(openIDs(), ElementsAre(tracked));
    EXPECT_THAT(heard, ElementsAre("closing " + fading));
    ASSERT_TRUE(comesToRest());
    EXPECT_TRUE(windows.checkWindowState(instant, WS_CLOSED));
}

TEST_F(WindowsTest, closeByTheirButtonsTheirBlackoutAndTheBackKeyWhichAtLastAsksWhetherToQuit) {
    ASSERT_TRUE(start());
    const std::function<void()> ways[] = {
        [&] { player().tapAt(sight::middleOf(*sight::find("btn_back", windows.findWindow(fading)))); },
        [&] { player().tapAt({400, 200}); },
        [&] { player().pressBackKey(); },
    };
    BaseWindow& window = *windows.getWindow(fading);
    window.setContentSize({341, 171}); // as an editor makes a node
    window.removeAllChildren();
    window.setupWindowView();
    for (const auto& close : ways) {
        windows.addOpenWndAction(fading);
        ASSERT_TRUE(comesToRest());
        EXPECT_NEAR(sight::middleOf(*windows.findWindow(fading)->getContent()).x, engine::Stage::get().screen().getDesignSize().width / 2, 1);
        close();
        ASSERT_TRUE(comesToRest());
        EXPECT_THAT(openIDs(), IsEmpty());
    }
    player().pressBackKey();
    ASSERT_TRUE(comesToRest());
    EXPECT_THAT(openIDs(), ElementsAre("WND_QUIT_GAME"));
    picture("windows-quit");
    EXPECT_GT(windows.findWindow("WND_QUIT_GAME")->getLocalZ(), sight::hud()->getLocalZ());
}

TEST_F(WindowsTest, oneThatShrankSlidAndTurnedAwayIsWholeWhenATrackOpensItAgain) {
    ASSERT_TRUE(start());
    for (const bool open : {true, false, true}) {
        open ? windows.addOpenWndAction(tracked) : windows.addCloseWndAction(tracked);
        ASSERT_TRUE(comesToRest());
    }
    const engine::Layout& container = *windows.findWindow(tracked)->getContainer();
    EXPECT_FLOAT_EQ(container.getScale(), 0.8f); // the square skin's
    EXPECT_EQ(container.getRotation(), 0);
    EXPECT_NEAR(sight::middleOf(container).y, engine::Stage::get().screen().getDesignSize().height / 2, 1);
}

TEST_F(WindowsTest, noOrderOfRequestsRebuildsAndRemovalsStallsTheQueue) {
    ASSERT_TRUE(startListening());
    const std::string ids[] = {fading, tracked, instant};
    for (int round = 0; round < 60; ++round) {
        for (int request = 0; request < 6; ++request) {
            const std::string &id = ids[engine::randomInt(0, 2)], &other = ids[engine::randomInt(0, 2)];
            switch (engine::randomInt(0, 8)) {
            case 0: case 1: windows.addOpenWndAction(id); break;
            case 2: windows.addCloseWndAction(id); break;
            case 3: windows.addCloseOverWindowsTogetherAction({}, id); break;
            case 4: windows.addOpenWndWithCloseOverWindowsTogetherAction(id, {}, other); break;
            case 5: windows.addOpenWndsSimultaneouslyWithCloseTogetherAction({id}, {{other, {}}, {instant, {}}}); break;
            case 6: windows.unloadMemoryViews({id}); break;
            case 7: windows.notifyOnWindowClosed(nullptr); break;
            default:
                windows.getWindow(id)->removeAllChildren();
                windows.getWindow(id)->setupWindowView();
            }
            pass(engine::randomFloat(0, 0.2f));
        }
        ASSERT_TRUE(comesToRest()) << "round " << round;
        for (const auto& [id, window] : windows.getWindowsMap()) ASSERT_TRUE(window->checkState(windows.isWindowOpen(id) ? WS_OPENED : WS_CLOSED)) << id;
    }
}

TEST_F(WindowsTest, adaptiveViewsFitASquareScreen) {
    ASSERT_TRUE(start());
    const auto view = ViewsLoader::getInstance().createView("TEST_ADAPTIVE", "");
    ASSERT_TRUE(view && !view->getChildByName("corner") && view->getChildByName("pinned"));
    EXPECT_EQ(view->getChildByName("strip")->getContentSize(), engine::Size(2048, 200));
    EXPECT_NEAR(view->getChildByName("pinned")->getPositionX(), (3326 + 2048) / 2 - 100, 1);
    EXPECT_TRUE(sight::find("by_ratio/square", view.get()));
}

// --- Starting windows

struct Announcer : StartingWindowsHandler {
    explicit Announcer(StartingWindowsController& queue) { setStartingWindowsController(&queue); }
    void handleStartingWindowShowInternal(const StartingWindow& entry) override { shown.push_back(std::to_string(entry->type) + entry->params["name"].getString()); }

    std::vector<std::string> shown;
};

TEST_F(WindowsTest, startingOnesShowOneAtATimeTheMostImportantFirst) {
    ASSERT_TRUE(start());
    std::optional<Announcer> leaving(windows);
    leaving->pushStartingWindowToQueue(SWT_ACCOUNT_REWARD);
    leaving->requestNextStartingWindowHandling();
    leaving.reset();
    EXPECT_FALSE(windows.isStartingWindowsHandlingStarted());

    Announcer announcer(windows);
    for (const auto type : {SWT_END_GAME_INVITATION, SWT_SEASON_OFFER, SWT_RATE_US}) announcer.pushStartingWindowToQueue(type);
    for (const char* name : {"a", "b", "a"}) announcer.pushStartingWindowToQueue(SWT_MEMORY_STORY_POPUP, {{"name", name}});
    while (windows.areThereStartingWindowsForHandle()) {
        announcer.requestNextStartingWindowHandling();
        announcer.requestNextStartingWindowHandling();
        announcer.releaseHandledStartingWindows();
    }
    EXPECT_THAT(announcer.shown, ElementsAre("12", "8b", "8a", "4", "1"));

    for (const char* name : {"c", "d"}) {
        announcer.pushStartingWindowToQueue(SWT_RATE_US, {{"name", name}});
        announcer.requestNextStartingWindowHandling();
    }
    EXPECT_EQ(announcer.shown.back(), "1c") << "one of its kind came over it";
}

} // namespace
