#pragma once

#include "Classes/HiddenObjects/HOSessionLogic.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"

#include <deque>
#include <map>
#include <set>

// The base of the story's hidden-object rooms, and the words they are written in. README.md beside it tells how.
// A room describes its props as records, which this class works: it pays, saves, plays, switches catchers, keeps objects out of reach
// and puts hints out. What is saved is saved as a move begins, so a room that is left half way comes back with the move done.
class HORoom : public HOSessionLogic {
public:
    using Then = std::function<void()>;
    using Condition = std::function<bool()>;
    enum class Price { Free, Interaction, Combination, Multiple };

    // A flag, or with numbered("DOOR_STATE", 2) a number: that one for open, and 0 for shut.
    struct LidFlag : Flag {
        constexpr LidFlag(const char* name, bool initially = false, const char* tag = nullptr) : Flag{name, initially, tag} {}
        constexpr LidFlag(const Flag& flag) : Flag(flag) {}
        operator bool() const { return openAs ? saved::load(tag, name, initially ? openAs : 0) != 0 : Flag::operator bool(); }
        void set(bool open = true) const { openAs ? saved::store(tag, name, open ? openAs : 0) : Flag::set(open); }

        int openAs = 0;
    };
    static constexpr LidFlag numbered(const char* name, int openAs, const char* tag = nullptr) {
        LidFlag flag(name, false, tag);
        flag.openAs = openAs;
        return flag;
    }

    // Something that is open or shut: a lid, a door, a drawer, a curtain. Everything but what is saved may be left out.
    struct Lid {
        struct Tracks {
            std::string shut = "idle_1", opening = "action", open = "idle_2", closing = {};
            int index = -1;                         // where the skeleton's other tracks go on
            bool shutOnce = false, openOnce = false; // a rest is looped, unless it plays once and then stands
        };
        LidFlag saved;
        std::string in = {};                          // the close-up in which it is
        Strings skeletons = {};                       // all play the same tracks
        Tracks tracks = {};
        std::string opener = {}, closer = {};         // catchers, which may be the same. Without a closer it stays open.
        std::string openSwipe = {}, closeSwipe = {};  // the one gesture that works; else all of the catcher's
        Price price = Price::Free;                    // of opening
        std::string openSound = {}, closeSound = {};
        Strings holds = {}, hides = {};               // objects that are within reach while it is open, and while it is shut
        bool atOnce = false;                          // what it holds is within reach as soon as it begins to open
        bool locks = false;                           // the scene takes no touches while it moves
        std::string leadsTo = {};                     // a close-up whose catcher works only while it is open
        std::string liesOver = {};                    // a close-up whose catcher its opener covers: a hint at that one means the lid
        std::string hint = {};                        // the action that such a hint is reported as
        std::string interaction = {};                 // reported with step 1 as it opens, with 2 as it closes
        Condition works = {};                         // else its catchers are off
        std::function<void(bool opens)> onMove = {};  // as it begins to move
        Then show = {};                               // whatever else depends on it: called when it begins to move, and when it rests
    };

    // Something with more states, which are the values of an enumeration, saved as their numbers.
    template <class State> struct Prop {
        Saved<State> saved;
        std::string in = {}, skeleton = {};
        std::map<State, std::string> rests = {};
        bool restsOnce = false; // they are looped, unless they play once and then stand
        bool locks = false;     // the scene takes no touches while it moves
        Then show = {};         // sets catchers, nodes and objects by isAt; called when it begins to move, and when it rests
    };

    // A part that is carried to a polygon of its catcher. It is lifted only with the energy for it, and paid for when it arrives.
    struct Drag {
        std::string in = {}, catcher;
        std::string part = {};                 // hidden while it is carried, and once it has arrived
        std::string slotOf = {};               // the skeleton, if the part is a slot
        std::string carried = {};              // the node that follows the finger, if that isn't the part's name with "_drag"; may be the part
        Strings shadows = {};                  // nodes that go and come with the part
        const Lid* opens = nullptr;            // it is the tool for that: there while that is shut, and of use while that works
        std::string remark = {};               // a catcher on what it opens, which is on while the tool's is
        Strings to = {"DRAG_DEST_POLY"}, decoys = {};
        Price price = Price::Combination;
        std::string liftSound = {}, backSound = {}, dropSound = {};
        std::string interaction = {};          // reported with the step as it is lifted, and with the next as it arrives
        int step = 1;
        Condition canLift = {}, canDrop = {};  // without the latter it is carried, but always flies back
        Then onLift = {}, onBack = {}, onDrop = {};
        std::function<void(Name polygon)> onDropAt = {}, onDecoy = {};
    };

    // What to do next, where nothing can be pointed at by itself: tap or swipe the one thing, or drag the first to the second.
    // A rule whose first thing can't be touched as things are is passed over, unless that only marks a place, and may be hidden.
    struct HintRule {
        bool applies;
        Strings at;
        std::string action = {}; // for the report; several with blanks between
        enum { IsTouched, MarksPlace } first = IsTouched;
    };
    using HintRules = std::vector<HintRule>;

    // ===== What it hears. Whoever overrides one of these calls it too.
    void onSessionLogicOpened(Name sceneID, const BValue::Map& params, GameSession* session) override;
    void onSessionLogicClosed(Name sceneID, GameSession* session, Name nextSceneID) override;
    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherGestureCompleted(QVCatcherNode* catcher, eQVCatcherType type, Name gesture, Touch* touch, Event* event) override;
    void onCloseupCatcherClickDown(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCloseupCatcherClickUp(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCloseupCatcherGestureCompleted(Name name, GameCloseup* closeup, QVCatcherNode* catcher, eQVCatcherType type, Name gesture, Touch* touch,
                                          Event* event) override;
    void onCloseupBeforeOpened(Name name, GameCloseup* closeup) override;
    void onCloseupBeforeClosed(Name name, GameCloseup* closeup) override;
    void onDraggerSuccessDragNodeToDest(Node* node) override { onMultipleDraggerSuccessDragNodeToDestPoly(node, {}); }
    void onMultipleDraggerSuccessDragNodeToDestPoly(Node* node, Name polygon) override;
    void onMultipleDraggerFakedDrag(Node* node, Name polygon) override;
    void onDraggerReturnDragNodeToOrigin(Node* node) override;
    void onHiddenObjectTaken(HiddenObject* object) override;
    void onBlackBarStart(Name text) override;
    void generateHintsDataForInteractiveObjAfterAutoGenerateHintFailed(Hints& hints) override { follow(sceneHints(), {}, hints); }
    void generateHintsDataForCUInteractiveObjAfterAutoGenerateHintFailed(Name closeup, Hints& hints) override { follow(closeupHints(closeup), closeup, hints); }
    bool isGenerateHitToOpenCU(Name closeup) override { return !shutLidOver(closeup); }
    void onGenerateHitOverCONotForOpenCU(Name closeup) override;

protected:
    // ===== The room's own hooks
    // Gives the template its first state, and adds the props.
    virtual void onRoomOpened() = 0;
    // On a catcher that is no lid's, in the scene or in a close-up. A swipe on a close-up's own catcher opens that.
    virtual void onTap(Name catcher) {}
    virtual void onSwipe(Name catcher, Name gesture) { onTap(catcher); }
    virtual void onFound(Name object) {}
    virtual HintRules sceneHints() { return {}; }
    virtual HintRules closeupHints(Name closeup) { return {}; }

    // ===== Words
    // Lids and props are shown as they were saved: now, and whenever their close-up opens. They are members of the room; drags are copied.
    template <class... Records> void add(Records&&... records) { (addOne(std::forward<Records>(records)), ...); }
    // The texts that remark on an interaction, each reported as its step 0.
    void addRemarks(std::map<std::string, std::string> interactionByText) { remarks_.merge(interactionByText); }
    // Slots of a skeleton, or a node, that belong to an object under another name: they are seen while it is, and go when it is found.
    // With cu(), in whichever close-up has them.
    void addSlots(Name object, const Thing& skeleton, Strings slots) { showDouble(doubles_.emplace_back(object, skeleton, std::move(slots))); }
    void addPatch(Name object, const Thing& node) { addSlots(object, node, {}); }
    // The same where they are all that is seen of it: its own node, beside them, is hidden until it flies to the list.
    void addDouble(Name object, const Thing& node, Strings slots = {}) { showDouble(doubles_.emplace_back(object, node, std::move(slots), true)); }
    // Each time that close-up opens, in the order of adding, like its lids and props.
    void whenOpened(Name closeup, Then show) { updates_.emplace(closeup, std::move(show)); }
    // For what a template begins with; before they are added.
    template <class... Lids> static void leaveOpen(const Lids&... lids) { (lids.saved.set(), ...); }
    // Templates may share what is saved. Where the object is only a decoy, its props look as if nobody had touched them, and what other
    // templates have saved of them stays. Before they are added.
    template <class... Values> void setAsideForDecoy(Name object, Values&... saved) {
        if (isTrashHO(object)) ((saved.name = perTemplate(std::string(saved.name) + "_")), ...);
    }
    // The same, and where it isn't even a decoy they look as if it had been found.
    template <class... Flags> void setAsideUnlessAskedFor(Name object, Flags&... saved) {
        if (isTemplateHO(object)) return;
        ((saved.name = perTemplate(std::string(saved.name) + "_"), saved.initially = isAbsent(object)), ...);
    }

    // --- Lids and props. While one moves it is neither open nor shut, nor at any state; what is saved is where it is going.
    bool isMoving(const void* record) const { return moving_.contains(record); }
    bool isOpen(const Lid& lid) const { return lid.saved && !isMoving(&lid); }
    bool isShut(const Lid& lid) const { return !lid.saved && !isMoving(&lid); }
    template <class State> bool isAt(const Prop<State>& prop, State state) const { return prop.saved == state && !isMoving(&prop); }
    // For nothing.
    void move(const Lid& lid, bool open);
    template <class State> void move(const Prop<State>& prop, State state, Name track) {
        prop.saved.set(state);
        moving_.insert(&prop);
        update(prop);
        playMove(&prop, thing(prop.in, prop.skeleton), track, prop.locks, [this, &prop] { update(prop); });
    }
    template <class State> void put(const Prop<State>& prop, State state) {
        prop.saved.set(state);
        moving_.erase(&prop);
        update(prop);
    }
    // When something else that it depends on has changed.
    void update(const Lid& lid);
    template <class State> void update(const Prop<State>& prop) {
        if (!isMoving(&prop) && prop.rests.contains(prop.saved)) rest(thing(prop.in, prop.skeleton), prop.rests.at(prop.saved), prop.restsOnce);
        if (prop.show) prop.show();
    }

    // Plays it once and leaves its last picture standing, unless that stands already.
    void stand(const Thing& skeleton, Name track, int index = -1);

    // --- Objects and catchers. A hint at what is switched off goes out.
    void setGatherable(const Strings& objects, bool gatherable);
    // Neither asked for nor a decoy.
    bool isAbsent(Name object) const { return !isTemplateHO(object) && !isTrashHO(object); }
    bool isAnyLeft(const Strings& objects) const;
    bool isAnyListed(const Strings& objects) const;
    // With all its gestures, or with the one alone.
    void setTouchable(const Thing& catcher, bool touchable, Name gesture = {});
    // Only while something is left in it.
    void setReachable(Name closeup, bool reachable) { setTouchable(catcherOf(closeup), reachable && isCUEnabled(closeup)); }
    // From its catcher, where that is of a kind that doesn't open it by itself.
    void enter(Name closeup) { openCloseup(closeup, calculateCatcherStartPos(catcherOf(closeup))); }
    void stopHint(const Thing& at) { interruptHintToNode(nodeOf(at)); }

    // --- Small things. Where the energy is lacking, these two tell the player.
    static bool pay(Price price);
    static bool canPay(Price price);
    // 3 for "TPL_3".
    int templateNumber() const;
    // The name of a value that is saved for each template apart: its id follows the prefix.
    const char* perTemplate(Name prefix) { return savedNames_.emplace_back(prefix + getTemplateID()).c_str(); }
    // Held once, and given back at the latest when the room is left.
    void lockHintBtn();
    void unlockHintBtn();
    // The sound of something that the finger turns: it lasts as long as this is called again and again.
    void keepSounding(Name sound);
    void endSounding();
    static void runTutorial(Name tutorial);
    // Adds the hint of the first rule that applies; for the hooks that go before the listed objects.
    void follow(const HintRules& rules, Name closeup, Hints& hints);

private:
    struct Double {
        std::string object;
        Thing node;
        Strings slots;
        bool standsIn = false;
    };

    void addOne(const Lid& lid);
    void addOne(const Drag& drag);
    template <class State> void addOne(const Prop<State>& prop) {
        updates_.emplace(prop.in, [this, &prop] { update(prop); });
        update(prop);
    }
    // A temporary would be gone by the time it is looked at.
    void addOne(const Lid&&) = delete;
    template <class State> void addOne(const Prop<State>&&) = delete;
    // Nothing where that close-up isn't open.
    Thing thing(Name closeup, Name name) const;
    void rest(const Thing& skeleton, Name track, bool once, int index = -1);
    void playMove(const void* record, const Thing& skeleton, Name track, bool locks, Then atRest, int index = -1);
    void showDouble(const Double& drawn);
    // False where the catcher is no lid's.
    bool workLid(Name closeup, Name catcher);
    const Lid* shutLidOver(Name closeupID) const;
    void lift(Name closeup, QVCatcherNode& catcher, const Touch& touch);
    void showPart(const Drag& drag, bool shown);
    Thing carriedBy(const Drag& drag) const;
    // At rest there is only the part.
    void hideCarried(const Drag& drag);
    // Null where the node is none that this class carries.
    const Drag* endDrag(Node* node);

    std::vector<const Lid*> lids_;
    std::deque<Drag> drags_;
    std::multimap<std::string, Then> updates_; // by close-up
    std::set<const void*> moving_;
    std::map<std::string, std::string> remarks_;
    std::vector<Double> doubles_;
    std::deque<std::string> savedNames_;
    std::string sounding_;
    bool locksHintBtn_ = false;
    const Drag* drag_ = nullptr;
    Vec2 dragHome_;
};
