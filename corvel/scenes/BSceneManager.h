#pragma once

#include "corvel/scenes/BScene.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

enum eSceneTransitionType : int { STT_NONE = 0, STT_FADE = 1 };

// Makes scenes by name and switches between them. The first runs at once, later ones from the next frame on.
class BSceneManager {
public:
    using Creator = std::function<engine::RefPtr<BScene>(const BValue& params)>;
    virtual ~BSceneManager() = default;

    void registerScene(const std::string& name, Creator creator) { creators_[name] = std::move(creator); }
    std::vector<std::string> getSceneNames() const;
    void openScene(const std::string& name, const BValue& params = BValue::Null, eSceneTransitionType transition = STT_NONE);
    void reopenCurrentScene();
    void update(float seconds);

    BScene* getCurrentScene() const { return current_.get(); }
    // What the next switch will run, in its fade where it has one.
    engine::RefPtr<engine::Scene> getNextSceneToReplace() const;

private:
    std::map<std::string, Creator> creators_;
    engine::RefPtr<BScene> current_, pending_;
    eSceneTransitionType transition_ = STT_NONE;
};
