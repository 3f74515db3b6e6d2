// Kat is still busy with the dead.

#include "Classes/Locations/House/LC_Fridge.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH15_Fridge : public LC_Fridge {
    static constexpr Flag charactersPlaced{"CHARS_INIT"};

    void onLCLogicOpened() override {
        if (after("MG_BURNT_PICTURE@END") && once(charactersPlaced)) placeHere({"CHAR_FREDDIE", "CHAR_KAT"});
        continueStory();
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_KAT") runIdleDialog("DLG_CH15_IDLE_KAT_01");
    }
};

const SceneLogic<CH15_Fridge> ch15Fridge{"FRIDGE", {"CH15"}};
