#pragma once

#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Gui/Locks/TrackedLocker.h"

#include <string>
#include <vector>

class MainSessionGui;

// Locks the whole HUD, its inventory bar and the back key while any provider holds a lock. It is a provider itself, for the HUD's own reasons.
class MSGLocker : public MSGTouchesLockProviderListener, public MSGTouchesLockProvider {
public:
    explicit MSGLocker(MainSessionGui& gui);
    ~MSGLocker() override;

    void addLockProvider(MSGTouchesLockProvider* provider);
    void delLockProvider(MSGTouchesLockProvider* provider);
    bool isMainGuiLocked() const { return mainGuiLocked_; }

    // Counted by reason, so that nobody gives back another's lock.
    void lockFor(const std::string& reason);
    void unlockFor(const std::string& reason);
    bool isLockedFor(const std::string& reason) const { return reasons_.isLocksExist(reason); }
    // For people to read: the HUD's own reasons, and the classes of the other providers that hold a lock.
    std::vector<std::string> getLockHolders() const;
    // To be called also when the scene is paused or goes on.
    void updateMainGuiLockedState();

private:
    void onLockAdded(int) override { updateMainGuiLockedState(); }
    void onLockDeleted(int) override { updateMainGuiLockedState(); }
    void onLockProviderDestroyed(MSGTouchesLockProvider* provider) override { delLockProvider(provider); }
    bool isHeldBy(const MSGTouchesLockProvider& provider) const;

    MainSessionGui& gui_;
    bool mainGuiLocked_ = false;
    std::vector<MSGTouchesLockProvider*> providers_;
    TrackedLocker reasons_, keyboardLocker_;
};
