#include "tools/walker/GameRun.h"

#include "Classes/Director/GameApplication.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/LoadingScreen.h"
#include "Classes/Director/Scenes/StartLoadingScene.h"
#include "Classes/Director/TasksPool.h"
#include "Classes/Server/VXNCommunicator.h"
#include "engine/core/Log.h"
#include "engine/host/Host.h"
#include "engine/host/Window.h"
#include "engine/render/Image.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"
#include "server-sdk/Manager.h"
#include "server-sdk/requests/RequestSender.h"
#include "tools/game-server/GameServer.h"

#include <GLES3/gl3.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <iterator>
#include <mutex>
#include <set>
#include <sstream>
#include <thread>

using namespace std::chrono_literals;

namespace walker {

namespace {

// Nobody looks at most frames, but what draws into pictures of its own must get its turn.
constexpr int framesPerPicture = 30;
// Of a millisecond each, in a row: then the game's time goes on, whatever it is that hangs.
constexpr int mostFramesWaited = 60'000;

std::mutex errorsMutex;
std::vector<std::string> errors;

void noteError(std::string_view line) {
    const std::lock_guard lock(errorsMutex);
    if (line.starts_with("ERROR")) errors.emplace_back(line);
}

bool isRequestUnderWay() {
    const auto* communicator = dynamic_cast<VXNCommunicator*>(GameDirector::getInstance().getServerCommunicator());
    const VXN::Manager* manager = communicator ? communicator->getVXNManager() : nullptr;
    const auto* sender = manager && manager->GetSession() ? manager->GetSession()->GetRequestSender() : nullptr;
    return sender && sender->GetState() == VXN::Utils::RequestSender::State::Sending;
}

// Up to the tap that a loaded game may wait for.
bool isLoading() {
    const StartLoadingScene* scene = GameDirector::getInstance().getLoadingScene();
    const bool isReady = scene && scene->getLoadingScreen() && scene->getLoadingScreen()->isWaitingForTap();
    return (GameDirector::getInstance().isLoadingSceneOpened() && !isReady) || !TasksPool::getInstance().isIdle() || engine::Stage::get().textures().isLoading();
}

// "CH14 KEEP_GUN" names its earlier answers; the game wants a letter for every choice, as in "CH14@AAAB".
std::string withLetters(const std::string& jump, const std::filesystem::path& data) {
    const size_t blank = jump.find(' ');
    if (blank == std::string::npos) return jump;
    std::ifstream file(data / "data/story_jumps_config.json");
    const auto story = gameserver::Json::parse(file);
    const std::string chapter = jump.substr(0, blank);
    std::istringstream words(jump.substr(blank));
    std::set<std::string> answers{std::istream_iterator<std::string>(words), {}};
    std::string letters;
    for (const std::string earlier : story["story_jumps_order"]) {
        if (earlier == chapter) break;
        for (const auto& choice : story["story_jumps"][earlier].value("choices_for_next_jumps", gameserver::Json::array())) {
            const std::string second = choice["B"]["str"];
            letters += answers.erase(second.substr(0, second.find('@'))) ? 'B' : 'A';
        }
    }
    for (const std::string& answer : answers) engine::logError("[walker] no choice before %s has the second answer %s", chapter.c_str(), answer.c_str());
    return chapter + '@' + letters;
}

} // namespace

GameRun::GameRun(const Options& options)
    : chance_(options.seed), show_(options.show), stutters_(options.stutters), draws_(options.draw), paints_(options.paint) {
    const std::filesystem::path programs = std::filesystem::read_symlink("/proc/self/exe").parent_path(), data = programs / options.data;
    gameserver::GameServer::Options serving{.players = options.home / "players", .packs = data.string() + "-packs"};
    engine::setLogReceiver(noteError);
    if (!serving.settings.read(programs / "server-settings.json")) engine::logError("[walker] can't read the server's settings");
    std::ifstream keys(data / "settings.json");
    serving.signingKey = gameserver::text(gameserver::Json::parse(keys), "server_key");
    if (options.energy) serving.settings.playInfo["ei"]["starting_energy_amount"] = options.energy;
    std::filesystem::create_directories(serving.players);
    server_ = std::make_unique<gameserver::GameServer>(serving);
    server_->start();
    if (options.beforeLaunch) options.beforeLaunch(*server_);

    if (!show_) setenv("LP_NUM_THREADS", "0", 0); // runs go side by side, each on one core
    engine::LaunchOptions launch{.data = data, .home = options.home, .window = options.window, .seed = options.seed, .headless = !options.show, .threads = options.threads,
                                 .device = {"language=en", "alerts=0", "ads.reward.server=127.0.0.1:" + std::to_string(server_->port())}};
    launch.device.insert(launch.device.end(), options.device.begin(), options.device.end());
    const StartSettings start{.server = {{.port = server_->port()}}, .storyJump = withLetters(options.storyJump, data)};
    host_ = std::make_unique<engine::Host>(launch, [&] { return std::make_unique<GameApplication>(start); });
    ended_ = !host_->isLaunched();
    if (!ended_) engine::Stage::get().textures().setOnlyMeasures(!show_ && !paints_);
}

GameRun::~GameRun() {
    host_ = nullptr;
    engine::setLogReceiver(nullptr);
}

engine::Application& GameRun::application() { return host_->application(); }

void GameRun::frame(double seconds, bool draw) {
    if (ended_) return;
    // Painting pixels without a graphics card would take most of a run's time, so what nobody looks at is drawn tiny.
    engine::Screen& screen = engine::Stage::get().screen();
    const engine::Size size = screen.getFrameSize();
    ended_ = !host_->frame(seconds, show_);
    if (ended_ || show_ || !draw) return;
    screen.setFrameSize(size * (1.0f / 32));
    if (!paints_) glEnable(GL_RASTERIZER_DISCARD);
    engine::Stage::get().draw();
    if (!paints_) glDisable(GL_RASTERIZER_DISCARD);
    screen.setFrameSize(size);
}

void GameRun::step() {
    const double seconds = stutters_ && chance_() % 20 == 0 ? std::uniform_real_distribution(frameTime, 0.5)(chance_) : frameTime;
    frame(seconds, show_ || (draws_ && ++frames_ % framesPerPicture == 0));
    if (show_ && !ended_) {
        engine::Window::current()->show();
        std::this_thread::sleep_for(14ms);
    }
    for (int waited = 0; !ended_ && waitsForServer_ && waited < mostFramesWaited && isRequestUnderWay(); ++waited) {
        std::this_thread::sleep_for(1ms);
        frame(0, false);
    }
    framesWaited_ = !ended_ && isLoading() ? framesWaited_ + 1 : 0;
    if (framesWaited_ > 0 && framesWaited_ < mostFramesWaited) return std::this_thread::sleep_for(1ms);
    time_ += seconds;
}

void GameRun::pass(double seconds) {
    for (double left = seconds; left > 0; left -= frameTime) step();
}

bool GameRun::passUntil(const std::function<bool()>& isTrue, double seconds) {
    for (const double end = time_ + seconds; !isTrue(); step())
        if (time_ > end) return false;
    return true;
}

void GameRun::savePicture(const std::filesystem::path& file) {
    if (ended_) return;
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
    engine::Stage::get().textures().setOnlyMeasures(false);
    if (!paints_) engine::Stage::get().draw(); // the HUD's flat pictures are painted in every second frame
    engine::Stage::get().draw();
    engine::Window::current()->capture().save(file, false);
}

std::vector<std::string> GameRun::takeErrors() {
    const std::lock_guard lock(errorsMutex);
    return std::exchange(errors, {});
}

int inAnotherProcess(const std::function<int()>& work) {
    std::fflush(nullptr);
    const pid_t child = fork();
    if (child == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL); // the game ends with whoever waits for it
        std::exit(work());
    }
    int status = 0;
    if (child < 0 || waitpid(child, &status, 0) != child) return 255;
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

} // namespace walker
