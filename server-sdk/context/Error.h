#pragma once

#include "server-sdk/context/BaseData.h"

#include <string>

namespace VXN::Context {

// A failure: what the server answered, or what went wrong on the way there and back.
class Error : public BaseData {
public:
    // The first block is found by the SDK itself (domain "internal"), the others come from the server ("basic").
    enum class Code {
        None = -1,
        Unknown = 0,
        ValidationDataNull = 1,
        StatusNotDefined = 2,
        DataNotDefined = 3,
        StatusNotRecognized = 4,
        ValidationFailed = 6,
        JsonMalformed = 7,
        Timeout = 8,
        NoInternetConnection = 9,
        CannotConnect = 10,
        UnresolvedHost = 11,
        RequestCanceled = 12,
        WebSocketClosed = 13,
        DecompressionFailed = 14,

        PlayerBanned = 1009,
        ActiveOnOtherDevice = 1010,
        ActiveOtherPlayer = 1011,
    };

    Error(const Object* parent, const Json& serverError);
    Error(const Object* parent, std::string domain, Code code, std::string message, std::string stack = {});
    explicit Error(const Error* other);

    Code GetCode() const { return code_; }
    Code GetErrorCode() const { return code_; }
    const std::string& GetDomain() const { return domain_; }
    const std::string& GetMsg() const { return message_; }
    const std::string& GetStack() const { return stack_; }

    // The session deals with it by failing and reopening.
    bool IsHandledInternally() const;
    // The same request may be sent again.
    bool IsRepeatable() const;
    bool CanBeIgnoredInBackground() const;

    void SetIgnorableInBackground(bool ignorable) { ignorableInBackground_ = ignorable; }
    bool IsIgnorableInBackground() const { return ignorableInBackground_; }

private:
    Code code_ = Code::Unknown;
    std::string message_, stack_, domain_;
    bool ignorableInBackground_ = false;
};

} // namespace VXN::Context
