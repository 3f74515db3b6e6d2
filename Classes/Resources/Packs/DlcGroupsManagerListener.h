#pragma once

#include "Classes/Server/ServerTypes.h"

#include <cstdint>
#include <string>

// Hears how content packs arrive, on the main thread. Sizes are bytes.
class DlcGroupsManagerListener {
public:
    virtual ~DlcGroupsManagerListener() = default;

    virtual void onDlcGroupsManagerStartedLoadingFile(const std::string& file) {}
    virtual void onDlcGroupsManagerFileLoaded(const std::string& file) {}
    virtual void onDlcGroupsManagerGroupCheckingFinish(const std::string& group) {}
    virtual void onDlcGroupsManagerGroupLoadedAndProcessed(const std::string& group) {}
    virtual void onDlcGroupsManagerGroupProgress(const std::string& group, int64_t downloaded, int64_t total) {}
    virtual void onDlcGroupsManagerGroupLoadError(const std::string& group, eServerDlcError error) {}
    virtual void onDlcGroupsManagerGroupLoadErrorResolved(const std::string& group) {}
    virtual void onDlcGroupsManagerLanguagePackAdded(const std::string& file) {} // never told
    // "ADD" or "DELETE".
    virtual void onDlcGroupsManagerQueueStartedProcessingFile(const std::string& file, const std::string& action) {}
    virtual void onDlcGroupsManagerQueueFinishedProcessing() {}
    virtual void onDlcGroupsManagerAllNeededGroupsLoadedAndProcessed() {}
    virtual void onDlcGroupsManagerModeChanged(const std::string& mode) {}
    virtual void onDlcGroupsManagerBackgroundDownloadErrorsOverflow() {}
};
