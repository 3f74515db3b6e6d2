// Where the chapter begins: Radoz comes out of the game room with Zivuz's message.

#include "Classes/Locations/House/LC_Parlor.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH9_Parlor : public LC_Parlor {
    void onLCLogicOpened() override {
        if (after("ZIVUZ@BLOCK_ID3@END")) reportOnce("AFTER_BLOCK_ID3_PARLOR_ENTER");
    }
};

const SceneLogic<CH9_Parlor> ch9Parlor{"PARLOR", {"CH9"}};
