#pragma once

#include "Classes/Server/ServerTypes.h"

#include <cstdint>
#include <string>

struct sPoint;
struct sServerOfferInfo;
struct sStoryJumpInfo;

// What the game hears from the server link, always on the main thread.
class ServerCommunicatorListener {
public:
    virtual ~ServerCommunicatorListener() = default;

    // Something the server wants done once: a reward, a gift, a repair of the progress.
    virtual void processPoint(const sPoint& point) {}
    virtual void processInitPoint(const sPoint& point) {}
    // The progress has been reset for the jump; the story moves there now.
    virtual void applyStoryJump(const sStoryJumpInfo& jump) {}

    virtual void onSetupPlayer() {}
    virtual void onPlayerDataLoaded() {}
    virtual void onBeforeLoadNewPlayer() {} // comes before onSetupPlayer

    virtual void onServerSessionSeccess() {}
    virtual void onServerSessionContinue() {}
    virtual void onServerSessionErrorResolve() {}
    virtual void onServerSessionFail(eServerSessionError error, const std::string& message, unsigned code) {}
    virtual void onReceivedWarning(eServerWarning warning) {}

    virtual void onDlcFileCheckingFinish(const std::string& file) {}
    virtual void onAllDlcFilesChecked() {}
    virtual void onDlcFileLoaded(const std::string& file, const std::string& path) {}
    virtual void onDlcFileLoadProgress(const std::string& file, int64_t loaded, int64_t total) {}
    virtual void onDlcFileLoadError(const std::string& file, eServerDlcError error) {}
    virtual void onFileLoadErrorResolved(std::string file) {}

    virtual void onServerOfferAdd(const sServerOfferInfo& offer) {}
    virtual void onServerOfferDel(const sServerOfferInfo& offer) {}
    virtual void onDeactivateTokenReceived(const std::string& token) {}
    virtual void onSablewrightIdInfoUpdated() {}
    virtual void onSablewrightIdConnected() {}
};
