/*
 * Declares a handle on a Java session and the listener that can be set on it. The listener's
 * methods are empty, so a subclass overrides just those it needs.
 */
#pragma once

#include "adsystem/Connection.h"

namespace adsystem {

// Requests that come back with whatever the caller gave them. Copies are the same session.
class Session {
public:
    class Listener;

    // Holds no Java object, so Valid() is false until a real session is assigned.
    Session() = default;
    explicit Session(engine::java::Object object);
    explicit Session(const Connection& connection);

    bool Valid() const { return static_cast<bool>(object_); }
    void SetListener(const Listener* listener);
    void SetRetryCount(unsigned int count);
    void Request(const adsystem::Request::Data& data, void* callerData);
    void Cancel();

private:
    engine::java::Object object_;
};

class Session::Listener : public virtual adsystem::Listener {
public:
    Listener();
    // Called here, while this class's part of the object still exists; by the time the base
    // destructor runs, that part is gone.
    virtual ~Listener() { Release(); }

    virtual void OnSessionUpdated(const std::string& text, void* callerData) {}
    virtual void OnSessionFailed(const std::string& text, void* callerData) {}
    virtual void OnSessionCanceled(void* callerData) {}
};

} // namespace adsystem
