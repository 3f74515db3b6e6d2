#pragma once

#include "server-sdk/Json.h"
#include "server-sdk/Object.h"
#include "server-sdk/context/Error.h"

#include <atomic>
#include <functional>
#include <string>
#include <vector>

namespace VXN::Utils {

class RequestBuilder;
class RequestBuildersHolder;
class RequestData;
class RequestSender;

// Keeps what has not reached the server yet across restarts, and sends it before the next session opens.
//
// The store is a row of batches, each under a key of its own. A batch that was on its way stays exactly as it was sent,
// request number included: if the server has already seen it, it answers from memory instead of counting it twice.
class StateSaver : public Object {
public:
    enum class SaveType { Immediate = 0, Deferred = 1 };
    enum class RestoreJob { Done = 0, Retry = 1 };
    static constexpr float DefaultRetryDelay = 120;
    using OnFailCallback = std::function<RestoreJob(RequestBuilder*, Context::Error::Code, const std::string& domain)>;

    StateSaver(RequestSender* sender, RequestBuildersHolder* holder);

    // Deferred saves wait for the next update and may be asked for on any thread.
    void Save(SaveType type);
    void SaveImmediate();
    void OnUpdate(float seconds);

    // Sends what an earlier run left, one batch after the other, then calls the continuation.
    void Restore(std::function<void()> continuation);
    // Called when a restored batch was delivered, or given up.
    const std::function<void()>& GetCallback() const { return callback_; }
    // Decides what becomes of a restored batch that failed. Without it, one that never reached the server is kept.
    void SetOnFailCallback(OnFailCallback callback) { onFailCallback_ = std::move(callback); }
    const OnFailCallback& GetOnFailCallback() const { return onFailCallback_; }
    // The batch stays in the store for the next Restore; nothing is saved over it until then.
    void Postpone() { postponed_ = true; }
    bool HasPostponed() const { return postponed_; }

    // Forgets everything but serialisable commands; those too when the flag is set.
    void Clear() override;
    void ClearState();
    void SetClearSerializableCommands(bool clear) { clearSerializable_ = clear; }
    // Serialisable commands of a batch that failed for good go again after the next restart.
    void Keep(RequestData& data);

private:
    struct Command {
        std::string name; // "sc#" before those of serialisable commands
        Json data;
    };
    struct Batch;

    std::vector<Batch> Collect() const;
    void Store(const std::vector<Batch>& batches);
    bool RestoreStateChunk(const std::string& key);
    void RestoreNext();

    RequestSender* sender_;
    RequestBuildersHolder* holder_;
    std::vector<Command> kept_;
    std::function<void()> callback_;
    OnFailCallback onFailCallback_;
    std::string restoring_; // key of the batch that is being sent again
    int nextChunk_ = 0;
    std::atomic<bool> saveRequested_ = false;
    bool clearSerializable_ = false;
    bool postponed_ = false;
};

} // namespace VXN::Utils
