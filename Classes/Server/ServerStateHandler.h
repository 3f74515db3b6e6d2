#pragma once

#include "Classes/Server/ServerTypes.h"
#include "corvel/game/BSystem.h"
#include "engine/scene/Postbox.h"

#include <optional>
#include <string>
#include <vector>

class ServerErrorViewer;

// Decides when and where the player hears of trouble with the server: not for a hiccup, and in one place only.
class ServerStateHandler : public BSystem::BSystemListener {
public:
    ~ServerStateHandler() override;

    void init();

    void onServerSessionStateSuccess();
    void onServerSessionStateFail(eServerSessionError error, const std::string& message, unsigned code);
    void onReceivedServerWarning(eServerWarning warning);
    void showForcedUpdateWindow();
    void showSoftUpdateWindow();

    // Not owned.
    void addErrorViewer(ServerErrorViewer* viewer);
    void delErrorViewer(ServerErrorViewer* viewer);

    void onAlertWindowButtonClicked(int tag, int button) override;

private:
    struct sChangeShowErrorStateAction {
        float delay = 0;
        bool show = false;
        eServerSessionError error = SSE_UNKNOWN;
        std::string message;
        unsigned code = 0;
    };

    void onSchedulerTick(float seconds);
    void showAppliedChange();

    std::optional<sChangeShowErrorStateAction> pendingChange_;
    sChangeShowErrorStateAction appliedChange_;
    ServerErrorViewer* topViewer_ = nullptr;
    std::vector<ServerErrorViewer*> waitingViewers_;
    engine::Postbox postbox_;
};
