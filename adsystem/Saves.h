#pragma once

#include "adsystem/JavaPeer.h"
#include "adsystem/Listener.h"

namespace adsystem {

enum ESaveState : int {};

class ISaves : public virtual Listener {
public:
    ISaves();
    virtual ~ISaves() { Release(); }

    virtual void OnSavesModuleReady() {}
    virtual void OnPlayerConnect(const std::string& playerId) {}
    virtual void OnPlayerDisconnect() {}
    virtual void OnSavesConnectionError() {}
    virtual void OnPlayerConnectionError() {}
    virtual void OnSavesConflict(int conflict, const Bytes& data, int number, const std::string& text) {}
    virtual void OnSavesStateChange(ESaveState state) {}
};

// One saved game for each player, kept by the SDK's server.
class Saves : public ListenedModule {
public:
    Saves(const Communicator& communicator, const ISaves* listener) : ListenedModule("Saves", communicator, listener) {}

    bool IsPlayerSet() const;
    bool IsConflictPending() const;
    bool IsSavePending() const;
    void SetPlayerId(std::string_view playerId);
    void UnsetPlayerId();

    Bytes Read() const;
    void Write(const Bytes& data);
    void ResolveConflict(int conflict, const Bytes& data, bool first, bool second);
    void Flush();

    // Fills the buffer with as many whole characters as fit and answers the length of the whole id.
    int GetDeviceId(char* buffer, int size) const;
    int64_t GetTimestamp() const;
    int64_t GetLastResponseTimestamp() const;
    int64_t GetServerTime() const;
};

} // namespace adsystem
