#include "Classes/Locations/Island/LC_Lighthouse.h"
#include "Classes/Sessions/Scripts/Room.h"

// Vovir is tied to a chair, in the dark. The keeper's store has a light switch and a knife.
class CH36_Lighthouse : public LC_Lighthouse {
    // A knife that is dropped on the scene is pending until the close-up has opened.
    enum class eCUTiedVovirState { Tied, KnifePending, Free };
    using Vovir = eCUTiedVovirState;

    static constexpr Saved<Vovir> vovir{"CU_VOVIR_STATE"};
    static constexpr Flag bothPlaced{"LOGIC_INITED"};
    static constexpr const char* both[]{"CHAR_ZIVUZ", "CHAR_VOVIR"};
    static constexpr const char* curtain = "CHAR_STATE_CHANGE";
    static constexpr float closingDelay = 0.5f;

    void onLCLogicOpened() override {
        if (after("CS_TIED_UP@END") && once(bothPlaced)) {
            for (const char* character : both) placeHere(character);
            enable("cr_vovir_bbt");
        } else if (after("HO_LIGHTHOUSE@TPL_4@COMPLETE")) {
            closeErrand("HO_LIGHTHOUSE", "cr_ho_lighthouse");
        }
        updateCharsIdleStates();
        continueStory();
    }

    void updateCharsIdleStates() {
        if (!bothPlaced || after("DLG_CH36_D06@END")) return;
        for (const char* character : both) {
            setCharState(character, firstOf({{before("HO_LIGHTHOUSE_LIGHT_ON"), "State1"}, {vovir != Vovir::Free, "State2"}, {true, "State3"}}));
            loop(character, "idle_1");
        }
    }

    void updateSceneDynamicState() override {
        if (between("CS_TIED_UP@END", "DLG_CH36_D12@END")) return runStoryDialog("DLG_CH36_D12");
        if (vovir == Vovir::Free && before("DLG_CH36_D06@END")) return runStoryDialog("DLG_CH36_D06");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_VOVIR" && after("DLG_CH36_D06@END")) runIdleDialog("DLG_CH36_IDLE_VOVIR_1");
        if (character != "CHAR_ZIVUZ") return;
        chat({{bothPlaced && before("HO_LIGHTHOUSE@TPL_4@COMPLETE"), "DLG_CH36_IDLE_ZIVUZ_6"},
              {after("DLG_CH36_D06@END"), "DLG_CH36_IDLE_ZIVUZ_7"},
              {after("UTILITY_KNIFE@TAKEN"), "DLG_CH36_IDLE_ZIVUZ_9"}});
    }

    // --- The knife

    void onIBItemAdded(Name item) override {
        LC_Lighthouse::onIBItemAdded(item);
        if (item != "UTILITY_KNIFE") return;
        disable("cr_vovir_bbt");
        enable("cr_cu_tied_vovir", "cr_consumer");
    }

    void onInvItemConsumed(Name item) override {
        if (item != "UTILITY_KNIFE") return;
        disable("cr_consumer");
        vovir.set(Vovir::KnifePending);
        openCloseupFrom("cu_tied_vovir");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item != "UTILITY_KNIFE") return;
        disable("cr_consumer");
        switchCUTiedVovir(Vovir::KnifePending);
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_tied_vovir") switchCUTiedVovir(vovir);
    }

    void switchCUTiedVovir(Vovir state) {
        vovir.set(state);
        for (const char* catcher : {"cr_bbt", "cr_consumer"}) setEnabled(cu(catcher), state == Vovir::Tied);
        Node* tied = nodeOf(cu("anim_clipper/anim_vovir"));
        if (!tied) return;
        switch (state) {
        case Vovir::Tied: return loop(tied, "idle_1");
        case Vovir::KnifePending:
            vovir.set(Vovir::Free);
            disable("cr_cu_tied_vovir");
            play(tied, "action_1").then([this] { switchCUTiedVovir(Vovir::Free); });
            return;
        case Vovir::Free:
            loop(tied, "idle_2");
            return closeCU(closingDelay);
        }
    }

    void onCloseupClosed(Name) override {
        if (vovir == Vovir::Free) runCurtain(curtain);
    }

    // --- Dialogs, the curtain and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH36_D06") return;
        if (mark == "ON_PHONE") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (mark == "ON_RADOZ") play("CHAR_VOVIR", "action_1").thenLoop("idle_2");
        if (mark != "ON_VOVIR") return;
        for (const char* character : both) play(character, "action_2").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH36_D12") openErrand("HO_LIGHTHOUSE", "cr_ho_lighthouse");
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id == curtain) updateCharsIdleStates();
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        if (id == curtain) continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (before("DLG_CH36_D06@END")) return;
        for (const char* character : both) removeCharFromCurrentScene(character);
    }
};

const SceneLogic<CH36_Lighthouse> ch36Lighthouse{"LIGHTHOUSE", {"CH36"}};
