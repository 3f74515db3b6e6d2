#include "server-sdk/utils/WebSocket.h"

#include "server-sdk/utils/Request.h"

namespace VXN::Utils {

void WebSocket::PostRequest(Request* request) {
    request->GetOnFailDispatcher().Invoke("", Context::Error::Code::NoInternetConnection);
}

} // namespace VXN::Utils
