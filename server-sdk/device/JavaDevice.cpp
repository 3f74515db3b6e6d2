#include "server-sdk/device/JavaDevice.h"

#include "engine/host/JavaMachine.h"
#include "server-sdk/context/DLC.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"
#include "server-sdk/network/DownloadListener.h"

#include <map>
#include <mutex>
#include <utility>

namespace VXN::Utils {

namespace {

constexpr const char* JavaClass = "com/sablewright/vxn/Utils";

template <class Result = void, class... Arguments>
Result Call(const char* method, const char* signature, const Arguments&... arguments) {
    return engine::java::call<Result>(JavaClass, method, signature, arguments...);
}

std::string Text(const char* method) {
    return Call<std::string>(method, "()Ljava/lang/String;");
}

// What waits for a call from Java. There is one device at a time.
struct Waiting {
    std::mutex lock;
    std::map<std::int32_t, std::function<void(const std::string&)>> hashes;
    std::map<std::int32_t, DownloadListenerI*> downloads;
    std::function<void(bool)> reachability;
    std::function<void()> runnable;
} waiting;

template <class Callback> Callback Take(Callback& callback) {
    const std::lock_guard taking(waiting.lock);
    return std::exchange(callback, nullptr);
}

// Null for a download that outlives its device: Java goes on with it.
DownloadListenerI* TakeListener(std::int32_t download) {
    const std::lock_guard taking(waiting.lock);
    const auto found = waiting.downloads.extract(download);
    return found ? found.mapped() : nullptr;
}

} // namespace

JavaDevice::~JavaDevice() {
    const std::lock_guard forgetting(waiting.lock);
    waiting.hashes.clear();
    waiting.downloads.clear();
    waiting.reachability = nullptr;
    waiting.runnable = nullptr;
}

void JavaDevice::SaveCache(const std::string& key, const std::string& value) {
    Call("SaveCache", "(Ljava/lang/String;Ljava/lang/String;)V", key, value);
}
std::string JavaDevice::LoadCache(const std::string& key) {
    return Call<std::string>("LoadCache", "(Ljava/lang/String;)Ljava/lang/String;", key);
}
void JavaDevice::RemoveCache(const std::string& key) {
    Call("RemoveCache", "(Ljava/lang/String;)V", key);
}

std::string JavaDevice::GetBundleIdentifier() {
    return Text("GetPackageName");
}
std::string JavaDevice::GetVersion() {
    return Text("GetVersion");
}
int JavaDevice::GetBuild() {
    return Call<jint>("GetBuild", "()I");
}
std::string JavaDevice::GetDeviceModel() {
    return Text("GetDeviceModel");
}
std::string JavaDevice::GetOSVersion() {
    return Text("GetDeviceOSVersion");
}
std::string JavaDevice::GetDeviceRegion() {
    return Text("GetDeviceRegion");
}
std::string JavaDevice::GetDeviceLanguage() {
    return Text("GetDeviceLanguage");
}
std::string JavaDevice::GetDeviceIdentifier() {
    return Text("GetDeviceIdentifier");
}
std::string JavaDevice::GetAdvertiserID() {
    return Text("GetAdvertiserID");
}
std::string JavaDevice::GetVendorID() {
    return Text("GetAppSetID");
}
std::string JavaDevice::GetAndroidID() {
    return Text("GetAndroidID");
}
std::string JavaDevice::GetAdjustAttribution() {
    return Text("GetAdjustAttribution");
}
std::uint64_t JavaDevice::GetUpTime() {
    return static_cast<std::uint64_t>(Call<jlong>("GetUpTime", "()J"));
}

std::string JavaDevice::GetDataHash(std::string_view bytes) {
    return Call<std::string>("GetDataHash", "([B)Ljava/lang/String;", engine::java::byteArray(bytes));
}
std::string JavaDevice::GetFileHash(const std::string& path) {
    return Call<std::string>("GetFileHash", "(Ljava/lang/String;)Ljava/lang/String;", path);
}

// The answer, on another thread, waits for the lock until its callback is in place.
void JavaDevice::GetFileHashAsync(const std::string& path, std::function<void(const std::string&)> callback) {
    const std::lock_guard asking(waiting.lock);
    const auto request = Call<jint>("GetFileHashAsync", "(Ljava/lang/String;)I", path);
    waiting.hashes[request] = std::move(callback);
}

std::string JavaDevice::GetPathToRootFolder() {
    return Text("GetPathToRootFolder");
}
std::uint64_t JavaDevice::GetFreeSpaceOnDevice() {
    return static_cast<std::uint64_t>(Call<jlong>("GetFreeSpaceOnDevice", "()J"));
}
bool JavaDevice::MakeDir(const std::string& path) {
    return Call<bool>("MakeDir", "(Ljava/lang/String;)Z", path);
}
void JavaDevice::DownloadFile(DownloadListenerI* listener, const std::string& url, const std::string& localPath,
                              const std::string& player, std::uint32_t size, std::int32_t download) {
    {
        const std::lock_guard starting(waiting.lock);
        waiting.downloads[download] = listener;
    }
    Call("DownloadFile", "(JLjava/lang/String;Ljava/lang/String;Ljava/lang/String;II)V",
         static_cast<jlong>(reinterpret_cast<std::intptr_t>(listener)), url, localPath, player, static_cast<jint>(size),
         static_cast<jint>(download));
}

bool JavaDevice::IsConnectedToInternet() {
    return Call<bool>("IsConnectedToInternet", "()Z");
}
int JavaDevice::GetNetworkType() {
    return Call<jint>("GetNetworkType", "()I");
}
void JavaDevice::CheckInternetConnection(const std::vector<std::string>& pages, std::function<void(bool)> callback) {
    JNIEnv* env = engine::java::environment();
    if (!env) return;
    {
        const std::lock_guard asking(waiting.lock);
        waiting.reachability = std::move(callback);
    }
    const auto count = static_cast<jsize>(pages.size());
    const engine::java::Local<jobjectArray> array(
        env->NewObjectArray(count, engine::java::findClass("java/lang/String"), nullptr));
    for (jsize i = 0; i < count; ++i)
        env->SetObjectArrayElement(array.get(), i, engine::java::string(pages[static_cast<size_t>(i)]).get());
    Call("CheckInternetConnection", "([Ljava/lang/String;I)V", array, static_cast<jint>(count));
}

void JavaDevice::PostRunnable(std::uint32_t milliseconds, std::function<void()> task) {
    {
        const std::lock_guard posting(waiting.lock);
        waiting.runnable = std::move(task);
    }
    Call("PostRunnable", "(I)V", static_cast<jint>(milliseconds));
}
void JavaDevice::RemoveRunnable() {
    Take(waiting.runnable);
    Call("RemoveRunnable", "()V");
}

void JavaDevice::ScheduleLocalNotification(const std::string& request, std::uint64_t time) {
    Call("ScheduleLocalNotification", "(Ljava/lang/String;J)V", request, static_cast<jlong>(time));
}
void JavaDevice::ScheduleLocalNotification(const std::string& title, const std::string& body, const std::string& action,
                                           std::uint64_t time, const std::string& data) {
    Call("ScheduleLocalNotification", "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;JLjava/lang/String;)V",
         title, body, action, static_cast<jlong>(time), data);
}
void JavaDevice::DismissAllLocalNotifications() {
    Call("DismissAllLocalNotifications", "()V");
}
void JavaDevice::CheckPushNotificationActions() {
    Call("CheckPushNotificationActions", "()V");
}

} // namespace VXN::Utils

// What Java calls, on its own threads.
extern "C" {

using VXN::Utils::InternetConnectionState;

// Both hand over the application's context; the machine is known already.
JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_Init(JNIEnv*, jclass, jobject) {}
JNIEXPORT void JNICALL Java_com_sablewright_vxn_VXNWrapper_nativeInit(JNIEnv*, jclass) {}

JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnFail(JNIEnv*, jclass, jlong, jint download, jint error) {
    VXN::Utils::Utils::WithCurrent([=](VXN::Utils::Utils&) {
        if (auto* listener = VXN::Utils::TakeListener(download))
            listener->OnFail(download, static_cast<VXN::Utils::DownloadListener::Error>(error));
    });
}

JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnFinish(JNIEnv*, jclass, jlong, jint download) {
    VXN::Utils::Utils::WithCurrent([=](VXN::Utils::Utils&) {
        if (auto* listener = VXN::Utils::TakeListener(download)) listener->OnFinish(download);
    });
}

JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnRegisterProgress(JNIEnv*, jclass, jlong, jint download,
                                                                         jlong downloaded, jlong total) {
    VXN::Utils::Utils::WithCurrent(
        [=](VXN::Utils::Utils& utils) { utils.GetDLC()->OnRegisterProgress(download, downloaded, total); });
}

JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnInternetConnected(JNIEnv*, jclass) {
    VXN::Utils::Utils::WithCurrent([](VXN::Utils::Utils& utils) {
        utils.GetHelper()->OnConnectionStateChanged(InternetConnectionState::Online);
    });
}

JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnInternetDisconnected(JNIEnv*, jclass) {
    VXN::Utils::Utils::WithCurrent([](VXN::Utils::Utils& utils) {
        utils.GetHelper()->OnConnectionStateChanged(InternetConnectionState::Offline);
        utils.GetHelper()->OnConnectionSpeedChanged(VXN::Utils::InternetConnectionSpeed::None);
    });
}

JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnRunnable(JNIEnv*, jclass) {
    if (const auto task = VXN::Utils::Take(VXN::Utils::waiting.runnable)) task();
}

JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnInternetConnectionCheck(JNIEnv*, jclass, jboolean reachable) {
    if (const auto callback = VXN::Utils::Take(VXN::Utils::waiting.reachability)) callback(reachable != JNI_FALSE);
}

JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnCalculatedHash(JNIEnv*, jclass, jint request, jstring digest) {
    std::function<void(const std::string&)> callback;
    {
        const std::lock_guard taking(VXN::Utils::waiting.lock);
        auto& hashes = VXN::Utils::waiting.hashes;
        if (auto found = hashes.extract(request)) callback = std::move(found.mapped());
    }
    if (callback) callback(engine::java::text(digest));
}

JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnPushNotificationAction(JNIEnv*, jclass, jbyteArray message,
                                                                               jstring action, jboolean local,
                                                                               jlong timestamp) {
    const auto bytes = engine::java::bytes(message);
    const std::string first(bytes.begin(), bytes.end()), second = engine::java::text(action);
    const bool isLocal = local != JNI_FALSE;
    VXN::Utils::Utils::WithCurrent([&](VXN::Utils::Utils& utils) {
        // The listeners belong to the main thread.
        utils.RunOnMainThread([=](VXN::Object* manager) {
            auto& helper = *manager->GetUtils()->GetHelper();
            helper.GetOnPushNotificationActionDispatcher().Invoke(first, second, isLocal);
            helper.GetOnPushNotificationActionWithTimestampDispatcher().Invoke(first, second, isLocal,
                                                                               static_cast<std::uint64_t>(timestamp));
        });
    });
}

JNIEXPORT void JNICALL Java_com_sablewright_vxn_Utils_OnAdjustDataReceived(JNIEnv*, jclass) {
    VXN::Utils::Utils::WithCurrent([](VXN::Utils::Utils& utils) { utils.OnAdjustDataReceived(); });
}
}
