/*
 * Passes calls to a Java class and brings its answers back to the listeners. Requests go out as
 * static Java calls, made on the caller's thread. Answers enter through the exported functions at
 * the end, on whatever thread Java uses. These copy the Java strings and hand a closure to tell,
 * which queues it on the stage's scheduler, so that listeners run on the main thread. An answer
 * that comes while there is no stage is dropped.
 */
#include "corvel/social/BGameService.h"

#include "corvel/game/BAppDelegate.h"
#include "engine/core/Trace.h"
#include "engine/host/JavaMachine.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <ctime>

namespace java = engine::java;

namespace {

// The exported functions below spell the same package and class in their names, with underscores
// for the slashes. A renamed Java class must be changed in both places.
constexpr const char* serviceClass = "com/vuzovederorered/BGameService";

} // namespace

BGameService& BGameService::getInstance() {
    static auto* const instance = new BGameService; // its listeners leave it as late as the process's end
    return *instance;
}

// The event runs later, from the scheduler, so it must own all it uses. The captured this stays
// good because getInstance's object is not deleted.
void BGameService::tell(std::function<void(BGameServiceListener&)> event) {
    if (engine::Stage::exists()) engine::Stage::get().scheduler().post([this, event = std::move(event)] { listeners_.each(event); });
}

// --- The player

void BGameService::authentificatePlayer() { java::call(serviceClass, "authentificatePlayer", "()V"); }
void BGameService::showGamePlayerLoginView() { java::call(serviceClass, "showGamePlayerLoginView", "()V"); }
void BGameService::showPlayerLoginView() { java::call(serviceClass, "showPlayerLoginView", "()V"); }
void BGameService::playerLogout() { java::call(serviceClass, "playerLogout", "()V"); }
void BGameService::checkAuthentificatedAccessToken() { java::call(serviceClass, "checkAuthentificatedAccessToken", "()V"); }
void BGameService::showAchievementsView() { java::call(serviceClass, "showAchievementsView", "()V"); }

void BGameService::setPlayerIdForFirebase(const std::string& playerID) {
    java::call(serviceClass, "setPlayerIdForFirebase", "(Ljava/lang/String;)V", playerID);
}

void BGameService::postAchievement(const std::string& id, float progress, int count) {
    // Java finds the method by name and signature together: here a string, a float (F) and an int
    // (I), returning nothing (V). Arguments must keep these types and this order.
    java::call(serviceClass, "postAchievement", "(Ljava/lang/String;FI)V", id, progress, count);
}

// --- Notifications

void BGameService::sendLocalPush(const std::string& text, double delay, const std::string&, const PushFields&) {
    // The signature asks for a float (F), hence the cast from double.
    java::call(serviceClass, "sendLocalPush", "(Ljava/lang/String;F)V", text, static_cast<float>(delay));
}

void BGameService::sendNotificationPush(const std::string& text, double delay, const std::string&, const PushFields&) {
    java::call(serviceClass, "sendNotificationPush", "(Ljava/lang/String;F)V", text, static_cast<float>(delay));
}

void BGameService::cancelAllLocalPushes() { java::call(serviceClass, "cancelAllLocalPushes", "()V"); }
void BGameService::cancelAllNotificationPushes() { java::call(serviceClass, "cancelAllNotificationPushes", "()V"); }

void BGameService::checkCanShowNotificationPermissionPopup() {
    // Answered on the spot, without Java or the scheduler: listeners are called on the caller's
    // thread, before this method returns.
    listeners_.each([](BGameServiceListener& listener) { listener.onCheckCanShowNotificationPermissionPopup(false); });
}

// --- The device

int BGameService::getServiceTime() const { return static_cast<int>(std::time(nullptr)); }
int BGameService::getLocalTimeZoneOffsetFromGMT() const { return java::call<int>(serviceClass, "getLocalTimeZoneOffsetFromGMT", "()I"); }
std::string BGameService::getDeviceType(bool) const { return java::call<std::string>(serviceClass, "getDeviceType", "()Ljava/lang/String;"); }
std::string BGameService::getOSVersion() const { return java::call<std::string>(serviceClass, "getOSVersion", "()Ljava/lang/String;"); }
// The one device property here that comes from the app delegate, which must exist before this is
// called.
LanguageType BGameService::getLanguage() const { return BAppDelegate::mSharedApp->getCurrentLanguage(); }
void BGameService::checkAppVersions(const std::string& app) { java::call(serviceClass, "checkAppVersions", "(Ljava/lang/String;)V", app); }

// --- From Java, on any thread

extern "C" {

// Java binds its native method to this function by the exported name, so neither the name nor the
// parameters can change without the Java side.
JNIEXPORT void JNICALL Java_com_vuzovederorered_BGameService_authRespond(JNIEnv*, jclass, jboolean success, jstring id, jstring name, jstring error) {
    // The player's id opens their progress on the server, and so stays out of the log.
    engine::trace("GameService [procAuthRespond] result: %d", success);
    engine::trace("GameService [procAuthRespond] errorMsg: %s", java::text(error).c_str());
    // The jstrings are local references that end with this call, while the closure runs later. So
    // their text is copied into std::string now.
    BGameService::getInstance().tell([success, id = java::text(id), name = java::text(name), error = java::text(error)](auto& listener) {
        listener.onGameServiceAuthentificatePlayer(success, id, name, error);
    });
}

JNIEXPORT void JNICALL Java_com_vuzovederorered_BGameService_authRespondWithAccessToken(JNIEnv*, jclass, jboolean success, jstring id, jstring name,
                                                                                        jstring token) {
    // The token goes to the listeners alone; unlike authRespond, nothing is traced here.
    BGameService::getInstance().tell([success, id = java::text(id), name = java::text(name), token = java::text(token)](auto& listener) {
        listener.onGameServiceAuthentificatePlayerWithAccessToken(success, id, name, token);
    });
}

JNIEXPORT void JNICALL Java_com_vuzovederorered_BGameService_checkAppVersionsCallback(JNIEnv*, jclass, jstring current, jstring newest) {
    BGameService::getInstance().tell([current = java::text(current), newest = java::text(newest)](auto& listener) {
        listener.onAppVersionsReceived(current, newest);
    });
}
}
