#pragma once

#include "adsystem/Request.h"

namespace adsystem {

// A way to one server that has several addresses. Copies are the same connection.
class Connection {
public:
    Connection();
    explicit Connection(engine::java::Object object);
    explicit Connection(std::string_view name);
    explicit Connection(const std::vector<std::string>& addresses);
    Connection(std::string_view name, const std::vector<std::string>& addresses);

    Request MakeRequest(const Request::Data& data);
    Request StartRequestWithListener(const Request::Data& data, const Request::Listener* listener);
    // Both wait for the answer.
    std::string SyncRequest(const Request::Data& data);
    Request::Response SyncRequestWithoutValidation(const Request::Data& data);

    // The text of an answer that really comes from the server, else nothing.
    std::string Validate(const Request::Response& response) const;
    std::string GetHash(std::string_view text) const;
    void SetRetryCount(unsigned int count);

    jobject get() const { return object_.get(); }

private:
    engine::java::Object object_;
};

} // namespace adsystem
