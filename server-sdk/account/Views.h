#pragma once

#include "server-sdk/Object.h"
#include "server-sdk/account/IViews.h"

#include <functional>
#include <vector>

namespace VXN::Plugins::SablewrightId {

class Login;
class SuggestProfileHook;

// The account's pages as the game holds them: those of this platform, with the hooks that make them work.
// Goes before the login does.
class Views : public Object, public IViews {
public:
    explicit Views(Login& login);
    ~Views() override;

    void ShowDefault(bool flag) override { platform_->ShowDefault(flag); }
    void ShowLogin(bool flag) override { platform_->ShowLogin(flag); }
    void ShowLogin(const char* errorDomain, std::uint32_t errorCode, bool flag) override { platform_->ShowLogin(errorDomain, errorCode, flag); }
    void ShowProfile(bool flag) override { platform_->ShowProfile(flag); }
    void ShowVerify(const char* text, bool flag) override { platform_->ShowVerify(text, flag); }
    void ShowFaq(bool flag) override { platform_->ShowFaq(flag); }
    void RegisterHook(const std::string& name, std::unique_ptr<JavascriptHook> hook) override;
    Utils::Dispatcher<bool>& GetOnOpenStateChangeDispatcher() override { return platform_->GetOnOpenStateChangeDispatcher(); }

    // For the support page; without them its texts are empty.
    void SetSupportUrlProvider(std::function<std::string()> provider) { supportUrl_ = std::move(provider); }
    void SetSupportInfoProvider(std::function<std::string()> provider) { supportInfo_ = std::move(provider); }

private:
    void RegisterDefaultHooks(Login& login);
    void RegisterStateListeners(Login& login);

    std::function<std::string()> supportUrl_, supportInfo_;
    std::unique_ptr<IViews> platform_; // owns the hooks
    SuggestProfileHook* suggestions_ = nullptr;
    std::vector<std::shared_ptr<void>> registrations_;
};

} // namespace VXN::Plugins::SablewrightId
