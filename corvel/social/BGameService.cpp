#include "corvel/social/BGameService.h"

#include "engine/host/JavaMachine.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

namespace java = engine::java;

namespace {

constexpr const char* serviceClass = "com/vuzovederorered/BGameService";

} // namespace

BGameService& BGameService::getInstance() {
    static auto* const instance = new BGameService; // its listeners leave it as late as the process's end
    return *instance;
}

void BGameService::tell(std::function<void(BGameServiceListener&)> event) {
    engine::Stage::get().scheduler().post([this, event = std::move(event)] { listeners_.each(event); });
}

void BGameService::authentificatePlayer() { java::call(serviceClass, "authentificatePlayer", "()V"); }
void BGameService::showGamePlayerLoginView() { java::call(serviceClass, "showGamePlayerLoginView", "()V"); }

void BGameService::setPlayerIdForFirebase(const std::string& playerID) {
    java::call(serviceClass, "setPlayerIdForFirebase", "(Ljava/lang/String;)V", playerID);
}

void BGameService::checkCanShowNotificationPermissionPopup() {
    listeners_.each([](BGameServiceListener& listener) { listener.onCheckCanShowNotificationPermissionPopup(false); });
}

extern "C" JNIEXPORT void JNICALL Java_com_vuzovederorered_BGameService_authRespond(JNIEnv*, jclass, jboolean success, jstring id, jstring name,
                                                                                    jstring error) {
    BGameService::getInstance().tell([success, id = java::text(id), name = java::text(name), error = java::text(error)](auto& listener) {
        listener.onGameServiceAuthentificatePlayer(success, id, name, error);
    });
}
