#pragma once

#include "adsystem/JSONObject.h"
#include "adsystem/Listener.h"

namespace adsystem {

class Connection;

// A request to the SDK's server. Copies are the same request; one that Java didn't make does nothing.
class Request {
public:
    // Both halves of an answer, as the server sent them and Connection::Validate() takes them.
    using Response = std::pair<std::string, std::string>;
    enum ECode : int {};

    class Data;
    class Listener;

    Request() = default;
    explicit Request(engine::java::Object object);
    Request(const Data& data, const Connection& connection);

    bool Valid() const { return static_cast<bool>(object_); }
    void SetListener(const Listener* listener);
    void SetRetryCount(unsigned int count);

    void Start();
    void Cancel();
    // Both wait for the answer.
    std::string Sync();
    Response SyncWithoutValidation();

    static Response response(const engine::java::Object& pair);

private:
    engine::java::Object object_;
};

// What a request says: JSON, which the SDK may complete with what it always sends, or a text as it is.
class Request::Data {
public:
    Data();
    Data(const JSONObject& data, bool addDefaults);
    explicit Data(std::string_view rawData);

    void SetData(const JSONObject& data);
    void SetRawData(std::string_view rawData);
    void SetAddDefaults(bool addDefaults);
    std::string Build() const;

    jobject get() const { return object_.get(); }

private:
    engine::java::Object object_;
};

class Request::Listener : public virtual adsystem::Listener {
public:
    Listener();
    virtual ~Listener() { Release(); }

    virtual void OnRequestCanceled() {}
    // The SDK always gives a code and calls the second.
    virtual void OnRequestFailed(const std::string& message) {}
    virtual void OnRequestFailed(const std::string& message, ECode code) {}
    // Whether the response is to be checked.
    virtual bool OnResponseReceived(Response response) { return true; }
    virtual void OnResponseValidationFailed(Response response) {}
    virtual void OnResponseValidated(const std::string& text) {}

private:
    // As Java calls them.
    void failed(ECode code, const std::string& message) { OnRequestFailed(message, code); }
    bool received(const std::string& first, const std::string& second) { return OnResponseReceived({first, second}); }
    void refused(const std::string& first, const std::string& second) { OnResponseValidationFailed({first, second}); }
};

} // namespace adsystem
