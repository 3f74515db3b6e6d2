#pragma once

#include "Classes/Sessions/SessionLogic.h"

// The base of every mini-game's script: its opening, winning, skipping and leaving.
class MGSessionLogic : public SessionLogic {
public:
    // ===== Hooks
    // Only while the game isn't won.
    virtual void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session);
    // The skip is paid: the game shows its solution.
    virtual void runMGSkipBehavior() {}

    // ===== Operations
    // The game is won; only the first call counts.
    void MGCompleteFinishCondition();
    void leaveMG();
    bool isMGComplete() const { return complete_; }
    bool isMGSkipping() const { return skipping_; }
    void setMGSkipping(bool skipping) { skipping_ = skipping; }

private:
    bool skipping_ = false, complete_ = true;
};
