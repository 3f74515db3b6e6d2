#pragma once

#include "server-sdk/commands/BaseCommand.h"

#include <memory>
#include <vector>

namespace VXN::Context {
class Blob;
}

namespace VXN::Commands {

// Sends logs, each as a blob, and with them the SDK's own state where the settings allow it.
class ReportLogs : public BaseCommand {
public:
    explicit ReportLogs(Object* parent = nullptr);
    ~ReportLogs() override;

    // For the caller to fill; it leaves with the next report.
    Context::Blob* CreateBlob(const char* name, bool compressed, bool cached);

    bool Send(bool force) override { return Send(nullptr, nullptr, force); }
    bool Send(const Json& data, bool force) override { return Send(data, nullptr, force); }
    bool Send(void* userData, bool force) override { return Send(nullptr, userData, force); }
    // With the SDK's state it leaves only after the connection has been measured; the result is then false.
    bool Send(const Json& data, void* userData, bool force) override;

    const Json& BuildData() override;

private:
    Json Diagnostics() const;

    std::vector<std::unique_ptr<Context::Blob>> blobs_;
};

} // namespace VXN::Commands
