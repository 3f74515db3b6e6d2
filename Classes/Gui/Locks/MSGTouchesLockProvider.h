#pragma once

class MSGTouchesLockProvider;

class MSGTouchesLockProviderListener {
public:
    virtual void onLockAdded(int amount) {}
    virtual void onLockDeleted(int amount) {}
    virtual void onLockProviderDestroyed(MSGTouchesLockProvider* provider) {}

protected:
    ~MSGTouchesLockProviderListener() = default;
};

// Whatever may lock the whole HUD against touches and the back key. Its locks are counted, and go when it goes.
// It joins the HUD that exists when it is made; without one its locks only count.
class MSGTouchesLockProvider {
public:
    MSGTouchesLockProvider();
    MSGTouchesLockProvider(const MSGTouchesLockProvider&) = delete;
    MSGTouchesLockProvider& operator=(const MSGTouchesLockProvider&) = delete;
    virtual ~MSGTouchesLockProvider();

    void lockMainGui();
    // Nothing where this provider holds no lock.
    void unlockMainGui();
    int getLockingAmount() const { return lockingAmount_; }

    void setTouchLockPrivderListener(MSGTouchesLockProviderListener* listener) { lockListener_ = listener; }

private:
    int lockingAmount_ = 0;
    MSGTouchesLockProviderListener* lockListener_ = nullptr;
};
