// A shelf of curios behind a palm branch. The lever from the skull opens the jack-in-the-box; an album is leafed through, a doll put together.

#include "Classes/HiddenObjects/HORoom.h"
#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Nodes/QVTutorialArrow.h"
#include "Classes/SceneTools/SessionFreezer.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/actions/Instants.h"

class HOFoyerShelf : public HORoom {
    static constexpr int dollParts = 4, albumPages = 3;
    static constexpr Flag arranged{"TPL_INITED"}, dollAssembled{"MATRESHKA_ASSEMBLED"}, leafingKnown{"ALBUM_GE_SWIPE_TUTORIAL_ENDED"},
        arrowIsFirst{"FIRST_TUTORIAL_ARROW_PLAY", true};
    static constexpr Saved<int> partsPlaced{"MATRESHKA_ASSEMBLE_STATE"};

    const Lid::Tracks tracks{.shut = "idle1", .open = "idle2", .closing = "action2", .shutOnce = true, .openOnce = true};
    const Lid branch{.saved = {"BRANCH_REMOVED"}, .skeletons = {"anim_branch"}, .tracks = {.shut = "idle1", .open = "", .shutOnce = true},
                     .opener = "cr_branch", .price = Price::Interaction, .openSound = "LEAVES_MOVE", .holds = {"cat", "chess_4", "satellite_phone", "snowball"}, .atOnce = true,
                     .interaction = "MOVEBRANCH", .show = [this] { showBranch(); }};
    const Lid pot{.saved = {"GOLDPOT_OPENED"}, .skeletons = {"anim_jar"}, .tracks = tracks, .opener = "cr_goldpot", .price = Price::Interaction,
                  .openSound = "POT_OPEN", .liesOver = "cu_goldpot", .hint = "MOVE_GOLDPOT_COVER", .interaction = "OPENPOT"};
    const Lid medalBox{.saved = {"ANCHORBOX_OPENED"}, .skeletons = {"anim_boxcover"}, .tracks = tracks, .opener = "cr_anchor", .closer = "cr_anchor",
                       .openSwipe = "GE_SWIPE_UP", .closeSwipe = "GE_SWIPE_DOWN", .openSound = "ANCHOR_BOX_OPEN", .closeSound = "ANCHOR_BOX_CLOSE",
                       .interaction = "MEDALBOX", .show = [this] { setGatherable({"anchor"}, !isShut(medalBox)); }};
    const Lid skull{.saved = {"SCULL_OPENED"}, .skeletons = {"anim_skull"}, .tracks = tracks, .opener = "cr_scull", .price = Price::Interaction,
                    .openSound = "SKELETON_OPEN", .interaction = "GETHARLEQUIN", .show = [this] { showLever(); }};
    const Lid jackBox{.saved = {"LEVER_USED"}, .skeletons = {"anim_harleyquin"}, .tracks = tracks, .openSound = "HARLEQUIN_OPEN", .holds = {"harleyquin"},
                      .show = [this] { showJackBox(); }};
    const std::array<Strings, albumPages> pages{
        Strings{"guitar", "tower", "elephant_5"}, Strings{"pyramide", "camel", "umbrella", "tram", "dolphin"}, Strings{"mask_5", "clock", "windmill"}};

    bool jackShakes_ = false, dollMoves_ = false, pageTurns_ = false;
    int page_ = 0;      // from 1; 0 is the cover
    int swipeStep_ = 0; // the way that a swipe which has begun would leaf

    void onRoomOpened() override {
        if (once(arranged) && templateNumber() > 1) {
            for (const Lid* lid : {&branch, &pot, &skull, &jackBox}) lid->saved.set();
            if (templateNumber() > 3) dollAssembled.set();
        }
        if (dollAssembled) partsPlaced.set(dollParts);
        add(branch, pot, medalBox, skull, jackBox);
        add(Drag{.catcher = "cr_lever_in_scull", .part = "lever_in_scull_broken", .carried = "lever_drag", .liftSound = "HANDLE_UP",
                 .backSound = "HANDLE_BACK", .interaction = "GETHARLEQUIN", .step = 2, .onDrop = [this] { move(jackBox, true); }});
        for (int part = 1; part <= dollParts; ++part)
            add(Drag{.in = "cu_matreshka", .catcher = "cr_" + dollPart(part), .part = dollPart(part), .price = Price::Multiple,
                     .liftSound = "RUSSIAN_DOLL_PIECE_UP", .backSound = "RUSSIAN_DOLL_PIECE_BACK", .dropSound = "RUSSIAN_DOLL_ANIM" + std::to_string(part),
                     .interaction = "ASSEMBLEMATR", .step = 2 * part - 1, .onDrop = [this, part] { placeDollPart(part); }});
        addRemarks({{"BB_1_HO_01", "GETHARLEQUIN"}, {"BB_1_HO_07", "ASSEMBLEMATR"}});
        showDoll();
        if (templateNumber() == 1) runTutorial("HO_HINT_PRIMARY");
    }

    // The album lies behind it.
    void showBranch() {
        setShown("anim_branch", !isOpen(branch));
        setReachable("cu_album", isOpen(branch));
    }

    void showLever() {
        setShown("lever_in_scull_broken", isOpen(skull) && !jackBox.saved);
        setTouchable("cr_lever_in_scull", isOpen(skull) && !jackBox.saved);
    }

    void showJackBox() {
        showLever();
        setTouchable("cr_harleyquin", isShut(jackBox));
        if (isHOCanBeTaken("harleyquin")) setShown("harleyquin", isOpen(jackBox));
    }

    void onTap(Name catcher) override {
        swipeStep_ = 0;
        if (catcher == "cr_harleyquin" && !std::exchange(jackShakes_, true)) {
            act("anim_harleyquin", "shake");
            showIdleBBT("BB_1_HO_01");
        }
        if (catcher == "cr_m_base") showIdleBBT("BB_1_HO_07");
        if (catcher == "cr_prev_page") leaf(-1);
        if (catcher == "cr_next_page") leaf(1);
        if (SessionFreezer* freezer = getSession()->getSessionFreezer(); freezer && catcher == "cr_swipezone" && !pageTurns_) freezer->receiveMistouch();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_1_HO_01") jackShakes_ = false;
    }

    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        if (node == "anim_harleyquin" && event == "harleyquin") setGatherable({"harleyquin"}, true);
    }

    // --- Close-ups

    void onCloseupBeforeOpened(Name name, GameCloseup* closeup) override {
        HORoom::onCloseupBeforeOpened(name, closeup);
        if (name == "cu_matreshka") showDoll();
        if (name != "cu_album") return;
        page_ = 0;
        pageTurns_ = false;
        playSound("ALBUM_OPEN");
        leaf(1);
        pauseAlbum(true);
        play("anim_album_bck", "action_1").thenLoop("idle_2");
    }

    void onCloseupOpened(Name name, GameCloseup* closeup) override {
        if (name != "cu_album") return;
        pauseAlbum(false);
        if (!leafingKnown) {
            playAlbumTutorailArrow(arrowIsFirst ? 0.5f : 3);
            arrowIsFirst.set(false);
        }
        // A swipe may begin on a picture.
        for (const Strings& page : pages)
            for (Name picture : page)
                if (auto* object = nodeOf<HiddenObject>(cu(picture))) object->setIsHOSwallowTouch(false);
    }

    void onCloseupBeforeClosed(Name name, GameCloseup* closeup) override {
        HORoom::onCloseupBeforeClosed(name, closeup);
        if (name != "cu_album") return;
        playSound("ALBUM_CLOSE");
        play("anim_album_bck", "action_2").thenLoop("idle_1");
    }

    void onCloseupCatcherClickDown(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override {
        if (name == "cu_matreshka" && !canPay(Price::Multiple)) return;
        HORoom::onCloseupCatcherClickDown(name, closeup, catcher, touch, event);
        if (catcher->checkCatcherName("cr_swipe_left")) swipeStep_ = 1;
        if (catcher->checkCatcherName("cr_swipe_right")) swipeStep_ = -1;
    }

    // --- The album

    void onCloseupCatcherMoved(Name name, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) override {
        // A finger that has come down on a picture may slip further without turning the page.
        const float threshold = sessions::screenSize().height * (isAnyHOSelected() ? 0.1f : 0.02f);
        if (!touch || !swipeStep_ || !catcher->checkCatcherName("cr_swipezone")) return;
        if (std::abs(touch->location.x - touch->start.x) > threshold) leaf(std::exchange(swipeStep_, 0));
    }

    void leaf(int step) {
        const int from = page_, to = page_ + step;
        if (pageTurns_ || to < 1 || to > albumPages) return;
        if (from > 0) playSound("ALBUM_PAGE");
        if (from > 0 && step > 0) leafingKnown.set();
        page_ = to;
        setPageTurning(true);
        interruptAllHints();
        play(cu("anim_album"), step > 0 ? "page" + std::to_string(to) : "page" + std::to_string(from) + "b").then([this] { setPageTurning(false); });
        reportCustomHOInteractionMetric("SCROLLALBUM", to);
    }

    void setPageTurning(bool turning) {
        pageTurns_ = turning;
        for (int page = 1; const Strings& pictures : pages) setGatherable(pictures, page++ == page_ && !turning);
        for (const char* catcher : {"cr_swipezone", "cr_swipe_left", "cr_swipe_right", "cr_prev_page", "cr_next_page"}) setEnabled(cu(catcher), !turning);
    }

    void pauseAlbum(bool paused) {
        if (auto* album = nodeOf<BSpineAnimation>(cu("anim_album"))) album->setAnimationPaused(paused);
    }

    // Again and again, for as long as the close-up is there.
    void playAlbumTutorailArrow(float delay) {
        auto* arrow = nodeOf<QVTutorialArrow>(cu("tutorial_swipe_arrow"));
        if (!arrow) return;
        getCU()->runActionAfter(engine::call([this, arrow] {
            if (leafingKnown) return;
            arrow->play();
            playAlbumTutorailArrow(arrow->getMoveTime() + 3);
        }), delay);
    }

    // --- The doll

    static std::string dollPart(int part) { return "m_part_" + std::to_string(part); }

    void showDoll() {
        setShown("matreshka_assembled", dollAssembled);
        setShown("matreshka_disassembled", !dollAssembled);
        setGatherable({"heart"}, dollAssembled && !dollMoves_);
        if (!checkCUName("cu_matreshka")) return;

        for (int part = 1; part <= dollParts; ++part) {
            setShown(cu(dollPart(part)), part > partsPlaced);
            setTouchable(cu("cr_" + dollPart(part)), part == partsPlaced + 1 && !dollMoves_);
        }
        setTouchable(cu("cr_m_base"), !dollAssembled);
        if (dollMoves_) return;
        loop(cu("anim_clipper/anim_matreshka"), "idle_" + std::to_string(partsPlaced));
        if (!dollAssembled || !nodeOf(cu("heart/heart_top"))) return;
        setSlotShown(cu("anim_clipper/anim_matreshka"), "heart", false);
        show(cu("heart/heart_top"));
    }

    void placeDollPart(int part) {
        partsPlaced.set(part);
        dollAssembled.set(part == dollParts);
        dollMoves_ = true;
        showDoll();
        play(cu("anim_clipper/anim_matreshka"), "action_" + std::to_string(part - 1)).then([this] {
            dollMoves_ = false;
            showDoll();
        });
    }

    // --- Hints

    HintRules sceneHints() override {
        const bool needsLever = isHOCanBeTaken("harleyquin") && !jackBox.saved;
        return {{true, {"cr_branch"}, "MOVE_PALM_TREE_BRANCH"},
                {needsLever, {"cr_lever_in_scull", "cr_harleyquin"}, "ATTACH_LEVER_TOJLACK_IN_THE_BOX"},
                {needsLever, {"cr_scull"}, "OPEN_SCULL_WITH_LEVER"},
                {isHOCanBeTaken("anchor") && isShut(medalBox), {"cr_anchor"}, "OPEN_BOX_WITH_MEDAL"}};
    }

    HintRules closeupHints(Name closeup) override {
        if (closeup == "cu_matreshka" && !dollAssembled) {
            const std::array<std::string, dollParts> parts{"BOTTOM", "LITTLE", "MIDDLE", "BIG"};
            const int placed = std::clamp<int>(partsPlaced, 0, dollParts - 1);
            return {{true, {"cr_" + dollPart(placed + 1), "cr_m_base"}, "PLACE_" + parts[static_cast<size_t>(placed)] + "_PART_INTO_MATRYOSHKA"}};
        }
        const auto wanted = std::ranges::find_if(pages, [this](const Strings& page) { return isAnyListed(page); });
        if (closeup != "cu_album" || wanted == pages.end()) return {};
        const bool isBack = wanted - pages.begin() + 1 < page_;
        return {{isBack, {"cr_prev_page"}, page_ == 3 ? "SWIPE_TO_2ND_PAGE_FROM_3RD" : "SWIPE_TO_1ST_PAGE_FROM_2ND"},
                {!isBack, {"cr_next_page"}, page_ == 2 ? "SWIPE_TO_3RD_PAGE_FROM_2ND" : "SWIPE_TO_2ND_PAGE_FROM_1ST"}};
    }
};

const SceneLogic<HOFoyerShelf> foyerShelfSearch{"FOYER_SHELF_HO", {"TPL_1", "TPL_2", "TPL_3", "TPL_4", "TPL_5"}};
