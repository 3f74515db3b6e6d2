#include "Classes/Server/ServerErrorViewer.h"

#include <utility>

void ServerErrorViewer::showError(eServerSessionError error, const std::string& message, unsigned code) {
    if (errorShowing_ && error == error_) return;
    error_ = error;
    message_ = message;
    code_ = code;
    if (std::exchange(errorShowing_, true)) onChangeError(error, message, code);
    else onShowError(error, message, code);
}

void ServerErrorViewer::hideError() {
    if (std::exchange(errorShowing_, false)) onHideError();
}

void ServerErrorViewer::copyStateTo(ServerErrorViewer* other) const {
    if (!other) return;
    if (errorShowing_) other->showError(error_, message_, code_);
    else other->hideError();
}
