// A box of tranquilizers in the control room. What the player makes of it depends on what has been heard by then.

#include "Classes/Sessions/Scripts/CloseupLogic.h"
#include "Classes/Sessions/Scripts/Room.h"

class CU_TranquilizerContainer : public CloseupLogic {
    void onCULogicOpened(GameCloseup*) override { enable("cr_box"); }

    void onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) override {
        if (!catcher->checkCatcherName("cr_box")) return;
        if (after("CH29_RAVODAVU_KEEP_FIRST")) showIdleBBT("BB_29_05");
        else if (after("CH29_CONTROL_ROOM_FIRST")) showIdleBBT(after("DLG_CH29_D05@END") ? "BB_29_05" : "BB_29_06");
    }
};

const CloseupScript<CU_TranquilizerContainer> tranquilizerCloseup{"CONTROL_ROOM", "cu_tranquilizer_container", "CU_TRNQ"};
