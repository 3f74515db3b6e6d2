#pragma once

#include "Classes/Server/ServerTypes.h"

#include <string>

// Base of a screen that can tell the player of trouble with the server. While it is on display it registers with the
// ServerStateHandler, which lets the one with the lowest priority number do the telling.
class ServerErrorViewer {
public:
    explicit ServerErrorViewer(unsigned priority) : priority_(priority) {}
    virtual ~ServerErrorViewer() = default;

    // The error that is showing already stays as it is, whatever the message.
    void showError(eServerSessionError error, const std::string& message, unsigned code);
    void hideError();
    void copyStateTo(ServerErrorViewer* other) const;
    bool isErrorShowing() const { return errorShowing_; }
    unsigned getViewerPriotiry() const { return priority_; }

protected:
    virtual void onShowError(eServerSessionError error, const std::string& message, unsigned code) {}
    virtual void onChangeError(eServerSessionError error, const std::string& message, unsigned code) {}
    virtual void onHideError() {}

private:
    const unsigned priority_;
    bool errorShowing_ = false;
    eServerSessionError error_ = SSE_UNKNOWN;
    std::string message_;
    unsigned code_ = 0;
};
