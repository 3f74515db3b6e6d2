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
// The store is a row of batches. A single one lies under "VXN::STATE", several under "VXN::STATE::0", "::1" and so on;
// each is the Base64 text of a JSON object. The application may be killed between any two writes, so the row is
// written from the front, and a batch found twice in succession counts once.
// A batch that was on its way stays exactly as it was sent, request number included: if the server has seen it,
// it answers from memory instead of counting it twice.
// A restored batch leaves the store with the server's verdict on it, not because something went wrong.
class StateSaver : public Object {
public:
    enum class SaveType { Immediate = 0, Deferred = 1 };
    enum class RestoreJob { Done = 0, Retry = 1 };
    static constexpr float DefaultRetryDelay = 120;
    static constexpr int MaximumTries = 3;
    using OnFailCallback = std::function<RestoreJob(RequestBuilder*, Context::Error::Code, const std::string& domain)>;

    StateSaver(RequestSender* sender, RequestBuildersHolder* holder);

    // Deferred saves wait for the next update and may be asked for on any thread.
    void Save(SaveType type);
    void SaveImmediate();
    void OnUpdate(float seconds);

    // Sends what an earlier run left, one batch after the other, then calls the continuation.
    // What could not be delivered stays in the store, and nothing is saved over it, until the next Restore.
    void Restore(std::function<void()> continuation);
    bool HasRestorable() const { return !restorable_.empty(); }
    // To be called when a restored batch was delivered, or given up.
    const std::function<void()>& GetCallback() const { return callback_; }
    // A restored batch failed: whether it waits for the next Restore. One that a server that is there never takes
    // is given up after some tries, or it would keep the session from opening for ever.
    bool Postpones(Context::Error::Code code);
    // Decides what becomes of a restored batch that failed, in place of the above.
    void SetOnFailCallback(OnFailCallback callback) { onFailCallback_ = std::move(callback); }
    const OnFailCallback& GetOnFailCallback() const { return onFailCallback_; }

    // Forgets everything but serialisable commands; those too when the flag is set.
    void Clear() override;
    void ClearState() { DoSave({}); }
    void SetClearSerializableCommands(bool clear) { clearSerializable_ = clear; }
    // The batch won't be repeated, and there is no verdict on it. It stays in the store until its senders, who hear of
    // that, had the chance to send it anew; its serialisable commands stay for the next start in any case.
    // A session that stays open needn't reopen for that. The last one follows what the sender still holds.
    void Keep(RequestBuilder& builder, bool sessionEnds = true, bool isLast = false);
    // To be called before the next batch is handed over.
    void ReplaceKept(RequestBuilder& next);

private:
    // One object for each batch that is not answered yet, in the order of sending.
    std::vector<Json> Collect() const;
    std::vector<Json> Describe(RequestBuilder& builder, bool onlySerializable) const;
    void DoSave(const std::vector<Json>& batches);
    void Write(const std::string& key, std::string& stored, const std::string& text);
    void Load();
    std::vector<Json> Stored() const;
    void AddPlayerAndSession(Json& batch) const;
    void RestoreNext();
    void SendRestored(Json batch);

    RequestSender* sender_;
    RequestBuildersHolder* holder_;
    std::string storedState_;              // what lies under the plain key
    std::vector<std::string> storedChunks_; // and under the numbered ones
    std::vector<Json> restorable_;
    std::vector<Json> kept_, keptLast_;    // before and after what the sender holds
    mutable Json lastSession_ = Json::object(); // "pid" and "sess" of the last batch that had both
    bool reopened_ = false; // since the last session ended that they were kept from
    bool probing_ = false;  // for the server itself, not for what becomes of a batch
    bool serverAnswers_ = false;
    std::shared_ptr<void> registration_;
    std::function<void()> continuation_, callback_;
    OnFailCallback onFailCallback_;
    std::atomic<bool> saveRequested_ = false;
    bool clearSerializable_ = false;
};

} // namespace VXN::Utils
