#pragma once

#include <openssl/ssl.h>

#include <memory>
#include <string>

namespace gameserver {

// A certificate for this machine's loopback address, made afresh. Clients trust it by its text, as their own authority.
class Certificate {
public:
    Certificate();

    SSL_CTX* context() const { return context_.get(); }
    const std::string& pem() const { return pem_; }

private:
    std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context_;
    std::string pem_;
};

} // namespace gameserver
