#include "tests/game/GameTest.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Story/StoryLine.h"

namespace {

const SceneLogic<LCSessionLogic> bareRoom{"TEST_START", {"DEFAULT"}};

} // namespace

GameTest::GameTest() {
    options.home = home_.path;
    options.data = "game-test-data";
    options.threads = std::getenv("THREADS") != nullptr;
}

void GameTest::TearDown() {
    if (!game_) return;
    if (HasFailure() && !game_->hasEnded()) std::printf("picture: %s\n", picture("failed").c_str());
    EXPECT_THAT(takeErrors(), testing::IsEmpty());
    player_.reset();
    game_.reset();
}

void GameTest::launch() {
    static bool launched = false;
    if (std::exchange(launched, true)) {
        std::fputs("The game starts once in a process: choose one test with --gtest_filter, or let ./check run them.\n", stderr);
        std::exit(2);
    }
    player_.emplace(game_.emplace(options));
}

bool GameTest::start() {
    if (!game_) launch();
    const testing::AssertionResult started = did(player().await("the first scene", [] { return !sight::sceneID().empty(); }) && player().settle());
    EXPECT_TRUE(started);
    return started;
}

bool GameTest::start(const std::string& scene, const std::string& mode) { return start() && open(scene, mode); }

bool GameTest::open(const std::string& scene, const std::string& mode) {
    PlayerProfile::getInstance().setSceneUnlock(scene, true);
    PlayerProfile::getInstance().setSceneMode(scene, mode);
    GameDirector& director = GameDirector::getInstance();
    director.openGameScene(scene, mode, false);
    pass(0.1);
    // Without reflexes: what the scene begins with is the test's to see.
    const bool opened = game().passUntil([&] { return sight::sceneID() == scene && director.isGameSceneReadyToOpenNewScene(); });
    game().passUntil([] { return sight::locks().empty(); }, 2);
    EXPECT_TRUE(opened) << scene << " doesn't open\n" << sight::describe();
    return opened;
}

void GameTest::inAnEarlierLife(const std::function<void()>& steps) {
    EXPECT_EQ(0, walker::inAnotherProcess([&] {
        steps();
        GameTest::TearDown();
        return HasFailure() ? 1 : 0;
    }));
}

testing::AssertionResult GameTest::did(bool succeeded) {
    return succeeded ? testing::AssertionSuccess() : testing::AssertionFailure() << player().complaint() << "\n" << sight::describe();
}

testing::AssertionResult GameTest::play(const std::string& lines) {
    std::istringstream stream(lines);
    const auto walkthrough = walker::Walkthrough::read(stream, "line");
    if (!walkthrough) return testing::AssertionFailure() << "not a walkthrough";
    for (const auto& line : walkthrough->lines)
        if (line.verb == "choose") player().answers.insert(line.words[0]);
    for (const auto& line : walkthrough->lines)
        if (!line.perform(player())) return did(false) << "  at " << line.place << ": " << line.text;
    return testing::AssertionSuccess();
}

void GameTest::reach(std::initializer_list<const char*> points) {
    for (const char* point : points) StoryLine::getInstance().notifyStoryPointReached(point);
}

std::filesystem::path GameTest::picture(const std::string& name) {
    const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
    const auto file = std::filesystem::read_symlink("/proc/self/exe").replace_filename("pictures") / test.test_suite_name() / test.name() / (name + ".png");
    game().savePicture(file);
    return file;
}
