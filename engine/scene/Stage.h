#pragma once

#include "engine/core/RefCounted.h"
#include "engine/scene/Screen.h"

#include <memory>

namespace engine {

class ActionManager;
class EventDispatcher;
class FontCache;
class HttpClient;
class Node;
class Renderer;
class Scene;
class Scheduler;
class SpriteFrameCache;
class TextureCache;

// The running scene, the services that move and draw it, and the frame that ties them together.
// One exists at a time; everything on it belongs to the main thread.
class Stage {
public:
    Stage();
    ~Stage();
    Stage(const Stage&) = delete;
    Stage& operator=(const Stage&) = delete;

    static Stage& get() { return *current_; }
    static bool exists() { return current_; }

    Screen& screen() { return screen_; }
    Scheduler& scheduler() { return *scheduler_; }
    ActionManager& actions() { return *actions_; }
    EventDispatcher& events() { return *events_; }
    Renderer& renderer() { return *renderer_; }
    TextureCache& textures() { return *textures_; }
    SpriteFrameCache& frames() { return *frames_; }
    FontCache& fonts() { return *fonts_; }
    HttpClient& http();

    // The switch happens at the end of the frame; the first scene starts at once.
    void run(RefPtr<Scene> scene);
    Scene* runningScene() const { return scene_.get(); }
    // Another scene has been asked for and waits for the end of the frame.
    bool isSwitching() const { return bool(nextScene_); }
    // Drawn above whatever scene runs; null clears it.
    void setOverlay(RefPtr<Node> node);
    Node* overlay() const { return overlay_.get(); }

    // One frame: what is due happens, then everything is drawn. No time passes while the stage is halted.
    void frame(double seconds);
    // Its halves, for a host that has nobody to show most frames to.
    void advance(double seconds);
    void draw();
    // Halting takes the fingers off the screen: nobody will tell when they were lifted.
    void halt();
    void proceed() { halted_ = false; }
    bool isHalted() const { return halted_; }
    // Seconds that have passed on the stage.
    double time() const { return time_; }
    double frameInterval() const { return frameInterval_; }
    void setFrameInterval(double seconds) { frameInterval_ = seconds; }

    // Asks the main loop to stop after this frame.
    void end() { ended_ = true; }
    bool hasEnded() const { return ended_; }

private:
    void switchScene();

    static inline Stage* current_ = nullptr;

    Screen screen_;
    std::unique_ptr<Scheduler> scheduler_;
    std::unique_ptr<ActionManager> actions_;
    std::unique_ptr<EventDispatcher> events_;
    std::unique_ptr<Renderer> renderer_;
    std::unique_ptr<TextureCache> textures_;
    std::unique_ptr<SpriteFrameCache> frames_;
    std::unique_ptr<FontCache> fonts_;
    std::unique_ptr<HttpClient> http_; // after the scheduler, which its threads hand their answers to

    RefPtr<Scene> scene_, nextScene_;
    RefPtr<Node> overlay_;
    static constexpr double longestFrame = 0.5;
    double time_ = 0;
    double frameInterval_ = 1.0 / 60;
    bool halted_ = false, ended_ = false;
};

} // namespace engine
