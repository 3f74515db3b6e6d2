#pragma once

#include "server-sdk/Object.h"

#include <cstdint>
#include <string>

namespace VXN::Context {

// The content packs that the server offers.
class DLC : public Object {
public:
    void Init() {}

    const std::string& GetContentIdentifier() const { return contentIdentifier_; }
    // A download's progress, from any thread.
    void OnRegisterProgress(std::int32_t download, std::int64_t downloaded, std::int64_t total) {}

private:
    std::string contentIdentifier_;
};

} // namespace VXN::Context
