#pragma once

#include "Classes/Data/DataHelper.h"
#include "Classes/Server/VXNCmdsManager.h"
#include "Classes/Server/VXNStorage.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"
#include "server-sdk/Manager.h"
#include "server-sdk/commands/OpenSession.h"
#include "server-sdk/requests/ResponseData.h"

// The game's progress without the game: loaded when the first session opens, and sent as the commands ask for it.
class ProgressLink : VXNCmdsManagerListener {
public:
    explicit ProgressLink(VXN::Manager& manager) {
        commands.init(&manager);
        commands.setVXNCmdsManagerListener(this);
        storage.setCmdsManager(&commands);
        manager.GetOnUpdateDispatcher().Register([](float seconds) { engine::Stage::get().scheduler().tick(seconds); });
        manager.FindCommand<VXN::Commands::OpenSession>()->GetOnSuccessDispatcher().Register([this](VXN::Utils::ResponseData* response) {
            if (!storage.isProgressLoaded()) load(VXN::MemberOf(response->GetCCRData(), "ud"));
        });
    }

    VXNStorage storage;
    VXNCmdsManager commands;
    std::vector<std::string> failedCommands;

private:
    void load(const VXN::Json& playInfo) {
        BValue::Map info;
        dataHelper::VXNJsonToBValue(playInfo, info);
        commands.deactivateActiveCommands();
        commands.setupEnableSendCommnads(true);
        storage.enableSendProgressToServer(true);
        storage.initWithPlayInfo(info);
    }
    void onCmdFail(const std::string& command, const BValue&, const BValue&) override { failedCommands.push_back(command); }
    void onBeforeSendCommandToServer() override { storage.sendSaveProgressCmds(); }
};
