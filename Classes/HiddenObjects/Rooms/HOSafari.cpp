// The safari suite's trophies. Each visit has its own task: the blinds and a gate with three shaped locks; a broken mask; a flower in
// amber, seen only through a loupe; a zebra that has yet to get its stripes.

#include "Classes/HiddenObjects/HORoom.h"
#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/Sessions/GameCloseup.h"
#include "engine/actions/Changes.h"

class HOSafari : public HORoom {
    enum class Loupe { Useless, Lying, OverAmber, GoingBack, PutBack };
    // The lens clips a larger copy of the close-up's picture, which slides the other way as the loupe moves.
    struct LoupeData {
        engine::WeakPtr<Node> loupe, picture;
        Vec2 loupeBase, pictureBase;
        float magnification = 0;

        Vec2 pictureFor(const Vec2& place) const { return pictureBase - (place - loupeBase) * magnification; }
    };

    static constexpr Flag bookMoved{"BOOK_MOVED"};
    static constexpr float loupeGlide = 0.3f;
    const Lid::Tracks plain{.opening = "action_1"};

    const Lid blinds{.saved = {"JALOUSIE_OPEN"}, .skeletons = {"anim_jalousie"}, .tracks = plain, .opener = "cr_jalousie", .price = Price::Interaction,
                     .holds = {"jaxs_phone", "penguin", "sunglasses", "dodo_bird"}, .atOnce = true};
    const Lid mask{.saved = {"MASK_ASSEMBLED"}, .skeletons = {"anim_mask"}, .tracks = plain, .holds = {"mask"},
                   .works = [this] { return templateNumber() == 2; },
                   .show = [this] { if (templateNumber() > 2 || isHOTaken("mask")) hide("anim_mask"); }};
    const Lid orb{.saved = {"BLUE_PUT_IN"}, .skeletons = {"anim_blue"}, .tracks = plain, .show = [this] { openGateIfUnlocked(); }};
    const Lid square{.saved = {"GREEN_PUT_IN"}, .skeletons = {"anim_square"}, .tracks = {.opening = "action_1", .openOnce = true},
                     .show = [this] { openGateIfUnlocked(); }};
    const Lid triangle{.saved = {"RED_PUT_IN"}, .skeletons = {"anim_triangle"}, .tracks = {.openOnce = true}};
    const Lid gate{.saved = {"DIORAMA_OPEN"}, .skeletons = {"anim_gate"}, .tracks = plain, .holds = {"bull"}, .atOnce = true, .show = [this] { showGate(); }};
    const Lid zebra{.saved = {"BRUSH_USED"}, .in = "cu_diorama", .skeletons = {"anim_clipper/anim_diorama"}, .tracks = {.shut = ""}, .holds = {"zebra"},
                    .works = [this] { return templateNumber() == 4 && isHORecorded("zebra"); }, .show = [this] { showZebra(); }};
    const std::string brush = "anim_clipper/brush";

    Loupe loupeState_ = Loupe::Useless;
    LoupeData loupe_;

    void onRoomOpened() override {
        arrange();
        add(blinds, gate, triangle, orb, square, zebra);
        add(shape("cr_blue_drag", "blue_balloon", "BLUE_ORB", orb, square), shape("cr_green_drag", "green_square", "GREEN_SQUARE", square, orb),
            Drag{.in = "cu_diorama", .catcher = "cr_brush_drag", .carried = "brush_drag", .opens = &zebra, .remark = "cr_zebra_bbt",
                 .liftSound = "BRUSH_UP", .backSound = "BRUSH_BACK", .onLift = [this] { hide(cu(brush)); }, .onBack = [this] { show(cu(brush)); }},
            Drag{.in = "cu_organizer", .catcher = "cr_magnifier_drag", .part = "magnifier", .liftSound = "MAGNIFIER_UP", .backSound = "MAGNIFIER_BACK",
                 .onDrop = [this] { switchMagnifierState(Loupe::OverAmber); }});
        if (templateNumber() > 1) // else its broken half only hangs there
            add(mask, Drag{.catcher = "cr_mask_drag", .part = "mask_left", .carried = "mask_drag", .opens = &mask, .remark = "cr_mask_bbt",
                           .liftSound = "MASK_SIDE_UP", .backSound = "MASK_SIDE_BACK"});
        whenOpened("cu_organizer", [this] { updateCUOrganizer(); });
        setGatherable({"flower_2"}, false);
        showBook();
    }

    void arrange() {
        leaveOpen(triangle);
        if (templateNumber() >= 2) leaveOpen(blinds, orb, square);
        if (templateNumber() >= 3) leaveOpen(mask);
        gate.saved.set(orb.saved && square.saved);
    }

    // --- The gate

    Drag shape(Name catcher, Name part, Name sound, const Lid& lock, const Lid& otherLock) {
        return {.catcher = catcher, .part = part, .opens = &lock, .to = {"DEST"}, .decoys = {"FAKE"}, .price = Price::Multiple, .liftSound = sound + "_UP",
                .backSound = sound + "_BACK", .onDecoy = [this, &otherLock](Name) { if (!otherLock.saved) showIdleBBT("BB_25_HO_4"); }};
    }

    void openGateIfUnlocked() {
        if (isOpen(orb) && isOpen(square) && !gate.saved) move(gate, true);
    }

    void showGate() {
        for (const char* catcher : {"cr_diorama", "cr_red_bbt", "cr_green_bbt", "cr_blue_bbt"}) setTouchable(catcher, !gate.saved);
    }

    void tryOpenDiorama() {
        showIdleBBT("BB_25_HO_1");
        play("anim_gate", "action_wnong").thenLoop("idle_1");
    }

    // --- The book and the zebra

    void showBook() {
        setTouchable("cr_book", templateNumber() == 4 && !bookMoved);
        setGatherable({"ostrich"}, bookMoved);
        if (templateNumber() < 4) return;
        setShown("ostrich_b_s1", !bookMoved);
        setShown("ostrich_b_s2", bookMoved);
    }

    void pushBook() {
        bookMoved.set();
        setTouchable("cr_book", false);
        setGatherable({"ostrich"}, true);
        act("ostrich_b_s1", "move");
    }

    // Until somebody asks for its stripes, the view says how it looks, and whether the brush is there.
    void showZebra() {
        if (zebra.saved) show("zebra/zebra_p");
        if (!checkCUName("cu_diorama")) return;
        hide(cu("zebra"));
        if (zebra.saved || zebra.works()) setShown(cu(brush), !zebra.saved);
        if (!zebra.saved && zebra.works()) loop(cu("anim_clipper/anim_diorama"), "idle_1");
        if (isHOTaken("zebra")) hide(cu("anim_clipper"));
    }

    void onHiddenObjectSetRecorded(Name object) override {
        if (object == "zebra") update(zebra);
    }

    // --- The loupe. Where it lies isn't saved.

    void updateCUOrganizer() {
        initLoupeData();
        if (templateNumber() < 3) switchMagnifierState(Loupe::Useless);
        else switchMagnifierState(isHOCanBeTaken("flower_2") ? Loupe::Lying : Loupe::PutBack);
    }

    void switchMagnifierState(Loupe state) {
        loupeState_ = state;
        const bool isHeld = state == Loupe::OverAmber || state == Loupe::GoingBack;
        for (const char* catcher : {"cr_flower_bbt", "cr_magnifier_drag"}) setTouchable(cu(catcher), state == Loupe::Lying);
        setGatherable({"flower_2"}, state == Loupe::OverAmber);
        setShown(cu("magnifier"), !isHeld);
        setShown(cu("magnifier_drag"), isHeld);
        setShown(cu("flower_2_patch1"), state <= Loupe::OverAmber);
        if (state <= Loupe::Lying) hide(cu("flower_2"));
        if (isHeld) moveLoupeTo(loupeGlide, getCUNodePos(state == Loupe::OverAmber ? "magnifier_dest" : "magnifier_origin"));
    }

    void putLoupeBack() {
        switchMagnifierState(Loupe::GoingBack);
        runAfter(loupeGlide, [this] {
            playSound("MAGNIFIER_BACK");
            switchMagnifierState(Loupe::PutBack);
        });
    }

    void initLoupeData() {
        Node *loupe = nodeOf(cu("magnifier_drag")), *picture = nodeOf(cu("magnifier_drag/clipping/background"));
        const Node* original = nodeOf(cu("back"));
        if (!loupe || !picture || !original || original->getBoundingBox().size.width <= 0) return;
        loupe_ = {loupe, picture, loupe->getPosition(), picture->getPosition(), picture->getBoundingBox().size.width / original->getBoundingBox().size.width};
    }

    void resetLoupeData() { loupe_ = {}; }

    void moveLoupeTo(float seconds, const Vec2& place) {
        if (!loupe_.loupe || !loupe_.picture) return;
        for (Node* node : {loupe_.loupe.get(), loupe_.picture.get()}) node->stopAllActions();
        loupe_.loupe->runAction(engine::moveTo(seconds, place));
        loupe_.picture->runAction(engine::moveTo(seconds, loupe_.pictureFor(place)));
    }

    // While it is carried it hangs under the dragger.
    void onDragNodePositionChanged(Node* node, const Vec2& position) override {
        if (!node || node != loupe_.loupe.get() || !loupe_.picture || !node->getParent() || !getCU()) return;
        loupe_.picture->setPosition(loupe_.pictureFor(getCU()->convertToNodeSpace(node->getParent()->convertToWorldSpace(position))));
    }

    // It glides on from where it was let go.
    void onDraggerSuccessDragNodeToDest(Node* node) override {
        const Vec2 letGo = node ? node->getPosition() : Vec2();
        HORoom::onDraggerSuccessDragNodeToDest(node);
        if (!node || node != loupe_.loupe.get() || loupeState_ != Loupe::OverAmber) return;
        node->setPosition(letGo);
        moveLoupeTo(loupeGlide, getCUNodePos("magnifier_dest"));
    }

    void onCloseupBeforeClosed(Name name, GameCloseup* closeup) override {
        HORoom::onCloseupBeforeClosed(name, closeup);
        if (name == "cu_organizer") resetLoupeData();
        if (name == "cu_diorama" && isMoving(&zebra)) stopSound("BRUSH_BRUSHING");
    }

    // --- The player

    void onTap(Name catcher) override {
        if (catcher == "cr_book" && pay(Price::Interaction)) pushBook();
        else if (catcher == "cr_diorama") tryOpenDiorama();
        else if (catcher == "cr_blue_bbt") showIdleBBT(orb.saved ? "BB_25_HO_3" : "BB_25_HO_2");
        else if (catcher == "cr_green_bbt") showIdleBBT(square.saved ? "BB_25_HO_3" : "BB_25_HO_2");
    }

    void onHiddenObjectTaken(HiddenObject* object) override {
        if (object && object->getObjectName() == "mask") show(getChildByPath(object->getVisualNode(), "mask_left"));
        HORoom::onHiddenObjectTaken(object);
    }

    void onFound(Name object) override {
        if (object == "mask") hide("anim_mask");
        if (object == "flower_2") putLoupeBack();
        if (object != "zebra") return;
        play(cu("anim_clipper/anim_diorama"), "idle_1");
        hide(cu("anim_clipper/anim_diorama/zebra_s"));
    }

    HintRules sceneHints() override {
        return {{true, {"cr_jalousie"}, "OPEN_THE_BLINDS"},
                {true, {"cr_mask_drag", "cr_mask_bbt"}, "DRAG_PART_OF_MASK"},
                {true, {"cr_blue_drag", "cr_blue_bbt"}, "INSERT_BLUE_CIRCLE"},
                {true, {"cr_green_drag", "cr_green_bbt"}, "INSERT_GREEN_SQUARE"},
                {isHOCanBeTaken("ostrich"), {"cr_book"}, "PUSH_THE_BOOK"}};
    }

    HintRules closeupHints(Name) override {
        return {{true, {"cr_brush_drag", "zebra_unpainted_hint_zone"}, "PAINT_THE_ZEBRA"},
                {loupeState_ == Loupe::Lying, {"magnifier", "flower_2_patch1"}, "AIM_MAGNIFIER_AT_AMBER"}};
    }
};

const SceneLogic<HOSafari> safariSearch{"HO_SAFARI", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
