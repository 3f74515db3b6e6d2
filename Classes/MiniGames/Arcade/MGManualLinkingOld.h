/*
 * Declares a timed icon game built on two lists: levels, which pair their settings with the icon
 * kinds that count as correct or wrong, and cells, which hold a grid place with its present icon
 * and state. currentLevel_ picks the level whose rules apply, so the same icon can be correct in
 * one level and wrong in the next. A cell derives a timer name from its node, which lets cells run
 * their timers side by side.
 */
#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"

// Icons pop up on a grid for a moment. Tapping those of the level fills its bar; others, and those that are missed, cost points.
class MGManualLinkingOld : public MGSessionLogic {
public:
    // One that is worth a tap now, or null.
    Node* findCorrectIcon() const;

private:
    enum eIconType { ICON_NONE, ICON_ERROR, ICON_LEVEL_1, ICON_LEVEL_2, ICON_LEVEL_3 };
    enum eCellState { EMPTY, SHOWING_ICON, ICON_SHOWED, AUTO_HIDE, HIDE_BY_TAP, WRONG_TRANSITION, CORRECT_TRANSITION, HIDE_WRONG_LEVEL, HIDE_NOT_TOUCHABLE };
    using Icons = std::vector<eIconType>;

    struct sLevelInfo {
        Setting settings;
        Node *levelNode, *progressNode;
        float fullWidth;
        Icons correctIcons, wrongIcons;

        float real(const char* key) const { return static_cast<float>(settings[key].value().getDouble()); }
        int whole(const char* key) const { return settings[key].value().getInt(); }
        // An icon may be in neither list, and then both isCorrect and isWrong are false; one is
        // not the opposite of the other.
        bool isCorrect(eIconType icon) const { return std::ranges::count(correctIcons, icon) > 0; }
        bool isWrong(eIconType icon) const { return std::ranges::count(wrongIcons, icon) > 0; }
    };
    struct sCellInfo {
        Node* cellNode;
        Vec2 place; // column and row
        eCellState state = EMPTY;
        eIconType icon = ICON_NONE;
        Node* iconNode = nullptr;
        bool isFirstIcon = false;

        // Just these two states count. AUTO_HIDE or HIDE_BY_TAP already give false, whatever
        // iconNode still holds.
        bool isShown() const { return state == SHOWING_ICON || state == ICON_SHOWED; }
        // Cells need nodes with distinct names, or they would share a timer; a node called c1
        // gives HIDE_TIMER_c1.
        std::string hideTimer() const { return "HIDE_TIMER_" + cellNode->getName(); }
    };

    static constexpr Saved<int> savedLevel{"CURRENT_LEVEL"};
    // The index is not checked: levels_ must be filled, and currentLevel_ below its size, before a
    // call.
    const sLevelInfo& level() const { return levels_[currentLevel_]; }

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void initMGWithConfig();
    void initField();

    // --- Levels and points
    void startCurrentLevelLogic();
    void switchLevel();
    void updateIconsOnSwitch(const sLevelInfo& next);
    void updateScore(int points);
    static void setProgress(const sLevelInfo& level, float share);
    float calculateTimeWithProgression(const char* start, const char* final) const;
    void onTap(const Touch& touch);

    // --- Icons
    void scheduleSpawn();
    void spawnIcons();
    void spawnFirstLevelIcon();
    void spawnIconInCell(sCellInfo& cell, eIconType icon);
    std::vector<sCellInfo*> emptyCells();
    eIconType getRandomIconType() const;
    void switchCellState(sCellInfo& cell, eCellState state);
    void emptyCell(sCellInfo& cell);
    Playing runIconNodeAction(const sCellInfo& cell, Name track);
    void onNodeCallStrAction(Node* node, const std::string& text) override;

    // --- The end
    void runMGSkipBehavior() override { completeMG(); }
    void completeMG();
    void fillFieldOnceEmpty();

    std::vector<sLevelInfo> levels_;
    // If this vector reallocates, its cells move, so a pointer or reference to an sCellInfo must
    // not be kept across a change of size.
    std::vector<sCellInfo> cells_;
    size_t currentLevel_ = 0;
    int maxFilledCells_ = 0, incorrectInARow_ = 0, score_ = 0;
    bool isProgress_ = false, spawnAllowed_ = true, clearing_ = false;
};
