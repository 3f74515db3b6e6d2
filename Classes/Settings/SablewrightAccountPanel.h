#pragma once

#include "Classes/Director/GameDirectorListener.h"
#include "engine/ui/Widget.h"

namespace engine {
struct HttpResponse;
}

// The block of the settings that offers to sign in to the maker's account, or shows whose it is.
class SablewrightAccountPanel : public engine::Widget, private GameDirectorListener {
public:
    SablewrightAccountPanel();

    // Takes its buttons over from the window.
    void initPanel();
    void updatePanel();
    void updateNotifications();
    void onSWIDViewStateSwitched(bool opened);

private:
    void onSablewrightIDInfoUpdated() override { updatePanel(); }
    void onWidgetClickedUp(engine::Widget& button, engine::TouchPhase phase);
    void setSignInEnabled(bool enabled);
    void updateAvatar(const std::string& url);
    void onAvatarRequestHandeled(const engine::HttpResponse& response);

    std::string lastAvatarUrl_;
};
