#pragma once

#include "corvel/value/BValue.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

namespace VXN {
class Object;
}
namespace VXN::Commands {
class BaseCommand;
}
namespace VXN::Context {
class Error;
}
namespace VXN::Utils {
class ResponseData;
}

class VXNCmd;

class VXNCmdListener {
public:
    virtual ~VXNCmdListener() = default;

    // The server carried the command out, or refused it.
    virtual void onCmdPrototypeLogicSeccess(VXNCmd& command, int id) {}
    virtual void onCmdPrototypeLogicFail(VXNCmd& command, int id) = 0;
    // There was no answer. Comes from inside the SDK.
    virtual void onCommandExecuteFail(VXNCmd& command, const BValue& response, const VXN::Context::Error& error) = 0;
};

// One of the game's own commands to the server. It can be on its way many times at once: every sending has a
// number, which the answer repeats. Answers are heard on the main thread, a frame after the SDK has them.
class VXNCmd {
public:
    using Answer = std::function<void(const BValue& request, const BValue& response)>;

    struct sPrototype {
        int id = 0;
        BValue requestData, responseData;
        bool forced = false;
        Answer onSuccess, onFail;
    };
    struct sResponseData {
        int id = 0;
        bool ret = false; // the server's verdict
        BValue data;
    };

    // The object is any of the SDK's. While a command is on its way the SDK holds on to it: let that rest before this goes.
    static std::unique_ptr<VXNCmd> create(VXN::Object* sdk, const std::string& name, VXNCmdListener* listener);
    VXNCmd();
    virtual ~VXNCmd();
    VXNCmd(const VXNCmd&) = delete;
    VXNCmd& operator=(const VXNCmd&) = delete;

    bool init(VXN::Object* sdk, const std::string& name, VXNCmdListener* listener);

    // Forced commands leave at once, others with the next batch. A command that never reached the server gives
    // onFail an "error"; with "refused" beside it the server wanted no part of this very command.
    bool sendCommand(const BValue& parameters, bool forced, Answer onSuccess, Answer onFail);
    // Nobody hears of those on their way any more.
    void deactivateActivePrototypes() { prototypes_.clear(); }

    std::string getName() const;
    VXN::Commands::BaseCommand* getRealCommand() const { return realCommand_.get(); }
    const sPrototype* getPrototype(int id) const;
    BValue getRequestData(int id) const { return getPrototype(id) ? getPrototype(id)->requestData : BValue::Null; }
    BValue getResponceData(int id) const { return getPrototype(id) ? getPrototype(id)->responseData : BValue::Null; }

    // Later, and only if the command is still there.
    void runOnMainThread(std::function<void()> function);

protected:
    virtual void onRealCmdCreated(VXN::Commands::BaseCommand* command) {}
    virtual bool sendPrototype(const sPrototype& prototype);
    virtual void processResponse(const BValue& response, sResponseData& data);
    // The number of the sending that a failed batch carried.
    virtual int takeFailedId(const VXN::Utils::ResponseData& response);

    void onCmdSuccess(const VXN::Utils::ResponseData& response);
    void onCmdFail(const VXN::Utils::ResponseData& response, const VXN::Context::Error& error);

private:
    void handleAnswer(const BValue& response);

    std::unique_ptr<VXN::Commands::BaseCommand> realCommand_;
    std::map<int, sPrototype> prototypes_;
    VXNCmdListener* listener_ = nullptr;
    int lastId_ = 0;
    std::shared_ptr<VXNCmd*> alive_; // what waits for the main thread asks this first
};
