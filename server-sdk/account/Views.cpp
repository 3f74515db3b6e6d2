#include "server-sdk/account/Views.h"

#include "server-sdk/account/AndroidViews.h"
#include "server-sdk/account/Login.h"

namespace VXN::Plugins::SablewrightId {

Views::Views(Login& login) : Object(&login), platform_(std::make_unique<AndroidViews>(login)) {
    RegisterDefaultHooks(login);
    RegisterStateListeners(login);
}

Views::~Views() = default;

void Views::RegisterHook(const std::string& name, std::unique_ptr<JavascriptHook> hook) {
    platform_->RegisterHook(name, std::move(hook));
}

void Views::RegisterDefaultHooks(Login&) {}
void Views::RegisterStateListeners(Login&) {}

} // namespace VXN::Plugins::SablewrightId
