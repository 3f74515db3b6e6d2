#pragma once

#include "Classes/Achievements/AchievementsManagerListener.h"
#include "Classes/Achievements/HiddenAchievement.h"
#include "Classes/Achievements/RewardListWindow.h"
#include "Classes/Data/ById.h"

// Lists the achievements, those whose reward waits first. While it is open, panels keep their places.
class AchievementsWindow : public RewardListWindow, private AchievementsManagerListener {
public:
    explicit AchievementsWindow(const sWindowInfo& info);

    void onSetupStartState() override;
    void onStartOpening(const BValue&) override;
    void onFinishClosing() override { sortPanels(); }
    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;

private:
    // A stage of a listed achievement, or a hidden achievement.
    struct sPanelInfo {
        std::string id;
        eAchievementState state = ACH_IN_PROGRESS;
        bool listed = false;
        eHiddenAchievementSubtype subtype = HAS_NONE;
        sAchievementUIInfo ui = {};
        int stageIndex = 0, steps = 0, progress = 0, reward = 0;
        int64_t timestamp = 0;
        bool due = false; // the first stage that isn't completed, or a hidden one that is revealed
        int sortOrder = 0;

        bool isVisible() const { return state == ACH_COMPLETED || due || (!listed && state == ACH_FULFILLED); }
    };

    ~AchievementsWindow() override;

    // --- Records and their order: AchievementsWindow.Order.cpp
    void initPanelsInfo();
    void updatePanelForAchievementObject(const AchievementObject* achievement);
    void storePanelInfo(sPanelInfo info);
    static std::string buildPanelID(const sPanelInfo& info);
    static bool visibleFirst(const sPanelInfo* a, const sPanelInfo* b);
    static bool comparator(const sPanelInfo* a, const sPanelInfo* b);
    void sortPanels();
    void updateScrollViewContent();
    void layOutPanels();
    void addCompletedPanel(sPanelInfo& next, sPanelInfo& claimed);
    void onAchievementStateChanged(const AchievementObject* achievement) override;
    void onAchievementDirtyStateCleaned(const AchievementObject* achievement) override;

    // --- Panels
    engine::RefPtr<engine::Node> createBlankPanel() override;
    void onPanelNodeSetup(engine::Node* node, int index, float) override;
    void onBeforePanelNodeHide(engine::Node* node) override;
    void updateAchievementPanel(engine::Node& panel, const sPanelInfo& info);
    static std::string getIconName(const sPanelInfo& info, eAchievementState state);
    void onClaimBtnPressed(engine::Widget& button);
    bool switchToNextStage(engine::Node& panel, sPanelInfo& claimed, sPanelInfo& next);
    void finishSwitchingToNextStage(engine::Node& panel);

    ById<sPanelInfo> records_;        // by panel id
    std::vector<sPanelInfo*> panels_; // the visible ones first
    int visibleCount_ = 0;
    std::vector<std::string> kindsOrder_;
};
