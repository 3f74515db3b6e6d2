#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"

// Eight name cards change places at a round table. They must sit in the order of their numbers, either way round, with card 4 on seat 3.
class MGTablePlan : public MGSessionLogic {
public:
    static constexpr int seatCount = 8, centre = 0;

    struct sDragNodeInfo {
        Node* node;
        int number, seat, zOrder;
        bool isAtRest = true;
    };

    static int getWinSeat(int card, bool mirrored) { return (mirrored ? 14 - card : card + 6) % seatCount + 1; }
    const std::vector<sDragNodeInfo>& getTokens() const { return tokens_; }

private:
    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    int drawFreeSeat() const;
    sDragNodeInfo* tokenOn(int seat);
    Vec2 placeOf(int seat) const;
    Vec2 onTable(const Touch& touch) const;
    int seatAt(const Vec2& point, int otherwise) const;

    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherMoved(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickCanceled(QVCatcherNode* catcher, Touch* touch, Event* event) override { onCatcherClickUp(catcher, touch, event); }

    void moveTokkenToNewPos(sDragNodeInfo& token, int seat, const Sequel& arrived);
    void checkWinConditions();
    void win();
    void runMGSkipBehavior() override { moveNextTokkenToPos(tokens_.size()); }
    void moveNextTokkenToPos(size_t remaining);

    std::vector<sDragNodeInfo> tokens_; // by number
    sDragNodeInfo* dragged_ = nullptr;
    int parked_ = 0;
};
