// Built as C++17: the protocol library's constructors are no longer valid in C++20.
#include "tools/game-server/WebSocketPeer.h"

#include <websocketpp/config/core.hpp>
#include <websocketpp/server.hpp>

namespace gameserver {

struct WebSocketPeer::Protocol {
    websocketpp::server<websocketpp::config::core> endpoint;
    websocketpp::server<websocketpp::config::core>::connection_ptr connection;
};

WebSocketPeer::WebSocketPeer(Write write, Receive receive) : protocol_(std::make_unique<Protocol>()) {
    auto& endpoint = protocol_->endpoint;
    endpoint.clear_access_channels(websocketpp::log::alevel::all);
    endpoint.clear_error_channels(websocketpp::log::elevel::all);
    endpoint.set_message_handler([receive](auto, auto message) { receive(message->get_payload()); });

    protocol_->connection = endpoint.get_connection();
    protocol_->connection->set_write_handler([write](auto, const char* bytes, size_t size) {
        const bool good = write(std::string_view(bytes, size));
        return good ? std::error_code() : make_error_code(websocketpp::transport::error::pass_through);
    });
    protocol_->connection->start();
}

WebSocketPeer::~WebSocketPeer() {
    protocol_->connection->eof();
}

bool WebSocketPeer::read(std::string_view bytes) {
    protocol_->connection->read_all(bytes.data(), bytes.size());
    return protocol_->connection->get_state() != websocketpp::session::state::closed;
}

void WebSocketPeer::send(const std::string& message) {
    protocol_->connection->send(message, websocketpp::frame::opcode::binary);
}

void WebSocketPeer::close(int code) {
    std::error_code ignored;
    protocol_->connection->close(static_cast<websocketpp::close::status::value>(code), "", ignored);
}

} // namespace gameserver
