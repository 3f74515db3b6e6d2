#pragma once

#include "Classes/Sessions/Scripts/LCSessionLogic.h"

// What every location and every room is built on: the hooks in a short form, and the words that only rooms need.
// Classes/Rooms/README.md tells how a room is written.
class RoomLogic : public LCSessionLogic {
public:
    // ===== Hooks. The long form of each has done its own work, so there is no base to call but the location's, where that has one.

    // The location sets its props up, and then the room its story.
    virtual void onLocationOpened() {}
    virtual void onLCLogicOpened() {}

    virtual void onCatcherClickDown(Name catcher) {}
    virtual void onCatcherClickUp(Name catcher) {}
    virtual void onCloseupCatcherClickDown(Name closeup, Name catcher) {}
    virtual void onCloseupCatcherClickUp(Name closeup, Name catcher) {}
    // A swipe counts as a tap, unless the room says otherwise.
    virtual void onCatcherGestureCompleted(Name catcher, Name gesture) { onCatcherClickUp(catcher); }
    virtual void onCloseupCatcherGestureCompleted(Name closeup, Name catcher, Name gesture) { onCloseupCatcherClickUp(closeup, catcher); }

    virtual void onInventorySystemAddItem(Name item) {}
    virtual void onInvItemConsumed(Name item) {}
    virtual void onCloseupInvItemConsumed(Name closeup, Name item) {}

    virtual void onCloseupBeforeOpened(Name closeup) {}
    virtual void onCloseupOpened(Name closeup) {}
    virtual void onCloseupBeforeClosed(Name closeup) {}
    virtual void onCloseupClosed(Name closeup) {}

    virtual void onDialogStarts(Name dialog) {}
    // Marks have general names, so ask for the dialog as well.
    virtual void onDialogSpeechMarkTriggered(Name dialog, Name mark) {}
    // The answer is the one whose "@CHOICE" has been reported.
    virtual void onDialogChoiceSelected(Name dialog, Name answer) {}
    virtual void onDialogStartCompleting(Name dialog) {}
    virtual void onDialogCompleted(Name dialog) {}

    // ===== Words, beside those of ScriptWords

    using LCSessionLogic::nodeOf;
    Node* nodeOf(const Thing& thing) const override;
    static bool isOneOf(std::string_view name, Names names);
    // From its beginning, also while it plays.
    void replaySound(Name sound);
    // A moment of darkness, in which characters come and go: see onSceneCurtainFadeInFinish.
    static void runCurtain(Name id, float fadeIn = 0.375f, float hold = 0, float fadeOut = 0.375f);
    // As a story step: it eases in, unless it is taken up again after an interruption.
    void runCutscene(Name cutscene, bool easeOut = true) { runCSPlayer(cutscene, before(cutscene + "@START"), easeOut); }
    // As the scene opens, and so without easing in; unless it has had to wait for its energy.
    void runCutsceneOnArrival(Name cutscene);
    // For one that another room or chapter begins with. Unpaid, the story waits; on the way out, the next visit pays.
    static bool payFor(Name cutscene);
    // Without the energy there is only the notice: the room isn't closed for it.
    static bool payForPuzzle(Name minigame);
    // The phone chimes and a story text says so. The HUD is locked: unlock it when that text ends.
    void announceMessage(Name text);
    // A card that tells the time: see onTransitionEffectFinish.
    static void showTitleCard(Name effect);

    // --- Characters. "Here" is this scene in this mode.
    void placeHere(Name character, Name state = "State1");
    void placeHere(Names characters, Name state = "State1");
    static void setCharState(Name character, Name state);
    bool isHere(Name character) const { return isCharOnCurrentScene(character); }
    bool isHere(Name character, Name state) const;
    // Out of every scene, wherever they are.
    static void sendAway(Name character);
    static void sendAway(Names characters);
    // Only one who is here in that state; true where it was so.
    bool dismiss(Name character, Name state);
    // An idle dialog.
    void chat(Cases dialogs);

    // --- Items and close-ups
    // It waits as a gift until checkReceivedItems, or the closing of a close-up, shows it.
    static void receive(Name item);
    static bool isLastReceived(Name item);
    // Out of the catcher that opens it, "cr_" and its name, or out of another.
    bool openCloseupFrom(Name closeup, Name catcher = {});
    // One of the room's own, whatever item is being looked at.
    bool isRoomCUOpen() const;
    // Between a close-up's opening and the use of the item that has opened it.
    static float itemUseDelay();
    // Enables or disables a catcher together with its gestures.
    void setSwipeable(const Thing& catcher, bool enabled);
    // While a catcher is being pressed: the thing shows and follows the finger, to that catcher's "DRAG_DEST_POLY" or back.
    void carry(const Thing& thing, bool mayLand = true);
    // An arrow that shows a gesture, after half a second.
    void playArrow(const Thing& arrow);
    void stopArrow(const Thing& arrow);
    // Things before the scene, such as a hand, and the catchers on them: they stay nearly in place while the room pans, and at 1 quite.
    void holdUp(Names things, float steadiness);

    // --- Ways
    static void unlockScene(Name scene);
    // On the way out no location is locked, which might be behind the player by now: the room's next opening sees to that.
    static void lockScene(Name scene);
    // Out of this room, and with the arrow that points there, which a lock may have taken along.
    void reopenWay(Name scene);
    // The errand to a hidden-object scene or a mini-game: the scene, and the catcher that leads there.
    void openErrand(Name scene, Name catcher);
    void closeErrand(Name scene, Name catcher);
    // Unpaid, the first only refuses the move; the second lets the player do nothing else.
    enum class OnTheWay { Optional = 1, Mandatory = 2 };
    static void addTransitionCS(Name scene, Name mode, Name cutscene, OnTheWay kind);
    // As the player takes an exit: a text that has begun is over then, and its "@END" is reported, as the next chapter counts on it.
    static bool leavesAfter(Name text);
    // At once and in its saved mode, with no cutscene and no hook of leaving by an exit.
    static void openScene(Name scene);
    // As the player walks into it: no scene is opened for it.
    static void enterChapter(Name chapter);
    // On the way out, by whichever exit: its first scene opens.
    static void leaveForChapter(Name chapter, std::string& scene, std::string& mode);
    // Its first scene opens.
    static void openChapter(Name chapter);
    // It opens with that cutscene, which is paid for here. Unpaid, the story waits.
    static void payAndOpenChapter(Name cutscene, Name chapter);
    // They shake when the locked way to that scene is tapped, and then loop what they looped before, or else their rest, if they have one.
    void addDoors(Name scene, Names doors, Name rest = {});

    // --- Tutorials and achievements
    static void runTutorial(Name tutorial);
    static bool isTutorialCompleted(Name tutorial);
    // Tutorials are on, and this one isn't completed.
    static bool isTutorialDue(Name tutorial);
    static void achieve(Name achievement);
    static bool canCollect(Name collection, Name collectible);

    // ===== The long forms. A room that needs more of one overrides it, and calls it.

    void onLCLogicOpened(Name sceneID, const BValue::Map& params, GameSession* session) override;
    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherGestureCompleted(QVCatcherNode* catcher, eQVCatcherType type, Name gesture, Touch* touch, Event* event) override;
    void onCloseupCatcherClickDown(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCloseupCatcherClickUp(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCloseupCatcherGestureCompleted(Name name, GameCloseup* closeup, QVCatcherNode* catcher, eQVCatcherType type, Name gesture, Touch* touch,
                                          Event* event) override;
    void onInventorySystemAddItem(Name item, int count, const Vec2& from) override { onInventorySystemAddItem(item); }
    void onInvItemConsumed(Name item, const Vec2& point) override { onInvItemConsumed(item); }
    void onCloseupInvItemConsumed(Name name, Name item, const Vec2& point) override { onCloseupInvItemConsumed(name, item); }
    void onCloseupBeforeOpened(Name name, GameCloseup* closeup) override;
    void onCloseupOpened(Name name, GameCloseup* closeup) override { onCloseupOpened(name); }
    void onCloseupBeforeClosed(Name name, GameCloseup* closeup) override;
    void onCloseupClosed(Name name, GameCloseup* closeup) override;
    void onDialogStarts(DialogNode* dialog, Name dialogID) override;
    void onDialogSpeechMarkTriggered(DialogNode* dialog, Name mark) override;
    void onDialogChoiceSelected(DialogNode* dialog, Name dialogID, Name choiceID, Name storyID) override;
    void onDialogStartCompleting(DialogNode* dialog, Name dialogID) override;
    void onDialogCompleted(DialogNode* dialog, Name dialogID) override;
    // These two work the doors.
    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override;
    void onSpineAnimTrackComplete(Name node, Name track) override;

private:
    struct Door {
        std::string node, scene, rest;
    };
    std::vector<Door> doors_;
    // For the length of a ClickDown hook.
    struct Press {
        QVCatcherNode* catcher = nullptr;
        Vec2 place;
    } press_;
};
