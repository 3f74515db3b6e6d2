#pragma once

#include "Classes/Nodes/Story/QVCharSAListener.h"
#include "engine/core/Geometry.h"
#include "engine/core/RefCounted.h"

#include <string>

struct sCharacterLogicState;

namespace engine {
class DrawNode;
class Label;
class Node;
class TouchListener;
}

// Makes a node stand for a character in one of its states, in one mode of a scene, and tells what a tap on it should start.
// Such nodes aren't built with their view, but when the character comes.
class QVCharSceneAvatar {
public:
    virtual ~QVCharSceneAvatar();

    // Null once it is removed.
    engine::Node* getAvatarNode() const { return removed_ ? nullptr : &node_; }
    void removeAvatarNode();
    void setQVCharSAListener(QVCharSAListener* listener) { avatarListener_ = listener; }

    // The record belongs to the scene's data.
    void setupLogicState(const sCharacterLogicState* state);
    // A story dialog alone doesn't make it touchable.
    void determineIsTouchEnabled();
    void setIsTouchEnabled(bool enabled);
    bool isTouchEnabled() const { return touches_.get(); }
    bool checkTouchPos(const engine::Vec2& world) const;
    void notifyListenerTouchEnd();

    // Each empties what depends on it: the state on all others, the mode on the scene.
    void setCSACharID(const std::string& id);
    void setCSASceneID(const std::string& id);
    void setCSASceneMode(const std::string& mode);
    void setCSAState(const std::string& state);
    const std::string& getCSACharID() const { return csaCharID_; }
    const std::string& getCSASceneID() const { return csaSceneID_; }
    const std::string& getCSASceneMode() const { return csaSceneMode_; }
    const std::string& getCSAState() const { return csaState_; }

    // Its outline, name and state.
    void setIsShowDebugInfo(bool show);
    bool isShowDebugInfo() const { return debugDraw_.get(); }
    void updateDebugInfo();

protected:
    // The node that this is a part of.
    explicit QVCharSceneAvatar(engine::Node& node);

private:
    void updateDebugDraw();
    void updateDebugLabel();

    engine::Node& node_;
    bool removed_ = false;
    QVCharSAListener* avatarListener_ = nullptr;
    const sCharacterLogicState* logicState_ = nullptr;
    engine::RefPtr<engine::TouchListener> touches_;
    std::string csaCharID_, csaSceneID_, csaSceneMode_, csaState_;
    engine::RefPtr<engine::DrawNode> debugDraw_;
    engine::RefPtr<engine::Label> debugLabel_;
};
