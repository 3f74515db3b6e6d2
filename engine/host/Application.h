#pragma once

#include <map>
#include <string>
#include <vector>

namespace engine {

enum class Orientation { Undetermined, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

enum class Language {
    English, Chinese, French, Italian, German, Spanish, Dutch, Russian, Korean, Japanese,
    Hungarian, Portuguese, Arabic, Norwegian, Polish, Turkish, Ukrainian, Romanian, Bulgarian,
};

struct GlAttributes {
    int red = 8, green = 8, blue = 8, alpha = 8, depth = 24, stencil = 8;
};

// Hears of what happens to the window.
class WindowDelegate {
public:
    virtual ~WindowDelegate() = default;
    virtual void onFilesDropped(const std::vector<std::string>& paths) {}
};

// What the platform tells the program in the course of its life. All on the main thread but the orientation.
class Application : public WindowDelegate {
public:
    // The program goes on only if it answers true.
    virtual bool onLaunched() = 0;
    virtual void onLosingFocus() {}
    virtual void onToBackground() {}
    virtual void onToForeground() {}
    virtual void onActive() {}
    // The player turns to something else, or is back. Besides the application, whoever listens is told, by the custom
    // events "event_come_to_background" and "event_come_to_foreground".
    void goToBackground();
    void comeToForeground();
    // The last frame is over. Java still runs, which it no longer does when the application is destroyed.
    virtual void onLeaving() {}
    virtual void onDestroying() {}

    virtual void onNotificationSettingsRegistered() {}
    virtual void onPushToken(const std::string& token) {}
    virtual void onDeepLink(const std::string& link) {}

    virtual void onInterruption(bool begins) {}
    virtual void onLowMemory() {}
    virtual void onOrientationChanged(Orientation orientation) {}
    virtual void onWindowFocus(bool gained) {}
    virtual void onWindowMouse(bool entered) {}
    virtual void onWindowSizeChanged(int width, int height) {}

    // Called every frame with its time, before anything else happens in it.
    virtual void onFrame(float seconds) {}

    // It waits for threads or a server, which take their real time however fast frames are stepped.
    virtual bool isLoading() const { return false; }

    virtual GlAttributes glAttributes() const { return {}; }
    virtual Language currentLanguage() const;
    virtual std::string currentLanguageCode() const;

private:
    bool inBackground_ = false;
};

} // namespace engine
