#pragma once

#include "adsystem/Communicator.h"
#include "adsystem/Session.h"

namespace adsystem {

// A module of our own, which the SDK's Java side drives: it asks for what to send and hands over what came back.
// Overriders call Release() first in their destructors, see Listener.
class Module : public Listener {
public:
    Module(const Communicator& communicator, std::string_view name);
    virtual ~Module() { Release(); }

    void PostInit();
    Communicator GetCommunicator() const;
    Connection GetConnection() const;
    Session OpenSession() const;
    bool IsTestMode() const;

    virtual void Start() {}
    // What is added to the query is sent.
    virtual void BuildRefreshQuery(int request, JSONObject query, bool flag) {}
    virtual void Refresh(int request, JSONObject received) {}
    virtual void RefreshFromCache(JSONObject cached, int64_t first, int64_t second) {}
    virtual void RefreshFailed(int request) {}
    virtual void OnLanguageChanged(const std::string& language) {}

private:
    engine::java::Object peer() const { return twin(this, "Module"); }
};

} // namespace adsystem
