#include "Classes/Locations/House/LC_LivingQuarters.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/Room.h"

// A recorder is taped under a chair. Once Zivuz has it and the second camera, the book can be laid out and its emblem fitted.
class CH33_LivingQuarters : public LC_LivingQuarters {
    // Only the states of rest are saved: that which a move leads to, as the move begins.
    enum class eCURecorderState { Taped, PeelingFirst, HalfTaped, PeelingSecond, Taken };
    // An item that is dropped on the scene is pending until the close-up has opened.
    enum class eCUBookOnTableState { Empty, BookPending, PuttingBook, BookLies, EmblemPending, FittingEmblem, LockShows, EnteringLock };
    using Recorder = eCURecorderState;
    using Book = eCUBookOnTableState;

    static constexpr Saved<Recorder> savedRecorder{"RECORDER_STATE"};
    static constexpr Saved<Book> savedBook{"BOOK_ON_TABLE_STATE"};
    static constexpr Flag recorderOffered{"LOGIC_INITED"}, zivuzCame{"ZIVUZ_CAME"}, zivuzGone{"ZIVUZ_GONE"};
    static constexpr const char *comingCurtain = "ZIVUZ_CAME", *goingCurtain = "ZIVUZ_GONE", *lock = "MG_OVERSEERS_BOOK_LOCK";

    Recorder recorder_{};
    Book book_{};

    static bool hasZivuzBoth() { return after("SECOND_SPY_CAM@USED") && after("AUDIO_RECORDER@USED"); }

    void onLCLogicOpened() override {
        recorder_ = savedRecorder;
        book_ = savedBook;
        if (after("BB_33_01@END") && once(recorderOffered)) enable("cr_cu_recorder");
        updateSceneStaticState();
        updateCharIdleStates();
        continueStory();
    }

    void updateSceneStaticState() {
        setShown("recorder", recorder_ != Recorder::Taken);
        for (const char* node : {"book_cl", "book_on_table_patch"}) setShown(node, book_ != Book::Empty);
    }

    void updateCharIdleStates() {
        if (!zivuzCame || zivuzGone) return;
        setCharState("CHAR_ZIVUZ", "State1");
        loop("CHAR_ZIVUZ", after("DLG_CH33_D08@END") && !hasZivuzBoth() ? "idle_2" : "idle_1");
    }

    void updateSceneDynamicState() override {
        if (between("AUDIO_RECORDER@TAKEN", "BB_33_02@END")) return showStoryBBT("BB_33_02");
        if (after("BB_33_02@END") && !zivuzCame) return runCurtain(comingCurtain);
        if (zivuzCame && before("DLG_CH33_D08@END")) return runStoryDialog("DLG_CH33_D08");
        if (hasZivuzBoth() && before("DLG_CH33_D09@END")) return runStoryDialog("DLG_CH33_D09");
        if (after("DLG_CH33_D09@END") && !zivuzGone) return runCurtain(goingCurtain);
        if (zivuzGone && before("BB_33_06@END")) return showStoryBBT("BB_33_06");
    }

    // --- Zivuz and the items

    void onQVCharSATouched(Name, Name) override {
        if (after("DLG_CH33_D08@END") && !hasZivuzBoth()) runIdleDialog("DLG_CH33_IDLE_ZIVUZ_06");
    }

    void holdHandOut() { play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2"); }

    void onIBItemAdded(Name item) override {
        LC_LivingQuarters::onIBItemAdded(item);
        if (item == "AUDIO_RECORDER") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item == "SECOND_SPY_CAM") handOver("cr_cam_consumer", "action_2_c");
        if (item == "AUDIO_RECORDER") handOver("cr_recorder_consumer", "action_2_r");
        if (item == "OLD_BOOK") takeToTable("cr_book_consumer", Book::BookPending, Book::BookLies);
        if (item == "FULL_EMBLEM") takeToTable("cr_emblem_consumer", Book::EmblemPending, Book::LockShows);
    }

    void handOver(Name catcher, Name track) {
        disable(catcher);
        if (!hasZivuzBoth()) {
            play("CHAR_ZIVUZ", track).locked().hudLocked().then([this] { holdHandOut(); });
            return;
        }
        play("CHAR_ZIVUZ", track).thenLoop("idle_1");
        continueStory();
    }

    void takeToTable(Name catcher, Book pending, Book rest) {
        disable(catcher);
        book_ = pending;
        savedBook.set(rest);
        openCloseupFrom("cu_book_on_table");
    }

    // --- The close-ups

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup == "cu_book_on_table") updateCUBookOnTableState(book_);
        if (closeup == "cu_recorder") updateCURecorderState(recorder_);
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_book_on_table") return;
        if (book_ == Book::BookPending) updateCUBookOnTableState(Book::PuttingBook);
        if (book_ == Book::EmblemPending) updateCUBookOnTableState(Book::FittingEmblem);
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != "cu_recorder" || recorder_ != Recorder::Taken) return;
        updateSceneStaticState();
        checkReceivedItems();
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "OLD_BOOK") updateCUBookOnTableState(Book::PuttingBook);
        if (item == "FULL_EMBLEM") updateCUBookOnTableState(Book::FittingEmblem);
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_first_scotch") updateCURecorderState(Recorder::PeelingFirst);
        if (catcher == "cr_second_scotch") updateCURecorderState(Recorder::PeelingSecond);
        if (catcher == "cr_book_lock_mg_cu") enterLock();
    }

    void updateCURecorderState(Recorder state) {
        recorder_ = state;
        setSwipeable(cu("cr_first_scotch"), state == Recorder::Taped);
        setSwipeable(cu("cr_second_scotch"), state == Recorder::HalfTaped);
        Node* recorder = nodeOf(cu("anim_clipper/anim_recorder"));
        if (!recorder) return;
        const auto peel = [&](Name track, Recorder rest) {
            savedRecorder.set(rest);
            play(recorder, track).locked().then([this, rest] { updateCURecorderState(rest); });
        };
        switch (state) {
        case Recorder::Taped: return loop(recorder, "idle_1");
        case Recorder::PeelingFirst: return peel("action_1", Recorder::HalfTaped);
        case Recorder::HalfTaped: return loop(recorder, "idle_2");
        case Recorder::PeelingSecond:
            receive("AUDIO_RECORDER");
            disable("cr_cu_recorder");
            act(cu("red_light"), "off");
            return peel("action_2", Recorder::Taken);
        case Recorder::Taken:
            loop(recorder, "idle_3");
            return closeCU(1);
        }
    }

    void updateCUBookOnTableState(Book state) {
        book_ = state;
        for (const char* catcher : {"cr_table_bbt", "cr_book_consumer_cu"}) setEnabled(cu(catcher), state == Book::Empty);
        for (const char* catcher : {"cr_cover_bbt", "cr_emblem_consumer_cu"}) setEnabled(cu(catcher), state == Book::BookLies);
        Node* book = nodeOf(cu("anim_clipping/anim_book"));
        if (!book) return;
        const auto put = [&](Name catcher, Name track, Book rest) {
            disable(catcher);
            savedBook.set(rest);
            play(book, track).locked().then([this, rest] {
                updateCUBookOnTableState(rest);
                updateSceneStaticState();
            });
        };
        switch (state) {
        case Book::Empty:
        case Book::BookPending: return loop(book, "idle_1");
        case Book::PuttingBook: return put("cr_book_consumer", "action_1", Book::BookLies);
        case Book::BookLies:
        case Book::EmblemPending:
            if (reportOnce("CH33_BOOK_USED")) enable("cr_emblem_consumer");
            return loop(book, "idle_2");
        case Book::FittingEmblem: return put("cr_emblem_consumer", "action_2", Book::LockShows);
        case Book::LockShows:
            loop(book, "idle_3");
            return after("BB_33_17@END") ? offerLock() : showStoryBBT("BB_33_17");
        case Book::EnteringLock: return;
        }
    }

    void offerLock() {
        openErrand(lock, "cr_book_lock_mg");
        enable(cu("cr_book_lock_mg_cu"));
        disable("cr_cu_book_on_table");
    }

    void enterLock() {
        if (!payForPuzzle(lock)) return closeCU();
        book_ = Book::EnteringLock;
        teleportToScene(lock, "DEFAULT");
    }

    // --- Dialogs, texts, curtains and leaving

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH33_D08") {
            holdHandOut();
            enable("cr_cam_consumer", "cr_recorder_consumer");
            unlockScene("CONTROL_ROOM");
        }
        if (dialog == "DLG_CH33_D09") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_33_02") continueStory();
        if (text == "BB_33_06") enable("cr_cu_book_on_table", "cr_book_consumer", "cr_creative_hub_blocker");
        if (text == "BB_33_17") updateCUBookOnTableState(Book::LockShows);
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id == comingCurtain) {
            getSession()->applyCurrentSceneModeSPAlignment();
            zivuzCame.set();
            placeHere("CHAR_ZIVUZ");
            updateCharIdleStates();
        }
        if (id == goingCurtain) {
            zivuzGone.set();
            removeCharFromCurrentScene("CHAR_ZIVUZ");
            if (SessionParallaxerNode* view = getSession()->getSessionParallaxer()) view->alignSession(0);
        }
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        if (id == comingCurtain || id == goingCurtain) continueStory();
    }

    void onLeaveCurrentScene(Name nextScene) override {
        if (book_ != Book::EnteringLock || nextScene != lock) return;
        book_ = Book::LockShows;
        closeCU();
    }
};

const SceneLogic<CH33_LivingQuarters> ch33LivingQuarters{"LIVING_QUARTERS", {"CH33"}};
