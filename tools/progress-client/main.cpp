#include "engine/files/Files.h"
#include "engine/host/JavaMachine.h"
#include "server-sdk/ManagerListener.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/BaseConsole.h"
#include "server-sdk/device/Device.h"
#include "tools/progress-client/ProgressLink.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

namespace {

struct Silence : VXN::ManagerListener {
    void OnDataUpdate(VXN::Commands::BaseCommand*, const VXN::Json&, bool) override {}
    void OnActiveAnotherPlayer() override {}
    void OnStart(VXN::Utils::RequestSender*) override {}
    void OnDLCUpdate(VXN::Context::DLC*, bool) override {}
};

// Raises a value and a resource together; both are said aloud once the server has them.
void countOn(ProgressLink& link) {
    const int number = link.storage.getInt("GLOBAL", "n", 0) + 1;
    link.storage.setInt("GLOBAL", "n", number);
    link.storage.setOperationsMonitoringFlagVal("ENERGY", number, BValue::Map{{"new_val", number}});
    link.commands.sendForcedCommand("update_points", {}, [&link](const BValue&, const BValue&) {
        std::printf("%d %d\n", link.storage.getInt("GLOBAL", "n", 0), link.storage.getOpeationsMonitoringFlagVal("ENERGY", 0).getInt());
        countOn(link);
    });
}

} // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        std::fputs("Counts in the progress saved on the local game server, on from what it finds there, until it is killed.\n"
                   "  progress-client PORT FOLDER    the folder stands for the phone's memory\n", stderr);
        return 2;
    }
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    engine::Files::get().setWritableFolder(std::string(arguments[2]) + '/');
    if (!engine::java::start({})) return 1;

    engine::Stage stage;
    Silence silence;
    VXN::Manager manager(&silence);
    manager.GetConsole()->SetLogLevel(0);
    manager.GetSettings()->SetSecretKey("localserverkey");
    manager.GetSettings()->SetForceSendDelay(0);
    using Server = VXN::Context::Server;
    manager.GetSettings()->AddServer(new Server("127.0.0.1", static_cast<uint32_t>(std::atoi(arguments[1])), Server::Type::Localhost));
    ProgressLink link(manager);
    if (!manager.Start(manager.GetSettings()->GetServer(Server::Type::Localhost))) return 1;

    for (bool counting = false;;) {
        constexpr std::chrono::milliseconds frame(5);
        std::this_thread::sleep_for(frame);
        engine::java::frame(0.005);
        manager.OnUpdate(0.005f);
        if (counting || !link.storage.isProgressLoaded()) continue;
        counting = true;
        std::printf("%d %d\n", link.storage.getInt("GLOBAL", "n", 0), link.storage.getOpeationsMonitoringFlagVal("ENERGY", 0).getInt());
        countOn(link);
    }
}
