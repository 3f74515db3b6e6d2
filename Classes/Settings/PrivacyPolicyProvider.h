#pragma once

#include "Classes/Settings/PrivacyPolicyProviderListener.h"
#include "corvel/game/BSystem.h"
#include "engine/core/ListenerList.h"
#include "engine/scene/Postbox.h"

#include <atomic>

// Asks the player, once on each device, to accept the privacy policy.
class PrivacyPolicyProvider : public BSystem::BSystemListener {
public:
    static constexpr int alertTag = 1;

    PrivacyPolicyProvider();
    ~PrivacyPolicyProvider() override;

    void addPrivacyPolicyProviderListener(PrivacyPolicyProviderListener* listener) { listeners_.add(listener); }
    void delPrivacyPolicyProviderListener(PrivacyPolicyProviderListener* listener) { listeners_.remove(listener); }

    bool isAcceptComplete() const;
    // Asks, unless the player has accepted or is being asked.
    void runAcceptLogic();
    // Asks in any case, with the next frame.
    void openAlertWindow();
    void showPrivacyPolicyDialogWindow() { openAlertWindow(); }

    void onAlertWindowButtonClicked(int tag, int button) override;

private:
    void accept();

    engine::ListenerList<PrivacyPolicyProviderListener> listeners_;
    std::atomic<bool> accepted_ = false;
    engine::Postbox postbox_;
};
