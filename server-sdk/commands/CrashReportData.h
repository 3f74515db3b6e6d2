#pragma once

#include "server-sdk/Json.h"
#include "server-sdk/Object.h"

#include <memory>
#include <string>
#include <vector>

namespace VXN::Context {
class Blob;
}

namespace VXN::Commands {

// What is known about one crash.
class CrashReportData : public Object {
public:
    CrashReportData(const Object* parent, const std::string& message, const std::string& domain, int code);
    ~CrashReportData() override;

    void SetFatal(bool fatal) { report_["fatal"] = fatal; }
    void SetStack(const std::string& stack) { SetText("stack", stack); }
    void SetSource(const std::string& source) { SetText("source", source); }
    // For the caller to fill; it belongs to the report.
    Context::Blob* AddBlob(const char* name, bool compressed, bool cached);

    Json Build() const;

private:
    void SetText(const char* key, const std::string& text);

    Json report_;
    std::vector<std::unique_ptr<Context::Blob>> blobs_;
};

} // namespace VXN::Commands
