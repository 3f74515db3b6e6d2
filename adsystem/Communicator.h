/*
 * Pairs the SDK's connection with the interface through which it reports. An ICommunicator is
 * handed over at construction or by SetListener, and Start sets the connection going.
 */
#pragma once

#include "adsystem/JavaPeer.h"
#include "adsystem/Listener.h"

namespace adsystem {

class ICommunicator : public virtual Listener {
public:
    ICommunicator();
    // Called here because the virtual base Listener is destroyed only after this part is gone.
    virtual ~ICommunicator() { Release(); }

    virtual void OnCommunicatorResponseReceived() {}
    virtual void OnCommunicatorResponseReceiveFailed() {}
    virtual void OnCommunicatorDeviceIdLoaded() {}
};

// The SDK's connection. All modules are created on one, and work once it has started.
class Communicator : public JavaPeer {
public:
    // Holds no Java object. Until another Communicator is assigned, Valid is false and calls
    // through the peer do nothing or give a default value.
    Communicator() = default;
    Communicator(const ICommunicator* listener, const Parameters& parameters);
    // One that Java made.
    explicit Communicator(const java::Object& object);

    bool Valid() const { return get() != nullptr; }
    void Start();
    void SetListener(const ICommunicator* listener);
    void SetLanguage(std::string_view language);

    bool IsTestMode() const;
    bool IsConnected() const;
    int64_t GetTimeStamp() const;
    int64_t GetServerTime() const;
    std::string GetDeviceID() const;
    std::string GetLastResponse() const;

    std::vector<std::string> GetSablewrightGamesTriedOnDevice() const;
    bool WasSablewrightGameTriedOnDevice(std::string_view game) const;

    void ReportError(std::string_view message, bool flag);
};

} // namespace adsystem
