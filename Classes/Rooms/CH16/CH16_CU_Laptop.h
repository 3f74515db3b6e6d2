#pragma once

#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Sessions/Scripts/CloseupLogic.h"

class CH16_CU_LaptopListener {
public:
    virtual ~CH16_CU_LaptopListener() = default;

    // The saved values hold the new state by now.
    virtual void onCloseupStateChanged() = 0;
};

// Razore's laptop: a lock screen that wants her security key, and a desktop with three windows. One of the files is about Radoz.
class CH16_CU_Laptop : public CloseupLogic, public MainSessionGuiListener {
public:
    enum class eScreenState { Lock, Desktop, Read, Files, Other };
    enum class ePage { None = -1, Dracula, Pofo, Pap };

    // Saved with the room's own values: it shows the same screen on its table.
    static constexpr Saved<eScreenState> screen{"SCREEN_STATE"};
    static constexpr Saved<ePage> page{"CUR_OPEN_PAGE", ePage::None};
    static constexpr Flag completed{"CU_LAPTOP_COMPLETED"};

    CH16_CU_Laptop();
    ~CH16_CU_Laptop() override;

    // In the close-up or on the table.
    static void noteKeyUsed();

private:
    static constexpr Flag keyUsed{"FLASH_DRIVE_USED_IN_CU"}, keyPushedIn{"FLASH_DRIVE_ANIM_PALYED"};
    static constexpr const char* sounds = "CH_16_RAZORE_SUITE";

    void onCULogicOpened(GameCloseup*) override;
    void initFilesScrollView();
    void updateScreen();
    void updateLockScreen();
    void updateDesktopScreen();
    void updateWindows();
    void tellListener();

    Node* getScreenNode(eScreenState state) const;
    Node* getPageNode(ePage which) const;
    void animate(Node* node, Name track);
    void click(Node* node, Name track);
    void fadeFiles(int opacity);
    void insertFlashDrive();
    void openWindow(eScreenState window);
    void closeWindow();
    void openPage(ePage which);
    void closePage();

    void onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) override;
    void onLockScreenTouchCompleted();
    void onDesktopScreenTouchCompleted(Name catcher);
    void onReadScreenTouchCompleted(Name catcher);
    void onOtherScreenTouchCompleted(Name catcher);
    void onFilesItemClick(const Node& record);
    void onInvItemConsumed(Name item, const Vec2&) override;
    void onBlackBarFinish(Name text) override;
    void generateHintComponents(Name hint, std::vector<engine::RefPtr<HintVisualComponentBase>>& components) override;

    CH16_CU_LaptopListener* listener_ = nullptr;
};
