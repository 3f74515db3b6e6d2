#pragma once

#include "Classes/Server/VXNCmd.h"

#include <deque>

class VXNCmdsManagerListener {
public:
    virtual ~VXNCmdsManagerListener() = default;

    // The request is the empty value where the command never reached the server.
    virtual void onCmdFail(const std::string& command, const BValue& request, const BValue& response) = 0;
    // A batch is about to leave: whatever else waits may join it now.
    virtual void onBeforeSendCommandToServer() = 0;
};

// All of the game's own commands. They wait here while the game has sending switched off, and while the session
// reopens: the SDK would drop them.
class VXNCmdsManager : private VXNCmdListener {
public:
    using Answer = VXNCmd::Answer;

    VXNCmdsManager();
    ~VXNCmdsManager() override;

    void init(VXN::Object* sdk);
    void setVXNCmdsManagerListener(VXNCmdsManagerListener* listener) { listener_ = listener; }

    // With the next batch.
    void sendCommand(const std::string& name, const BValue& parameters, Answer onSuccess = {}, Answer onFail = {});
    // At once, and with everything else that waits.
    void sendForcedCommand(const std::string& name, const BValue& parameters, Answer onSuccess = {}, Answer onFail = {});
    // At once, even while sending is off, and without the rest.
    void sendSingleForcedCommand(const std::string& name, const BValue& parameters, Answer onSuccess = {}, Answer onFail = {});

    // Without a session. What the function sends stays on the device, for the next session or the next start.
    void keepOnDevice(const std::function<void()>& sendAll);

    void setupEnableSendCommnads(bool enabled);
    // Whether a command sent now would leave.
    bool isSendingPossible() const { return keeping_ || (sendEnabled_ && isSessionOpen()); }
    // Drops what waits and forgets what is on its way.
    void deactivateActiveCommands();
    void removeCmds();
    VXNCmd* getCommand(const std::string& name) const;

private:
    struct sCachedCommand {
        std::string name;
        BValue parameters;
        Answer onSuccess, onFail;
    };
    using Held = std::deque<sCachedCommand>;

    void onCmdPrototypeLogicFail(VXNCmd& command, int id) override;
    void onCommandExecuteFail(VXNCmd& command, const BValue& response, const VXN::Context::Error& error) override;

    bool isSessionOpen() const;
    void updateCustomRefreshTimer(float seconds);
    void sendHeld(Held& held, bool forced);
    void sendRefresh();
    void send(const sCachedCommand& command, bool forced);

    VXN::Object* sdk_ = nullptr;
    std::map<std::string, std::unique_ptr<VXNCmd>> commands_;
    Held held_, heldForced_;
    bool sendEnabled_ = false, keeping_ = false;
    float refreshCountdown_ = 0;
    VXNCmdsManagerListener* listener_ = nullptr;
};
