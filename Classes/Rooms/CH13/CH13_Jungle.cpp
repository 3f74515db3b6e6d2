#include "Classes/Locations/Island/LC_Jungle.h"
#include "Classes/Rooms/CH13/SearchParty.h"
#include "Classes/Sessions/Scripts/Room.h"

// The search party picks up Freddie's trail.
class CH13_Jungle : public LC_Jungle {
    static constexpr Flag partyGone{"CHARS_REMOVED"};

    static SearchParty party() { return SearchParty::chosen(); }
    static bool partyWaits() { return party().hasEnded("DLG_CH13_D04") && !party().hasEnded("DLG_CH13_D05"); }

    // The location would take the story step before the party is there.
    void onLocationOpened() override {
        updateCollectibleStrelitzia();
        updateSnakeScreamer();
    }

    void onLCLogicOpened() override {
        if (partyWaits())
            for (const char* character : {party().leader, party().second}) {
                placeHere(character);
                loop(character, "idle_1");
            }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (partyWaits()) return runStoryDialog(party().its("DLG_CH13_D05"));
    }

    void onQVCharSATouched(Name character, Name) override {
        if (!party().hasEnded("DLG_CH13_D05")) return;
        chat({{character == "CHAR_RAZORE", "DLG_CH13_IDLE_RAZORE_05"},
              {character == "CHAR_ZOD", "DLG_CH13_IDLE_ZOD_06"},
              {character == "CHAR_DIRUZO", "DLG_CH13_IDLE_DIRUZO_05"},
              {character == "CHAR_KAT", "DLG_CH13_IDLE_KAT_06"}});
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != party().its("DLG_CH13_D05") || mark != "CAREFUL") return;
        play(party().isZods() ? "CHAR_ZOD" : "CHAR_DIRUZO", "action_1").thenLoop("idle_2");
        playSound(party().isZods() ? "ZOD_TURN" : "DIRUZO_TURN");
    }

    void onLeaveCurrentScene(Name) override {
        if (party().hasEnded("DLG_CH13_D05") && once(partyGone)) sendAway({party().leader, party().second});
    }
};

const SceneLogic<CH13_Jungle> ch13Jungle{"JUNGLE", {"CH13"}};
