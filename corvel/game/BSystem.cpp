/*
 * Passes requests to static methods of one Java class and brings its later answers back to
 * listeners. Showing an alert or playing a video first sets reporting_; Java then answers through
 * the two exported functions, which lead to videoEnded and alertAnswered, and tell() calls the
 * listeners under the lock. Answers that arrive before any such request are dropped. The tag of an
 * alert is listed from the request until the answer.
 */
#include "corvel/game/BSystem.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/host/JavaMachine.h"
#include "engine/host/Platform.h"

#include <algorithm>
#include <limits>

namespace java = engine::java;

namespace {
// The class in the slash form that JNI wants. The exported functions below spell the same name
// with underscores, so both must change together.
constexpr const char* device = "corvel/CorvelAndroid";

std::string valueOf(const BSystem::AlertParams& params, const char* key) {
    const auto found = params.find(key);
    return found == params.end() ? std::string() : found->second;
}
} // namespace

BSystem* BSystem::getInstance() {
    static BSystem instance;
    return &instance;
}

// --- Listeners

void BSystem::addBSystemListener(BSystemListener* listener) {
    const std::lock_guard guard(lock_);
    if (std::find(listeners_.begin(), listeners_.end(), listener) == listeners_.end()) listeners_.push_back(listener);
}

// Waits while another thread is inside tell(). A listener may also call this from its own
// callback, because the lock is recursive.
void BSystem::delBSystemListener(BSystemListener* listener) {
    const std::lock_guard guard(lock_);
    std::erase(listeners_, listener);
}

template <class Event> void BSystem::tell(Event&& event) {
    if (!reporting_) return;
    const std::lock_guard guard(lock_);
    // Listeners may add or remove others while they are called, so the loop runs over a copy and
    // looks each one up again. If A removes B during its call, B is skipped; one added meanwhile
    // hears only the next event.
    const std::vector<BSystemListener*> heard = listeners_;
    for (BSystemListener* listener : heard)
        if (std::find(listeners_.begin(), listeners_.end(), listener) != listeners_.end()) event(*listener);
}

void BSystem::videoEnded() {
    tell([](BSystemListener& listener) { listener.onSystemVideoFinished(); });
}

void BSystem::alertAnswered(int tag, int button) {
    if (!reporting_) return;
    {
        // The tag goes before the listeners are told, so that one of them can show an alert with
        // the same tag from its callback.
        const std::lock_guard guard(lock_);
        const auto open = std::find(alerts_.begin(), alerts_.end(), tag);
        if (open != alerts_.end()) alerts_.erase(open);
    }
    tell([=](BSystemListener& listener) { listener.onAlertWindowButtonClicked(tag, button); });
}

// Java finds these two by their names, which spell out package, class and method; a renamed one is
// no longer found.
extern "C" JNIEXPORT void JNICALL Java_corvel_CorvelAndroid_systemVideoEnd(JNIEnv*, jclass) { BSystem::getInstance()->videoEnded(); }
extern "C" JNIEXPORT void JNICALL Java_corvel_CorvelAndroid_alertWindowCallback(JNIEnv*, jclass, jint tag, jint button) {
    BSystem::getInstance()->alertAnswered(tag, button);
}

// --- Folders

std::vector<std::string> nativeEnumerate(const std::string& folder) {
    const auto list = java::call<std::string>(device, "androidEnumFolder", "(Ljava/lang/String;)Ljava/lang/String;", folder);
    std::vector<std::string> names;
    // Each name ends at a newline: "a.png\nmaps/\n" gives "a.png" and "maps/".
    for (size_t begin = 0, end; (end = list.find('\n', begin)) != std::string::npos; begin = end + 1) names.push_back(list.substr(begin, end - begin));
    return names;
}

// Base and folder are joined as they stand, so a slash between them must come from the caller.
// Folder names keep their "/" in the callback. An empty listing answers false, just like one that
// the callback stopped.
bool BSystem::enumerateFolderPlatform(const std::string& base, const std::string& folder, const FolderCallback& callback) {
    const std::string path = base + folder;
    if (!callback || path.empty()) return false;
    bool goesOn = false;
    for (const std::string& name : nativeEnumerate(path)) {
        goesOn = callback(name, name.ends_with('/'));
        if (!goesOn) break;
    }
    return goesOn;
}

// A false from the callback ends only the search path being listed; the next one starts anyway. A
// name that lies in two paths is reported twice.
void BSystem::enumerateFolderBySearchPaths(const std::string& folder, const FolderCallback& callback) {
    for (const std::string& path : engine::Files::get().searchPaths()) enumerateFolder(path, folder, callback);
}

std::string BSystem::getFileExtension(const std::string& path) {
    const size_t dot = path.rfind('.');
    return dot == std::string::npos ? std::string() : path.substr(dot + 1);
}

// --- Alerts and videos

void BSystem::showSystemAlertWindow(const AlertParams& params) {
    // A missing tag counts as 1 and a text that is no number as 0, so of several alerts without a
    // tag only one can be open.
    const int tag = params.contains("tag") ? static_cast<int>(std::strtol(params.at("tag").c_str(), nullptr, 10)) : 1;
    if (isDidPresentedAlertWindowByTag(tag) || !java::findClass(device)) return;
    // Must be set before Java is asked: alertAnswered ignores answers while it is false, and the
    // tag would stay listed as open.
    reporting_ = true;
    {
        const std::lock_guard guard(lock_);
        alerts_.push_back(tag);
    }
    // Java may answer before it returns.
    java::call(device, "showSystemAlertWindow", "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;I)V", valueOf(params, "title"), valueOf(params, "message"), valueOf(params, "btn0"),
               valueOf(params, "btn1"), valueOf(params, "btn2"), tag);
}

bool BSystem::isDidPresentedAlertWindowByTag(int tag) const {
    const std::lock_guard guard(lock_);
    return std::find(alerts_.begin(), alerts_.end(), tag) != alerts_.end();
}

void BSystem::playVideo(const std::string& path, const std::map<std::string, BValue>& params) {
    const auto value = [&](const char* key) { return params.contains(key) ? params.at(key) : BValue(); };
    reporting_ = true;
    java::call(device, "systemVideoPlay", "(Ljava/lang/String;Ljava/lang/String;FF)V", path, value("skip_text").getString(), value("pos_x").getFloat(), value("pos_y").getFloat());
}

// --- The device

std::string BSystem::getSystemValue(eSystemValue value) const {
    const auto ask = [](const char* method) { return java::call<std::string>(device, method, "()Ljava/lang/String;"); };
    switch (value) {
    case SV_DEVICE_ID: return ask("getDeviceID");
    case SV_DEVICE_NAME: return ask("getDeviceName");
    case SV_OS_VERSION: return "Android " + ask("getDeviceOSVersion");
    case SV_OS_NAME_VERSION: return "Android " + ask("getDeviceOSNameVersion");
    case SV_PLATFORM: return "Android";
    case SV_DEVICE_BRAND: return ask("getDeviceBrand");
    }
    return {};
}

void BSystem::copyToClipboard(const BValue& value) { java::call(device, "copyToClipboard", "(Ljava/lang/String;)V", value.getString()); }
bool BSystem::isPhoneDevice() const { return java::call<bool>(device, "androidIsPhoneDevice", "()Z"); }
int BSystem::getSafeInsetTop() const { return java::call<int>(device, "getSafeInsetTop", "()I"); }
int BSystem::getSafeInsetBottom() const { return java::call<int>(device, "getSafeInsetBottom", "()I"); }
int BSystem::getSafeInsetLeft() const { return java::call<int>(device, "getSafeInsetLeft", "()I"); }
int BSystem::getSafeInsetRight() const { return java::call<int>(device, "getSafeInsetRight", "()I"); }

// Asked once and then kept. While the Java class can't be found the result is -1, and the next
// call tries again.
float BSystem::getDiagonalInInches() {
    if (inches_ < 0 && java::findClass(device)) inches_ = java::call<float>(device, "getDiagonalInInches", "()F");
    return inches_;
}

// The size is limited to the range 0 to 4294967295 and travels as the bits of a Java int:
// 3000000000 is sent as -1294967296.
bool BSystem::isEnoughSpace(int64_t size, eSystemDirectory) const {
    // Java reads the 32 bits without a sign.
    const auto bytes = static_cast<uint32_t>(std::clamp<int64_t>(size, 0, std::numeric_limits<uint32_t>::max()));
    return java::call<bool>(device, "systemIsEnoughSpace", "(I)Z", static_cast<int>(bytes));
}

void BSystem::openUrl(const std::string& url) { engine::platform::openUrl(url); }

bool BSystem::systemRatingForceShow() {
    engine::log("System rating force show NOW!");
    return false;
}
