#pragma once

#include "Classes/Resources/Packs/DlcGroupsManagerListener.h"
#include "Classes/Resources/Packs/DlcLoadViewerListener.h"
#include "Classes/Server/ServerErrorViewer.h"
#include "engine/core/ListenerList.h"
#include "engine/core/RefCounted.h"
#include "engine/scene/Postbox.h"

#include <vector>

namespace engine {
class Node;
}

// Loads groups of content while the player waits, and shows the megabytes or the trouble.
// Meanwhile it keeps the server's own errors from the screens below it.
class DlcLoadViewer : public DlcGroupsManagerListener, public ServerErrorViewer {
public:
    DlcLoadViewer();
    ~DlcLoadViewer() override;

    void addDlcLoadViewerListener(DlcLoadViewerListener* listener) { listeners_.add(listener); }
    void delDlcLoadViewerListener(DlcLoadViewerListener* listener) { listeners_.remove(listener); }

    // Where all of them are ready nothing starts, and nobody hears of an end.
    void runWithDLCGroups(const std::vector<std::string>& groups);

    // With the children "lbl", "mb", "error_icon" and the labels "progress" and "error_lbl", which may hold a "shadow".
    void setProgressNode(engine::Node* node);
    // In bytes.
    void setProgress(int64_t downloaded, int64_t total);
    void setError(const std::string& text);
    void updateProgressNodeVisibility();

private:
    void onDlcGroupsManagerStartedLoadingFile(const std::string& file) override { updateProgressNodeVisibility(); }
    void onDlcGroupsManagerGroupCheckingFinish(const std::string& group) override { updateProgressNodeVisibility(); }
    void onDlcGroupsManagerGroupLoadedAndProcessed(const std::string& group) override;
    void onDlcGroupsManagerGroupProgress(const std::string& group, int64_t downloaded, int64_t total) override;
    void onDlcGroupsManagerGroupLoadError(const std::string& group, eServerDlcError error) override;
    void onDlcGroupsManagerGroupLoadErrorResolved(const std::string& group) override;
    void onDlcGroupsManagerAllNeededGroupsLoadedAndProcessed() override;

    void showRunningGroups();
    void show(bool error, const std::string& text);

    int64_t downloadedSum_ = 0, totalSum_ = 0;
    engine::ListenerList<DlcLoadViewerListener> listeners_;
    engine::WeakPtr<engine::Node> progressNode_;
    bool showsError_ = false;
    engine::Postbox postbox_;
};
