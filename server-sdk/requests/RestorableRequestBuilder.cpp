#include "server-sdk/requests/RestorableRequestBuilder.h"

namespace VXN::Utils {

RequestData* RestorableRequestBuilder::Build(RequestSender* sender) {
    RequestData* request = RequestBuilder::Build(sender);
    request->GetCCData() = MemberOf(saved_, "ccd");

    Json& body = request->GetData();
    Json& data = body["data"];
    body["cmd"] = MemberOf(saved_, "cmd");
    data["pid"] = MemberOf(saved_, "pid");
    data["ccd"] = request->GetCCData();
    if (saved_.contains("sess")) data["sess"] = saved_["sess"];
    if (!MemberOf(saved_, "blobs").empty()) data["blobs"] = saved_["blobs"];
    // The number under which the server may already know this batch.
    if (saved_.contains("ri")) data["ri"] = saved_["ri"];
    // There may be no player, session or number yet.
    for (const char* key : {"pid", "sess", "ri"})
        if (const Json& value = MemberOf(data, key); value.empty() || value == "" || value == 0) data.erase(key);
    return request;
}

} // namespace VXN::Utils
