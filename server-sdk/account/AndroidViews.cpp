#include "server-sdk/account/AndroidViews.h"

#include "engine/host/JavaMachine.h"
#include "server-sdk/account/Login.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/formats/Text.h"

#include <mutex>

namespace java = engine::java;

namespace VXN::Plugins::SablewrightId {

namespace {

constexpr const char* Pages = "com/sablewright/vxn/SablewrightIdViews";

std::mutex currentLock; // also for what Java reads of the views: hooks, language and whether they are open
AndroidViews* current = nullptr;

} // namespace

AndroidViews::AndroidViews(Login& login) : login_(login), language_(login.GetSettings()->GetGameLanguage()) {
    const std::lock_guard guard(currentLock);
    current = this;
}

AndroidViews::~AndroidViews() {
    {
        const std::lock_guard guard(currentLock);
        if (current == this) current = nullptr;
    }
    hooks_.clear(); // the calls that they hold still answer through here
}

void AndroidViews::RegisterHook(const std::string& name, std::unique_ptr<JavascriptHook> hook) {
    const std::lock_guard guard(currentLock);
    hooks_.try_emplace(name, std::move(hook));
}

// --- To Java

void AndroidViews::ShowDefault(bool flag) {
    ShowView(login_.IsLoggedIn() ? "profile" : "login", std::nullopt, flag);
}

void AndroidViews::ShowLogin(const char* errorDomain, std::uint32_t errorCode, bool flag) {
    ShowView("login", "errorDomain=" + uriEncodeComponent(errorDomain ? errorDomain : "") + "&errorCode=" + std::to_string(errorCode), flag);
}

void AndroidViews::ShowView(const char* page, const std::optional<std::string>& query, bool flag) {
    constexpr const char* signature = "(Ljava/lang/String;Ljava/lang/String;Z)V";
    NoteLanguage();
    if (query) java::call(Pages, "showView", signature, page, *query, flag);
    else java::call(Pages, "showView", signature, page, nullptr, flag);
}

void AndroidViews::ShowVerify(const char* text, bool flag) {
    NoteLanguage();
    java::call(Pages, "showVerify", "(Ljava/lang/String;Z)V", text ? text : "", flag);
}

void AndroidViews::NoteLanguage() {
    const std::lock_guard guard(currentLock);
    language_ = login_.GetSettings()->GetGameLanguage();
}

void AndroidViews::JavascriptReply(const std::string& callbackId, const Json& data) {
    java::call(Pages, "javascriptReply", "(Ljava/lang/String;Ljava/lang/String;)V", callbackId, ToText(data));
}

void AndroidViews::JavascriptReplyError(const std::string& callbackId, const Json& error) {
    java::call(Pages, "javascriptReplyError", "(Ljava/lang/String;Ljava/lang/String;)V", callbackId, ToText(error));
}

void AndroidViews::JavascriptFinish(const std::string& callbackId) {
    java::call(Pages, "javascriptFinish", "(Ljava/lang/String;)V", callbackId);
}

// --- From Java

void AndroidViews::Post(std::function<void()> function) {
    login_.RunOnMainThread([this, function = std::move(function)](Object*) {
        if (current == this) function();
    });
}

void AndroidViews::RequestDefault(bool flag) {
    const std::lock_guard guard(currentLock);
    if (current) current->Post([flag] { current->ShowDefault(flag); });
}

bool AndroidViews::Invoke(const std::string& hook, const std::string& callbackId, const std::string& arguments) {
    const std::lock_guard guard(currentLock);
    if (!current || !current->hooks_.contains(hook)) return false;
    current->Post([=] { current->hooks_.at(hook)->Call(std::make_unique<JavascriptHookInvocation>(arguments, *current, callbackId)); });
    return true;
}

void AndroidViews::ReportOpenState(bool open) {
    const std::lock_guard guard(currentLock);
    if (current && std::exchange(current->open_, open) != open) current->Post([open] { current->onOpenStateChange_.Invoke(open); });
}

std::optional<std::string> AndroidViews::GetPageLanguage() {
    const std::lock_guard guard(currentLock);
    return current ? std::optional(current->language_) : std::nullopt;
}

} // namespace VXN::Plugins::SablewrightId

using VXN::Plugins::SablewrightId::AndroidViews;

extern "C" {

// Java's methods are looked up when they are called.
JNIEXPORT void JNICALL Java_com_sablewright_vxn_SablewrightIdViews_nativeInit(JNIEnv*, jclass) {}

JNIEXPORT void JNICALL Java_com_sablewright_vxn_SablewrightIdViews_nativeShowDefault(JNIEnv*, jclass, jboolean flag) {
    AndroidViews::RequestDefault(flag != JNI_FALSE);
}

JNIEXPORT jboolean JNICALL Java_com_sablewright_vxn_SablewrightIdViews_nativeInvoke(JNIEnv*, jclass, jstring hook, jstring callbackId, jstring arguments) {
    return AndroidViews::Invoke(java::text(hook), java::text(callbackId), java::text(arguments));
}

JNIEXPORT jstring JNICALL Java_com_sablewright_vxn_SablewrightIdViews_nativeGetGameLanguage(JNIEnv* environment, jclass) {
    const std::optional<std::string> language = AndroidViews::GetPageLanguage();
    return language ? environment->NewStringUTF(language->c_str()) : nullptr;
}

JNIEXPORT void JNICALL Java_com_sablewright_vxn_SablewrightIdViews_nativeReportOpenState(JNIEnv*, jclass, jboolean open) {
    AndroidViews::ReportOpenState(open != JNI_FALSE);
}
}
