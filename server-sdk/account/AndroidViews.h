#pragma once

#include "server-sdk/account/IViews.h"
#include "server-sdk/account/JavascriptHook.h"

#include <functional>
#include <map>
#include <optional>

namespace VXN::Plugins::SablewrightId {

class Login;

// The pages as the app's Java class shows them. Java talks to the newest of these.
class AndroidViews : public JavascriptHookCallback, public IViews {
public:
    explicit AndroidViews(Login& login);
    ~AndroidViews() override;

    void ShowDefault(bool flag) override;
    void ShowLogin(bool flag) override { ShowView("login", std::nullopt, flag); }
    void ShowLogin(const char* errorDomain, std::uint32_t errorCode, bool flag) override;
    void ShowProfile(bool flag) override { ShowView("profile", std::nullopt, flag); }
    void ShowVerify(const char* text, bool flag) override;
    void ShowFaq(bool flag) override { ShowView("faq", std::nullopt, flag); }
    void RegisterHook(const std::string& name, std::unique_ptr<JavascriptHook> hook) override;
    Utils::Dispatcher<bool>& GetOnOpenStateChangeDispatcher() override { return onOpenStateChange_; }

    void JavascriptReply(const std::string& callbackId, const Json& data) override;
    void JavascriptReplyError(const std::string& callbackId, const Json& error) override;
    void JavascriptFinish(const std::string& callbackId) override;

    // --- For Java, on any thread. Without views nothing happens.
    static void RequestDefault(bool flag);
    // False where there is no such hook.
    static bool Invoke(const std::string& hook, const std::string& callbackId, const std::string& arguments);
    static void ReportOpenState(bool open);
    // As it was when the page was shown.
    static std::optional<std::string> GetPageLanguage();

private:
    void ShowView(const char* page, const std::optional<std::string>& query, bool flag);
    void NoteLanguage();
    // Only if these are still the views then.
    void Post(std::function<void()> function);

    Login& login_;
    Utils::Dispatcher<bool> onOpenStateChange_;
    std::map<std::string, std::unique_ptr<JavascriptHook>> hooks_;
    std::string language_;
    bool open_ = false;
};

} // namespace VXN::Plugins::SablewrightId
