#pragma once

#include "Classes/Sessions/Scripts/GameContainerDelegate.h"
#include "Classes/Sessions/Scripts/Playing.h"
#include "Classes/Sessions/Scripts/Saved.h"

#include <initializer_list>

// The words that every script is written in: rooms, close-ups, hidden-object scenes and mini-games.
// Like the operations below them, they pass over what the scene doesn't have. Scripts use an operation only where no word says the same:
// to let a node fade in or out, for its place, for a lock.
class ScriptWords : public GameContainerDelegate {
public:
    using Name = const std::string&;
    using Names = std::initializer_list<const char*>;
    // The first whose condition holds is meant; none where none does.
    using Cases = std::initializer_list<std::pair<bool, const char*>>;

    // A node or a catcher: its name or path, cu("name") for one in the open close-up, the node itself, or, in a room, "CHAR_KAT".
    struct Thing {
        Thing(const char* itsName) : name(itsName) {}
        Thing(std::string itsName) : name(std::move(itsName)) {}
        Thing(Node* itsNode) : node(itsNode) {}

        std::string name;
        Node* node = nullptr;
        bool isInCloseup = false;
    };
    static Thing cu(Name name);
    virtual Node* nodeOf(const Thing& thing) const;
    // Null for one of another kind: nodeOf<engine::Label>(cu("display")).
    template <class Kind> Kind* nodeOf(const Thing& thing) const { return dynamic_cast<Kind*>(nodeOf(thing)); }

    // --- The story
    static bool after(std::string_view point);
    static bool before(std::string_view point) { return !after(point); }
    static bool between(std::string_view first, std::string_view second) { return after(first) && before(second); }
    // Taken, and not used yet.
    static bool holds(Name item) { return between(item + "@TAKEN", item + "@USED"); }
    static void report(Name point);
    // Unless it is reached; true where it was reported now.
    static bool reportOnce(Name point);

    // --- What is remembered
    // True the first time, when it sets the flag. It comes last in a condition.
    static bool once(const Flag& flag);
    static void begin(const Deed& deed) { deed.started.set(); }
    // Completes its hints too.
    static void finish(const Deed& deed);
    static bool isUnfinished(const Deed& deed) { return deed.started && !deed.finished; }
    // Finishes those that were begun and left; true where there was one.
    template <class... More> static bool repair(const Deed& deed, const More&... more) {
        bool repaired = isUnfinished(deed);
        if (repaired) finish(deed);
        ((repaired |= repair(more)), ...);
        return repaired;
    }
    static void completeHint(Name interestPoint, Name hint);

    // --- Nodes and catchers
    void setShown(const Thing& thing, bool shown);
    template <class... Things> void show(const Things&... things) { (setShown(things, true), ...); }
    // Shows it and answers it.
    Node* shown(const Thing& thing);
    template <class... Things> void hide(const Things&... things) { (setShown(things, false), ...); }
    void setSlotShown(const Thing& skeleton, Name slot, bool shown) { setSpineAnimSlotVisibility(nodeOf(skeleton), slot, shown); }
    // This is saved.
    void setEnabled(const Thing& catcher, bool enabled);
    template <class... Things> void enable(const Things&... catchers) { (setEnabled(catchers, true), ...); }
    template <class... Things> void disable(const Things&... catchers) { (setEnabled(catchers, false), ...); }
    bool isEnabled(Name catcher) const { return getCatcherEnabled(catcher); }
    void enableGestures(const Thing& catcher);

    // --- Tracks. With an index, a skeleton's other tracks go on.
    Playing play(const Thing& skeleton, Name track);
    Playing play(const Thing& skeleton, Name track, int index);
    void loop(const Thing& skeleton, Name track) { startTrack(nodeOf(skeleton), track, true); }
    void loop(const Thing& skeleton, Name track, int index) { runMixedSpineAnimation(nodeOf(skeleton), track, index, true); }
    void loop(const Thing& skeleton, Cases tracks) { loop(skeleton, firstOf(tracks)); }
    // An action track, of any node.
    Playing act(const Thing& thing, Name track);
    // Nothing that was to follow them happens.
    template <class... Tracks> void stop(const Thing& thing, const Tracks&... tracks) const { (stopTrack(nodeOf(thing), tracks), ...); }

    // Empty where no condition holds.
    static std::string firstOf(Cases cases);

private:
    engine::TrackEntry* startTrack(Node* node, Name track, bool looped, int index = -1);
    static void stopTrack(Node* node, Name track);
};
