#pragma once

#include "Classes/Hints/HintComponentsExecutor.h"
#include "Classes/Locations/Closeups/DoorRecords.h"
#include "Classes/Locations/Closeups/DoorSlider.h"
#include "Classes/Locations/House/LC_Corridor.h"
#include "Classes/Rooms/MemoryScene.h"

// Diruzo unlocks Razore's door from her phone, and puts on gloves before she touches it. Phone and hand stay in front of the camera.
class MEM_DIRUZO_Corridor : public MemoryScene<LC_Corridor> {
    enum eDiruzoPhoneState { AtRest, PhoneRaised, PhoneLowering, HandOut, PuttingOnGloves, HandLeaving };

    static constexpr Saved<eDiruzoPhoneState> diruzoPhoneState{"DIRUZO_PHONE_STATE"};
    static constexpr Flag doorsSelected{"DIRUZO_PHONE_DOORS_SELECTED"};
    static constexpr ActFlag doorUnlocked{"DIRUZO_PHONE_COMPLETED"}, doorShutAgain{"DOOR_CLOSE_ACTION_FINISH"};
    static constexpr float doorAlignment = -0.3f; // of the room, while the camera stands at Razore's door

    void setUpScene() override;
    void updateSceneDynamicState() override;
    void updateDoor();
    void switchDiruzoPhoneState(eDiruzoPhoneState state);
    void movePhone(Name track, std::function<void()> sequel);
    void openDoor();

    void onCatcherClickUp(Name catcher) override;
    void onInvItemConsumed(Name item) override;
    void onSceneCustomScrollFinished(Name scroll) override;
    void onBlackBarFinish(Name text) override;

    Node* phoneKeeper() const { return nodeOf("diruzo_phone/diruzo_phone_keeper"); }
    SessionParallaxerNode* parallaxer() const;
    Node* heldUpNode() const;
    void initParallax();
    void onsessionParallaxerUpdateVisibleRect(const engine::Rect& rect) override;
    void onSessionParallaxerFinishMove(const Vec2& position) override;
    void updateHandPosition();

    // --- The phone's screen (MEM_DIRUZO_Corridor.Phone.cpp)
    Node* onScreen(Name path) const { return getChildByPath(phoneKeeper(), "cu_diruzo_phone/" + path); }
    void updateUnlockTheDoorState();
    void initRecordsScrollView();
    void swipeRazoreDoorSlider();
    void lockCamera(bool locked);
    void setPressed(Node* button, bool pressed);
    void selectDoors();
    void onCatcherClickDown(Name catcher) override;
    void onCatcherMoved(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickCanceled(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onNodeActionTrackCompleted(Node* node, Name track) override;
    void generateHintComponents(Name hint, HintComponents& components) override;

    float handParallaxFactor_ = 1, lastVisibleX_ = 0, visibleXAtDoor_ = 0;
    DoorRecords doors_;
    DoorSlider slider_;
};
