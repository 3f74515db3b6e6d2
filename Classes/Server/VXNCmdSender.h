#pragma once

#include "corvel/value/BValue.h"

#include <functional>
#include <string>

class VXNCmdsManager;

// Base of what sends commands of the game to the server, and hears of them as long as the manager lives.
// Without a manager nothing happens.
class VXNCmdSender {
public:
    using Answer = std::function<void(const BValue& request, const BValue& response)>;

    virtual ~VXNCmdSender() = default;
    void setCmdsManager(VXNCmdsManager* manager) { cmdsManager_ = manager; }

    void sendCommand(const std::string& name, const BValue& parameters, Answer onSuccess = {}, Answer onFail = {});
    void sendForcedCommand(const std::string& name, const BValue& parameters, Answer onSuccess = {}, Answer onFail = {});
    void sendSingleForcedCommand(const std::string& name, const BValue& parameters, Answer onSuccess = {}, Answer onFail = {});

protected:
    VXNCmdsManager* cmdsManager_ = nullptr;
};
