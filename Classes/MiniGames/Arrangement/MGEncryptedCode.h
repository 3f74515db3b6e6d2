/*
 * Keeps the state of a number-swapping puzzle and declares the handlers that open, play, skip and
 * finish it. The parts, sums and lines live in containers here, while a sum refers by raw pointer
 * to the parts and lines that belong to it, and the selection is made of raw pointers too. A
 * container of parts must therefore be full before pointers are taken into it: growing a vector
 * can move its elements, whereas the elements of a map stay where they are.
 */
#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"
#include "corvel/view/BGDInfo.h"

#include <map>

// A grid of numbers, swapped two at a time until each block of four adds up to the sum in its middle.
class MGEncryptedCode : public MGSessionLogic {
public:
    // The first three members have no default, so the code that makes a part has to give them;
    // matched alone starts as false.
    struct sPartInfo {
        Node* node;
        int number, finalNumber;
        bool matched = false;
    };

    // Row by row.
    const std::vector<sPartInfo>& getParts() const { return parts_; }

private:
    using Cell = std::pair<int, int>; // row, column
    using Table = std::map<Cell, int>;
    enum eDigitsStyle { DIGIT, DIGIT_B };
    enum class Achievement { Undecided, Lost, Due };

    struct sCarcassLine {
        Node* node;
        bool matched = false;
    };
    // The members with defaults come last, so a sum can be written as just node, cell and target,
    // with both lists empty.
    struct sSumInfo {
        Node* node;
        Cell cell;
        int target;
        std::vector<sPartInfo*> parts = {};
        std::vector<sCarcassLine*> lines = {};
        bool matched = false;
    };

    static constexpr Flag started{"MG_START"};
    static constexpr Saved<int> swapCount{"SWAP_COUNT"};
    static constexpr Saved<Achievement> achievementState{"ACHIEVEMENT_STATE"};

    void onBGDFactoryNodeSkipped(const sBGDNodeInfo& info) override;
    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onAnimateSceneAppearanceEnded() override;
    void onNodeCallStrAction(Node* node, const std::string& text) override;
    void runMGSkipBehavior() override;

    static Table parseGameTemplateInfo(Setting rows);
    // The underscore keeps names apart: {1, 11} gives "1_11" and {11, 1} gives "11_1".
    static std::string getCellName(const Cell& cell) { return std::to_string(cell.first) + "_" + std::to_string(cell.second); }
    void initCarcassLines();
    void initParts(const Table& numbers, const Table& finals);
    void initSums(const Table& targets);
    void giveTemplateActions(Node* node, Name templateID) const;
    void initHintSheet(Setting level);
    void createDigitsNodes(int number, Node* container, eDigitsStyle style) const;
    void savePartState(const sPartInfo& part) const;
    void updatePartLabel(const sPartInfo& part) const;

    void setupStartActions();
    void showLetter(size_t index);
    void beginPlay();

    sPartInfo* getPartAt(const Vec2& place, Name area, const sPartInfo* except);
    bool onTouchBegan(const Vec2& place);
    void onTouchEnded(const Vec2& place);
    void highlight(sPartInfo* part);
    void selectPart(sPartInfo& part);
    void deselectFirstPart(Sequel sequel = {});
    void swapSelectedParts();
    void finishSwap();
    void actLocked(Node* node, Name track, Sequel sequel);

    void updateField(bool animate);
    // The flag comes by reference, so the call can update the one kept in the owner of the node.
    void showMatch(Node* node, bool& shown, bool matched, bool animate);
    void checkForWin();
    void runPartsIdleAnimations();
    void onIdleCycleEnded();
    void swapSkipPartsPair();
    void runFinalSequence();
    void sendSwapCountMetrics() const { reportCount(eMetricType::MG_ENCRYPTED_CODE_SWAP_COUNT, swapCount); }

    std::map<std::string, sBGDNodeInfo> templates_;
    // The style is part of the key, so {DIGIT, 7} and {DIGIT_B, 7} are separate entries.
    std::map<std::pair<eDigitsStyle, int>, sBGDNodeInfo> digits_;
    std::vector<sPartInfo> parts_;
    std::vector<sSumInfo> sums_;
    std::map<Cell, sCarcassLine> lines_;
    std::vector<Node*> letters_;
    sPartInfo *first_ = nullptr, *second_ = nullptr, *highlighted_ = nullptr;
    float skipPause_ = 0, skipProgression_ = 0;
    int swapsPlaying_ = 0;
    bool freshSelection_ = false, playing_ = false, skipDue_ = false, solving_ = false;
};
