// Built as C++17: the protocol library's constructors are no longer valid in C++20.
#include "server-sdk/network/WebSocketClient.h"

#include <websocketpp/client.hpp>
#include <websocketpp/config/core_client.hpp>

namespace VXN::Utils {

using State = websocketpp::session::state::value;

struct WebSocketClient::Protocol {
    websocketpp::client<websocketpp::config::core_client> endpoint;
    websocketpp::client<websocketpp::config::core_client>::connection_ptr connection; // none for a bad address
};

WebSocketClient::WebSocketClient(const std::string& address, Listener listener)
    : protocol_(std::make_unique<Protocol>()) {
    auto& endpoint = protocol_->endpoint;
    endpoint.clear_access_channels(websocketpp::log::alevel::all);
    endpoint.clear_error_channels(websocketpp::log::elevel::all);
    endpoint.set_secure(true); // the stream takes care of it
    endpoint.set_open_handler([open = listener.open](auto) { open(); });
    endpoint.set_message_handler([receive = listener.receive](auto, auto message) { receive(message->get_payload()); });
    endpoint.set_write_handler([write = listener.write](auto, const char* bytes, size_t size) {
        write(std::string_view(bytes, size));
        return std::error_code();
    });

    std::error_code error;
    protocol_->connection = endpoint.get_connection(address, error);
    if (protocol_->connection) endpoint.connect(protocol_->connection);
}

WebSocketClient::~WebSocketClient() {
    End();
}

void WebSocketClient::Read(std::string_view bytes) {
    if (protocol_->connection) protocol_->connection->read_all(bytes.data(), bytes.size());
}

void WebSocketClient::End() {
    if (!HasEnded()) protocol_->connection->eof();
}

bool WebSocketClient::IsOpen() const {
    return protocol_->connection && protocol_->connection->get_state() == State::open;
}

bool WebSocketClient::HasEnded() const {
    return !protocol_->connection || protocol_->connection->get_state() == State::closed;
}

int WebSocketClient::GetCloseCode() const {
    namespace status = websocketpp::close::status;
    const int code = protocol_->connection ? protocol_->connection->get_remote_close_code() : status::no_status;
    return code == status::no_status || code == status::abnormal_close ? 0 : code;
}

bool WebSocketClient::Send(const std::string& message) {
    return IsOpen() && !protocol_->connection->send(message, websocketpp::frame::opcode::binary);
}

void WebSocketClient::Close(int code) {
    std::error_code ignored;
    if (IsOpen()) protocol_->connection->close(static_cast<websocketpp::close::status::value>(code), "", ignored);
}

} // namespace VXN::Utils
