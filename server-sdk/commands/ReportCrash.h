#pragma once

#include "server-sdk/commands/BaseCommand.h"
#include "server-sdk/commands/CrashReportData.h"

#include <memory>
#include <string>

namespace VXN::Commands {

// Reports a crash: create its data, fill it, and send the command once.
class ReportCrash : public BaseCommand {
public:
    explicit ReportCrash(Object* parent = nullptr) : BaseCommand(parent, "report-crash", false) {}

    // Valid until the command is sent.
    CrashReportData* CreateData(const std::string& message, const std::string& domain, int code) {
        crash_ = std::make_unique<CrashReportData>(this, message, domain, code);
        return crash_.get();
    }

    const Json& BuildData() override {
        data_ = crash_ ? crash_->Build() : Json::object();
        crash_.reset();
        return data_;
    }

private:
    std::unique_ptr<CrashReportData> crash_;
};

} // namespace VXN::Commands
