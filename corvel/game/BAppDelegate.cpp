#include "corvel/game/BAppDelegate.h"

#include "corvel/audio/BSoundManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/scenes/BSceneManager.h"
#include "engine/host/Window.h"
#include "engine/scene/Stage.h"

using engine::Stage;
using engine::Window;

BAppDelegate* BAppDelegate::mSharedApp = nullptr;

BAppDelegate::BAppDelegate() { mSharedApp = this; }

BAppDelegate::~BAppDelegate() {
    if (mSharedApp == this) mSharedApp = nullptr;
}

LanguageType BAppDelegate::getCurrentLanguage() const { return static_cast<LanguageType>(currentLanguage()); } // counted alike

bool BAppDelegate::onLaunched() {
    if (!Window::current()) {
        onBeforeViewCreated();
        const std::string name = getAppName();
        Window::create(name, appRectHook().size, 1, glAttributes());
    }
    if (!Window::current()) return false;
    setupView(Window::current());
    Window::current()->setDelegate(this);
    Stage::get().setFrameInterval(1.0f / 60);
    BGameManager::getInstance()->create();
    onInit();
    BGameManager::getInstance()->init();
    return true;
}

void BAppDelegate::onToBackground() {
    Stage::get().halt();
    onLostFocus();
}

void BAppDelegate::onToForeground() {
    Stage::get().proceed();
    onGainFocus();
}

void BAppDelegate::onDestroying() {
    onClose();
    BGameManager::getInstance()->getSoundManager()->close();
}

void BAppDelegate::onFilesDropped(const std::vector<std::string>& paths) {
    BSceneManager* scenes = BGameManager::getInstance()->getSceneManager();
    if (scenes && scenes->getCurrentScene()) scenes->getCurrentScene()->onWindowDropFile(paths);
}

void BAppDelegate::onWindowSizeChanged(int width, int height) {
    windowChangeSize({static_cast<float>(width), static_cast<float>(height)});
}

void BAppDelegate::windowFocusChanged(bool gained) {
    if (!mSharedApp) return;
    if (gained) {
        mSharedApp->onToForeground();
        mSharedApp->onActive();
    } else {
        mSharedApp->onLosingFocus();
        mSharedApp->onToBackground();
    }
}

void BAppDelegate::windowMouseEnter(bool entered) {
    if (!mSharedApp) return;
    if (entered) mSharedApp->onWindowMouseEnter();
    else mSharedApp->onWindowMouseLeave();
}

void BAppDelegate::windowChangeSize(const engine::Size& size) {
    if (mSharedApp) mSharedApp->onWindowSizeChanged(size);
}
