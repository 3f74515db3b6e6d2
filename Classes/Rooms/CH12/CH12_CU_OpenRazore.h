#pragma once

#include "Classes/Locations/Closeups/DoorRecords.h"
#include "Classes/Locations/Closeups/DoorSlider.h"
#include "Classes/Sessions/Scripts/CloseupLogic.h"

class SessionLogic;

class CH12_CU_OpenRazoreListener {
public:
    // The computer shows something else, or has opened the safe's cover.
    virtual void updateVisualState() = 0;

protected:
    ~CH12_CU_OpenRazoreListener() = default;
};

// The security computer: past the password and the search lie the island's doors and the safe, each with a slider that opens it.
class CH12_CU_OpenRazore : public CloseupLogic {
public:
    enum eScreenState : int { Welcome, Workspace, Search, Security, Doors, Safe };

    // Saved with the room, whose monitor shows the same. The screen runs ahead of a change that is being played.
    static constexpr Saved<eScreenState> savedScreen{"SCREEN_STATE"};
    static constexpr Flag savedSuggestions{"SUGGESTIONS_SHOWED"};
    static constexpr const char *doorOpened = "CH12_CU_OPN_PRT_DOOR_OPENED", *safeOpened = "CH12_CU_OPN_PRT_SAFE_OPENED";

    CH12_CU_OpenRazore();

private:
    static constexpr Flag seen{"CU_INITED"}, passwordEntered{"STICKER_USED"}, okPressed{"BUTTON_OK_PRESSED"};
    static constexpr const char* sounds = "CH_12_SECURITY";
    static constexpr const char* screens[]{"screen_welcome", "screen_workspace", "screen_search", "screen_security", "screen_doors", "screen_safe"};

    void onCULogicOpened(GameCloseup*) override;
    void onCloseupOpened(Name closeup, GameCloseup*) override;
    void restoreStoryBBT();
    void click() { playCasualSound(sounds, "CU_COMPUTER_MOUSE_CLICK"); }
    void tellListener();

    // --- Screens
    Node* getCurrentScreenNode() const;
    Node* element(Name path) const;
    void switchScreenStateTo(eScreenState state);
    void updateStaticState();
    void updateSuggestionsState();
    void showScreenAnim();
    void onCrossPressed();

    // --- The password
    void onInvItemConsumed(Name item, const Vec2&) override;
    void onStickerConsumed();
    void playCursorAnim();
    void stopCursorAnim();
    void pressOK();
    void onNodeCallStrAction(Node* node, Name text) override;

    // --- Touches
    void attachTouchListeners();
    bool checkIsScreenElementContainsPoint(Name name, const Vec2& world) const;
    std::string elementAt(const Vec2& world) const;
    bool onScreenTouchDown(const Vec2& world);
    void onWelcomeScreenTouchMoved(const Vec2& world);
    void onScreenTouchUp(const Vec2& world);
    void onWorkspaceScreenTouchUp(Name name);
    void onSearchScreenTouchUp(Name name);
    void onSecurityScreenTouchUp(Name name);

    // --- Hints
    void updateHintsState();
    void generateHintComponents(Name hint, std::vector<engine::RefPtr<HintVisualComponentBase>>& components) override;
    std::string getHintedNodeID(bool forDoor) const;

    // --- The doors and the safe
    const SessionLogic* room() const;
    void initRecordsScrollView();
    void updateRecordsInfo();
    void updateSafeScreenState();
    void listenToSlider(Node* slider, const char* opened, void (CH12_CU_OpenRazore::*swipe)());
    void runSlider(Node* slider);
    void swipeRazoreDoorSlider();
    void swipeSafeDoorSlider();

    CH12_CU_OpenRazoreListener* listener_ = nullptr;
    eScreenState screenState_ = Welcome;
    bool suggestionsShown_ = false;
    bool screenMoves_ = false;
    std::string touched_; // the element under the finger
    DoorRecords doors_;
    DoorSlider slider_; // of the screen that is shown
};
