#pragma once

#include "Classes/Gui/Keyboard/KeyboardHandler.h"
#include "Classes/Sessions/GameContainer.h"
#include "engine/ui/Layout.h"

// A part of the scene shown large over it, or over another close-up. It is built when it opens and goes when it closes.
class GameCloseup : public engine::Layout, public GameContainer, public KeyboardHandler {
public:
    GameCloseup() : GameContainer(static_cast<engine::Node&>(*this)) {}
    bool init() override;

    // Whether a node with that custom id is a close-up, and whether it is shown near the place it opens from.
    static bool isCloseupID(std::string_view customID);
    bool isMini() const;

    GameCloseup* asCloseup() override { return this; }
    bool checkCloseupName(std::string_view name) const { return getName() == name; }
    void closeSelf(float delay = 0);

    void setIsInventoryCloseup(bool inventory) { inventory_ = inventory; }
    bool isInventoryCloseup() const { return inventory_; }
    // Where it grows from and shrinks to.
    void setStartShowPos(const engine::Vec2& position) { startShowPos_ = position; }
    const engine::Vec2& getStartShowPos() const { return startShowPos_; }
    void setSceneID(const std::string& id) { sceneID_ = id; }

    BDrawNode* getContainerClippingStencil() override;
    void onNodeSetup() override;
    int getKeyboardHandlerPriority() const override { return KP_CLOSEUP; }
    bool handleBackButtonReleaseEvent() override;

protected:
    ~GameCloseup() override;

private:
    void createLogic();

    bool inventory_ = false;
    engine::Vec2 startShowPos_;
    std::string sceneID_;
};
