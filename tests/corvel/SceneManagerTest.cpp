#include "tests/corvel/FrameworkTest.h"

#include "corvel/files/BProfileManager.h"
#include "corvel/game/BAppDelegate.h"
#include "corvel/scenes/BSceneManager.h"
#include "corvel/scenes/HTInputInterface.h"
#include "engine/host/Window.h"
#include "engine/input/EventDispatcher.h"

using engine::KeyCode;

namespace {

// --- Scenes

class Room : public HTScene {
public:
    explicit Room(std::string& heard) : heard_(heard) {}
    void onSceneInit(const BValue& params) override { note("init", params); }
    void onSceneOpen(const BValue& params) override { note("open", params); }
    void onSceneClose() override { note("close", getSceneParams()); }
    void onWindowDropFile(const std::vector<std::string>& paths) override { heard_ += "drop " + std::to_string(paths.size()) + ";"; }

private:
    void note(const char* what, const BValue& params) { heard_ += std::string(what) + " " + params.getString() + ";"; }
    std::string& heard_;
};

class SceneManagerTest : public FrameworkTest {
protected:
    SceneManagerTest() {
        for (const char* name : {"hall", "attic"})
            scenes->registerScene(name, [this](const BValue& params) {
                auto room = engine::RefPtr<BScene>::adopt(new Room(heard));
                room->init(params);
                return room;
            });
        scenes->registerScene("nothing", [](const BValue&) { return nullptr; });
    }
    std::string listen() { return std::exchange(heard, {}); }

    std::string heard;
    BSceneManager* scenes = manager().getSceneManager();
};

TEST_F(SceneManagerTest, scenesSwitchWithTheNextFrame) {
    scenes->openScene("cellar", "0");
    EXPECT_FALSE(scenes->getCurrentScene());
    scenes->openScene("hall", "1");
    EXPECT_EQ(listen(), "init 1;open 1;");
    frames(1);

    // The last request wins.
    scenes->openScene("hall", "2");
    scenes->openScene("attic", "3");
    EXPECT_EQ(scenes->getCurrentScene()->getSceneName(), "hall");
    EXPECT_EQ(listen(), "close 1;init 2;close 1;init 3;");
    frames(2);
    EXPECT_EQ(scenes->getCurrentScene()->getSceneName(), "attic");
    EXPECT_EQ(stage->runningScene(), scenes->getCurrentScene());
    EXPECT_EQ(listen(), "open 3;");
    scenes->reopenCurrentScene();
    frames(2);
    EXPECT_EQ(listen(), "close 3;init 3;open 3;");

    // Something stands there even where nothing was made, and a closed scene has no top any more.
    BScene* closed = scenes->getCurrentScene();
    scenes->openScene("nothing");
    closed->addToTopNode(engine::Node::create(), 0);
    closed->clearTopNode();
    frames(2);
    ASSERT_TRUE(scenes->getCurrentScene());
    scenes->openScene("hall");
    frames(2);
    EXPECT_EQ(scenes->getCurrentScene()->getSceneName(), "hall");
}

TEST_F(SceneManagerTest, scenesFadeIntoEachOther) {
    scenes->openScene("hall");
    frames(1);
    scenes->openScene("attic", BValue(), STT_FADE);
    frames(10);
    EXPECT_EQ(scenes->getCurrentScene()->getSceneName(), "attic");
    EXPECT_NE(stage->runningScene(), scenes->getCurrentScene());
    frames(30);
    EXPECT_EQ(stage->runningScene(), scenes->getCurrentScene());

    // Changing one's mind half-way, and just as the fade ends.
    for (const auto transition : {STT_NONE, STT_FADE}) {
        for (const int late : {10, 29, 30, 31}) {
            SCOPED_TRACE(std::to_string(late) + " frames late, transition " + std::to_string(transition));
            scenes->openScene("hall", BValue(), STT_FADE);
            frames(late);
            scenes->openScene("attic", BValue(), transition);
            frames(40);
            EXPECT_EQ(scenes->getCurrentScene()->getSceneName(), "attic");
            EXPECT_EQ(stage->runningScene(), scenes->getCurrentScene());
        }
    }
}

// --- Keys and the wheel

struct Receiver : HTInputInterface {
    void onHTInputKeyPressed(KeyCode, const Keys& pressed) override { heard += "+" + std::to_string(pressed.size()); }
    void onHTInputKeyReleased(KeyCode, const Keys& pressed) override { heard += "-" + std::to_string(pressed.size()); }
    void onHTInputMouseScrollUp() override { heard += "up"; }
    void onHTInputMouseScrollDown() override { heard += "down"; }
    void onSingleHTInputInterfaceDeactivated() override { deactivateSingleHTInputMode(this); }
    std::string heard;
};

TEST_F(SceneManagerTest, keysGoToWhoeverClaimedThemMostUrgently) {
    scenes->openScene("hall");
    frames(1);
    auto& events = stage->events();
    Receiver low, high, other, editor;
    HTInputInterface::claimInputStream(&low, 5);
    HTInputInterface::claimInputStream(&high, 10);
    HTInputInterface::claimInputStream(&high, 3);
    HTInputInterface::claimInputStream(&other, 10);
    events.dispatchKey(KeyCode::Home, true);
    events.dispatchKey(KeyCode::Tab, true);
    events.dispatchKey(KeyCode::Home, false);
    EXPECT_EQ(high.heard, "+0+1-1");
    EXPECT_EQ(other.heard, high.heard);

    HTInputInterface::claimSingleHTInputMode(&editor);
    HTInputInterface::deactivateSingleHTInputMode(&high);
    events.dispatchKey(KeyCode::Tab, false);
    EXPECT_EQ(editor.heard, "-0");
    HTInputInterface::deactivateSingleHTInputMode(&editor);
    HTInputInterface::deactivateInputInterface(&high);
    HTInputInterface::deactivateInputInterface(&other);
    for (const float amount : {1.0f, 0.0f}) {
        engine::MouseEvent wheel;
        wheel.kind = engine::MouseEvent::Kind::Scroll;
        wheel.scroll = {0, amount};
        events.dispatchMouse(wheel);
    }
    EXPECT_EQ(low.heard, "updown");
    EXPECT_EQ(high.heard, "+0+1-1");
}

// --- The program's life

struct Game : BAppDelegate {
    ~Game() override { engine::Window::current()->setDelegate(nullptr); }
    std::string getAppName() override { return "game"; }
    void setupView(engine::Window*) override {
        heard += "view;";
        engine::Stage::get().screen().setDesignSize({400, 300}, engine::ResolutionPolicy::ShowAll);
    }
    void onBeforeViewCreated() override { heard += "another window;"; }
    void onInit() override { heard += "init " + std::to_string(int(BGameManager::getInstance()->getConfiguration()->getGLViewDesignSize().width)) + ";"; }
    void onLostFocus() override { heard += engine::Stage::get().isHalted() ? "lost;" : "lost too early;"; }
    void onGainFocus() override { heard += engine::Stage::get().isHalted() ? "gained too early;" : "gained;"; }
    std::string heard;
};

TEST_F(SceneManagerTest, theProgramStartsAndRestsInOrder) {
    Game game;
    EXPECT_TRUE(game.onLaunched());
    game.onFilesDropped({"a"});
    BAppDelegate::windowFocusChanged(false);
    BAppDelegate::windowFocusChanged(true);
    EXPECT_EQ(game.heard, "view;init 400;lost;gained;");
}

TEST_F(SceneManagerTest, droppedFilesGoToTheScene) {
    scenes->openScene("hall");
    listen();
    Game().onFilesDropped({"a", "b"});
    EXPECT_EQ(listen(), "drop 2;");
}

// --- Debug values

struct Watcher : BConfigurationDelegate {
    void onBConfigurationDebugValChanged(const std::string& name, const BValue& value) override { heard += name + value.getString() + ";"; }
    std::string heard;
};

TEST_F(SceneManagerTest, debugValuesSurviveInTheDefaultSlot) {
    BProfileManager* profiles = manager().createProfileManager(folder + "saves");
    profiles->addSaveSlot("second");
    profiles->setCurrentSaveSlot("second");
    BConfiguration& configuration = *manager().getConfiguration();
    Watcher watcher;
    configuration.addConfigurationDelegate(&watcher);
    configuration.addConfigurationDelegate(&watcher);
    configuration.setDebugValue("speed", 2);
    configuration.saveDebugValues();
    EXPECT_EQ(profiles->getCurrentSaveSlot(), "second");
    configuration.setDebugValue("speed", 3);
    configuration.loadDebugValues();
    EXPECT_EQ(configuration.getDebugValue("speed", 0), BValue(2));
    EXPECT_EQ(watcher.heard, "speed2;speed3;");
    configuration.setGameDesignSize({1, 1000});
    EXPECT_EQ(configuration.getGameDesignSize(), engine::Size(2000, 1000));
}

} // namespace
