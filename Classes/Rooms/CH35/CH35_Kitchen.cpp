#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Sessions/Scripts/Room.h"

// A glass comes out of the dishwasher. In the sink it gets tablets and water, in either order.
class CH35_Kitchen : public LC_Kitchen {
    // Only the states of rest are saved: that which a move leads to, as the move begins.
    enum class eDishwasherState { Closed, Opening, Open, PullingShelf, ShelfOut, TakingGlass, GlassTaken };
    enum class eSinkState { Closed, Opening, Running };
    enum class eGlassState {
        Absent, PuttingDown, Empty, CarriedEmpty, CarriedWithTablets, TabletsIntoEmpty, TabletsIntoWater,
        EmptyUnderWater, EmptyUnderClosedTap, TabletsUnderWater, TabletsUnderClosedTap, WithTablets, WithWater, Ready, Taking, Taken
    };
    using Dishwasher = eDishwasherState;
    using Sink = eSinkState;
    using Glass = eGlassState;

    static constexpr Saved<Dishwasher> savedDishwasher{"DISHWASHER_STATE"};
    static constexpr Saved<Sink> savedSink{"SINK_STATE"};
    static constexpr Saved<Glass> savedGlass{"GLASS_STATE"};
    static constexpr const char *dishwasherHints = "CH35_KITCHEN_CU_DISHWASHER", *sinkHints = "CH35_KITCHEN_CU_SINK";

    Dishwasher dishwasherState_{};
    Sink sinkState_{};
    Glass glassState_{};
    bool waterSoundPlayed_ = false;

    bool isGlass(std::initializer_list<Glass> states) const { return std::ranges::find(states, glassState_) != states.end(); }

    void onLCLogicOpened() override {
        dishwasherState_ = savedDishwasher;
        sinkState_ = savedSink;
        glassState_ = savedGlass;
        setCUStateFunc("cu_dishwasher", [this] { switchDishwasherState(dishwasherState_); });
        setCUStateFunc("cu_sink", [this] {
            switchSinkState(sinkState_);
            switchGlassState(glassState_);
        });
        updateDishwasherOnScene();
        updateSinkOnScene();
        continueStory();
    }

    void updateDishwasherOnScene() {
        const bool isShelfOut = dishwasherState_ >= Dishwasher::ShelfOut;
        setShown("dishwasher_closed", dishwasherState_ == Dishwasher::Closed);
        setShown("dishwasher_open", dishwasherState_ != Dishwasher::Closed);
        setShown("shelf_outside", isShelfOut);
        for (const char* node : {"shelf_inside", "plates"}) setShown(node, !isShelfOut);
        if (dishwasherState_ >= Dishwasher::TakingGlass) hide("shelf_outside/glass_in");
    }

    void updateSinkOnScene() {
        setShown("water", sinkState_ == Sink::Running);
        if (sinkState_ == Sink::Running && !std::exchange(waterSoundPlayed_, true)) playCasualSound("CH_35_KITHEN", "WATER");
        if (isGlass({Glass::Absent, Glass::Taking, Glass::Taken})) return hide("glass");
        if (!isGlass({Glass::Empty, Glass::WithTablets, Glass::WithWater, Glass::Ready})) return;
        show("glass");
        setShown("glass/tablet", glassState_ == Glass::WithTablets);
        setShown("glass/water", glassState_ == Glass::WithWater);
        setShown("glass/water_green", glassState_ == Glass::Ready);
    }

    void updateSceneDynamicState() override {
        if (between("BB_35_07@END", "BB_35_08@END")) return showStoryBBT("BB_35_08");
        if (between("ELECTROLYTE_DRINK@TAKEN", "BB_35_10@END")) return showStoryBBT("BB_35_10");
    }

    // --- The dishwasher

    void switchDishwasherState(Dishwasher state) {
        dishwasherState_ = state;
        setEnabled(cu("cr_door"), state == Dishwasher::Closed);
        setEnabled(cu("cr_top_shelf"), state == Dishwasher::Open);
        setEnabled(cu("cr_bottom_shelf"), state == Dishwasher::Open || state == Dishwasher::ShelfOut);
        for (const char* catcher : {"cr_glass", "cr_top_shelf_bbt"}) setEnabled(cu(catcher), state == Dishwasher::ShelfOut);
        updateDishwasherOnScene();

        const Thing dishwasher = cu("anim_clipper/anim_dishwasher");
        const auto move = [&](Name track, Name hint, Dishwasher rest) {
            savedDishwasher.set(rest);
            completeHint(dishwasherHints, hint);
            play(dishwasher, track).locked().then([this, rest] { switchDishwasherState(rest); });
        };
        switch (state) {
        case Dishwasher::Closed: return loop(dishwasher, "idle_1");
        case Dishwasher::Opening: return move("action_1", "CU_DISHWASHER_DOOR_OPEN", Dishwasher::Open);
        case Dishwasher::Open: return loop(dishwasher, "idle_2");
        case Dishwasher::PullingShelf: return move("action_2", "CU_DISHWASHER_SHELF_MOVE", Dishwasher::ShelfOut);
        case Dishwasher::ShelfOut: return loop(dishwasher, "idle_3");
        case Dishwasher::TakingGlass:
            receive("EMPTY_GLASS");
            disable("cr_cu_dishwasher");
            return move("action_3", "CU_DISHWASHER_GLASS", Dishwasher::GlassTaken);
        case Dishwasher::GlassTaken:
            loop(dishwasher, "idle_4");
            return closeCU();
        }
    }

    // --- The sink. Under the tap, the glass is drawn by the tap's skeleton.

    static Thing waterTap() { return cu("anim_clipper/anim_water_tap"); }
    static Thing glassInSink() { return cu("anim_clipper/anim_glass"); }

    void switchSinkState(Sink state) {
        sinkState_ = state;
        savedSink.set(state == Sink::Closed ? Sink::Closed : Sink::Running);
        updateSinkOnScene();
        switch (state) {
        case Sink::Closed:
            setEnabled(cu("cr_handler"), isGlass({Glass::Absent, Glass::Empty, Glass::WithTablets}));
            return loop(waterTap(), "idle_1");
        case Sink::Opening:
            disable(cu("cr_handler"));
            completeHint(sinkHints, "CU_SINK_OPEN_WATER");
            play(waterTap(), "action_1").locked().then([this] { switchSinkState(Sink::Running); });
            return;
        case Sink::Running: return loop(waterTap(), "idle_2");
        }
    }

    void updateGlassCatchers() {
        for (const char* catcher : {"cr_glass_consumer", "cr_bbt"}) setEnabled(cu(catcher), glassState_ == Glass::Absent);
        setEnabled(cu("cr_glass_bbt"), glassState_ == Glass::WithWater);
        setEnabled(cu("cr_handler_bbt"), glassState_ >= Glass::WithWater);
        if (glassState_ >= Glass::WithWater) disable(cu("cr_handler"));
        setEnabled(cu("cr_take_glass"), glassState_ == Glass::Ready);
        setEnabled(cu("cr_tablet_consumer"), isGlass({Glass::Empty, Glass::WithWater}));
        setEnabled(cu("cr_drag_glass"), isGlass({Glass::Empty, Glass::CarriedEmpty, Glass::CarriedWithTablets, Glass::WithTablets}));
    }

    void switchGlassState(Glass state) {
        glassState_ = state;
        updateGlassCatchers();
        updateSinkOnScene();
        hide(cu("glass_drag"), cu("glass_under_flow"));
        setShown(glassInSink(), isGlass({Glass::Absent, Glass::PuttingDown, Glass::Empty, Glass::TabletsIntoEmpty, Glass::WithTablets}));

        const auto move = [this](const Thing& skeleton, Name track, Glass rest, Names hints) {
            savedGlass.set(rest);
            for (const char* hint : hints) completeHint(sinkHints, hint);
            play(skeleton, track).locked().then([this, rest] { switchGlassState(rest); });
        };
        constexpr const char *put = "CU_SINK_PUT_GLASS", *tablets = "CU_SINK_GLASS_TABLETS",
                             *toWater = "CU_SINK_GLASS_TO_WATER", *opened = "CU_SINK_OPEN_WATER";
        switch (state) {
        case Glass::Absent: return loop(glassInSink(), "idle_1");
        case Glass::PuttingDown: return move(glassInSink(), "action_1", Glass::Empty, {put});
        case Glass::Empty: return loop(glassInSink(), "idle_2");
        case Glass::CarriedEmpty:
        case Glass::CarriedWithTablets:
            show(cu("glass_drag"));
            return setShown(cu("glass_drag/tablet"), state == Glass::CarriedWithTablets);
        case Glass::TabletsIntoEmpty: return move(glassInSink(), "action_2", Glass::WithTablets, {tablets});
        case Glass::TabletsIntoWater: return move(waterTap(), "action_3", Glass::Ready, {tablets});
        case Glass::EmptyUnderWater: return move(waterTap(), "action_2", Glass::WithWater, {toWater, put});
        case Glass::EmptyUnderClosedTap: return move(waterTap(), "action_2_2", Glass::WithWater, {toWater, opened});
        case Glass::TabletsUnderWater: return move(waterTap(), "action_2t", Glass::Ready, {toWater});
        case Glass::TabletsUnderClosedTap: return move(waterTap(), "action_2t_2", Glass::Ready, {toWater, opened});
        case Glass::WithTablets: return loop(glassInSink(), "idle_3");
        case Glass::WithWater: return loop(waterTap(), "idle_3");
        case Glass::Ready: return loop(waterTap(), "idle_3t");
        case Glass::Taking:
            receive("ELECTROLYTE_DRINK");
            disable("cr_cu_sink");
            return move(waterTap(), "action_4", Glass::Taken, {"CU_SINK_GLASS_TAKE"});
        case Glass::Taken: return closeCU();
        }
    }

    // Filling the glass ends with the tap shut.
    void holdUnderTap(Glass running, Glass closed) {
        if (sinkState_ == Sink::Closed) return switchGlassState(closed);
        switchSinkState(Sink::Closed);
        switchGlassState(running);
    }

    void putGlassIn() { holdUnderTap(Glass::EmptyUnderWater, Glass::PuttingDown); }

    // --- Taps, drags and items

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_door") switchDishwasherState(Dishwasher::Opening);
        if (catcher == "cr_top_shelf") switchDishwasherState(Dishwasher::PullingShelf);
        if (catcher == "cr_glass") switchDishwasherState(Dishwasher::TakingGlass);
        if (catcher == "cr_take_glass") switchGlassState(Glass::Taking);
        if (catcher != "cr_handler") return;
        switchSinkState(Sink::Opening);
        switchGlassState(glassState_);
    }

    void onCloseupCatcherClickDown(Name, Name catcher) override {
        if (catcher != "cr_drag_glass" || !isDraggerEmpty()) return;
        if (glassState_ == Glass::Empty) switchGlassState(Glass::CarriedEmpty);
        if (glassState_ == Glass::WithTablets) switchGlassState(Glass::CarriedWithTablets);
        carry(cu("glass_drag"));
    }

    void onDraggerSuccessDragNodeToDest(Node*) override {
        if (glassState_ == Glass::CarriedEmpty) holdUnderTap(Glass::EmptyUnderWater, Glass::EmptyUnderClosedTap);
        if (glassState_ == Glass::CarriedWithTablets) holdUnderTap(Glass::TabletsUnderWater, Glass::TabletsUnderClosedTap);
    }

    void onDraggerReturnDragNodeToOrigin(Node*) override {
        if (glassState_ == Glass::CarriedEmpty) switchGlassState(Glass::Empty);
        if (glassState_ == Glass::CarriedWithTablets) switchGlassState(Glass::WithTablets);
    }

    void onInvItemConsumed(Name item) override {
        if (item != "EMPTY_GLASS") return;
        disable("cr_glass_consumer");
        openCloseupFrom("cu_sink");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "EMPTY_GLASS") {
            disable("cr_glass_consumer");
            putGlassIn();
        }
        if (item != "ELECTROLYTE_TABLETS") return;
        if (glassState_ == Glass::WithWater) switchGlassState(Glass::TabletsIntoWater);
        if (glassState_ == Glass::Empty) switchGlassState(Glass::TabletsIntoEmpty);
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_sink" && after("EMPTY_GLASS@USED") && glassState_ <= Glass::PuttingDown) putGlassIn();
    }

    void onCloseupClosed(Name) override { checkReceivedItems(); }

    void onIBItemAdded(Name item) override {
        LC_Kitchen::onIBItemAdded(item);
        continueStory();
    }

    // --- Texts and leaving

    void onAttentionPointerEnded() override { continueStory(); }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_35_08") enable("cr_cu_dishwasher");
        if (text == "BB_35_09") enable("cr_cu_sink", "cr_glass_consumer");
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        LC_Kitchen::onBeforeTeleportToScene(scene, mode);
        if (scene == "BASEMENT_HALL" && leavesAfter("BB_35_10")) openChapter("CH36");
    }
};

const SceneLogic<CH35_Kitchen> ch35Kitchen{"KITCHEN", {"CH35"}};
