#include "Classes/HiddenObjects/Rooms/Overlook/HOOverlook.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Nodes/QVTutorialArrow.h"
#include "Classes/SceneTools/SessionFreezer.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

using std::to_string;

namespace {

const std::string organizer = "cu_rotating_organizer", wheel = "anim_clipper/anim_whell";
constexpr int turningTrack = 0, littleBoxTrack = 1, ragTrack = 2;

const struct Key {
    std::string name, sounds; // how their names begin
} rightKey{"key_tambourine_4", "KEY_DIAMOND"}, wrongKeys[]{{"key_club_3", "KEY_CLUBS"}, {"key_heart_1", "KEY_HEARTH"}, {"key_peak_2", "KEY_SPADES"}};

constexpr struct {
    const char *closeup, *bug;
} bugs[]{{"cu_rotating_organizer", "bug_1"}, {"cu_watering_pot", "bug_2"}, {"cu_wood_box", "bug_3"}};

std::string triesWith(const std::string& key) { return key + "_COUNT_TRY"; }
bool isCover(const QVCatcherNode* catcher) { return catcher && (catcher->checkCatcherName("cr_rag_on") || catcher->checkCatcherName("cr_box_closed")); }

} // namespace

void HOOverlook::addCloseups() {
    woodBox.saved.initially = isAbsent("wheel");
    setAsideForDecoy("wheel", woodBox.saved);
    littleBoxOpen.initially = templateNumber() > 1;
    ragOff.initially = figurine.saved.initially = templateNumber() > 3;
    if (templateNumber() > 2) chest.saved.set(Chest::Open);

    whenOpened(woodBox.in, [this] {
        isKeyInLock_ = false;
        for (const Key& key : wrongKeys) show(cu(key.name));
    });
    add(woodBox, chest, figurine);
    addKeys();
    add(Drag{.in = chest.in, .catcher = "cr_wood_knife_dragger", .part = "wood_knife", .opens = &figurine, .remark = "cr_wooden_figurine_bbt",
             .liftSound = "KNIFE_UP", .backSound = "KNIFE_BACK"});
    addDouble("anvil_2", cu(chest.skeleton), {"anvil"});
    addDouble("wooden_figurine", cu(chest.skeleton), {"wooden_figurine"});
    if (templateNumber() == 4)
        addSlots("wooden_figurine", cu(chest.skeleton), {"mc100", "cat_1m16", "cat_2m16", "mc1", "mc2", "mc3", "mc4", "cat_41m16", "cat_40m16"});

    for (const Strings& objects : onShelves)
        for (Name object : objects) addDouble(object, cu(wheel), {object == "anvil_3" ? "anvil" : object});
    addSlots("scissors", cu(wheel), {"scissors_shadow_2", "scissors_shadow_2_L", "scissors_shadow_3", "scissors_shadow_3_L", "scissors_shadow_3_open"});
    whenOpened(organizer, [this] { showShelf(); });
    showShelf();

    // The three bugs have one name for their doubles.
    for (const auto& [closeup, bug] : bugs)
        whenOpened(closeup, [this, bug] {
            hide(cu(bug));
            setShown(cu("anim_bug"), isToBeSeen(bug));
        });
}

void HOOverlook::tapInCloseup(Name catcher) {
    if (catcher == "cr_latch" && pay(Price::Interaction)) moveChest(Chest::Unlatched, "action_1", "METAL_BOX_UNLOCK");
    else if (catcher == "cr_chest_cl" && chest.saved == Chest::Latched) moveChest(Chest::Latched, "shake", "METAL_BOX_SHAKE");
    else if (catcher == "cr_chest_cl" && pay(Price::Interaction)) moveChest(Chest::Open, "action_2", "METAL_BOX_OPEN");
    else if (catcher == "cr_rotate_up") turnShelf(-1);
    else if (catcher == "cr_rotate_down") turnShelf(1);
    else if (catcher == "cr_rag_on") uncover(ragOff, "op_rag", ragTrack, "CLOTH_SCISSORS");
    else if (catcher == "cr_box_closed") uncover(littleBoxOpen, "op_cov", littleBoxTrack, "WOOD_SLIDE");
}

void HOOverlook::onFound(Name object) {
    if (std::ranges::any_of(bugs, [&](const auto& each) { return object == each.bug; })) hide(cu("anim_bug"));
}

// --- The wood box

void HOOverlook::addKeys() {
    const auto dragOf = [this](const Key& key) {
        return Drag{.in = woodBox.in, .catcher = "cr_" + key.name, .part = key.name, .liftSound = key.sounds + "_UP",
                    .backSound = key.sounds + "_BACK", .dropSound = key.sounds + "_UNLOCK",
                    .onLift = [this] { stopHint(cu("cr_" + rightKey.name)); }};
    };
    Drag right = dragOf(rightKey);
    right.opens = &woodBox;
    right.remark = "cr_lock_bbt";
    add(right);

    // A wrong one is free, but mustn't give itself away by being lifted without energy.
    for (const Key& key : wrongKeys) {
        Drag wrong = dragOf(key);
        wrong.price = Price::Free;
        wrong.canLift = [] { return canPay(Price::Combination); };
        wrong.onDrop = [this, &key] { tryWrongKey(key.name, key.sounds + "_BACK"); };
        add(wrong);
    }
}

void HOOverlook::showWoodBox() {
    // From afar it looks locked until the key has been turned, even with nothing in it.
    for (const char* node : {"key_tambourine", "lock"}) setShown(node, !keyTurned);
    for (const Key& key : wrongKeys) setTouchable(cu("cr_" + key.name), woodBox.works() && isShut(woodBox));
}

void HOOverlook::tryWrongKey(Name key, Name backSound) {
    sessions::profile().setSessionInt(triesWith(key), sessions::profile().getSessionInt(triesWith(key), 0) + 1);
    isKeyInLock_ = true;
    update(woodBox);
    play(cu(woodBox.skeletons.front()), std::string("action_key_") + key.back()).then([this, key, backSound] {
        if (checkCUName(woodBox.in) && isKeyInLock_) returnWrongKey(key, backSound);
    });
}

void HOOverlook::returnWrongKey(Name key, Name backSound) {
    showIdleBBT(sessions::profile().getSessionInt(triesWith(key), 0) < 2 ? "BB_HO_15_06" : "BB_HO_15_07");
    const auto arrive = [this, key, backSound] {
        isKeyInLock_ = false;
        hide(cu(key + "_drag"));
        show(cu(key));
        update(woodBox);
        playSound(backSound);
    };
    Node *home = nodeOf(cu(key)), *twin = nodeOf(cu(key + "_drag")), *lock = nodeOf(cu(key + "_in_lock"));
    if (!home || !twin || !lock) return arrive();
    twin->setPosition(lock->getPosition());
    twin->setVisible(true);
    const float seconds = keyReturnSpeed_ * lock->getPosition().distance(home->getPosition()) / sessions::screenSize().height;
    twin->runAction(engine::sequence(engine::moveTo(seconds, home->getPosition()), engine::call(arrive)));
}

// --- The chest

void HOOverlook::moveChest(Chest state, Name track, Name sound) {
    playSound(sound);
    move(chest, state, track);
}

void HOOverlook::showChest() {
    setShown("cu_box_close", chest.saved != Chest::Open);
    setShown("cu_box_open", chest.saved == Chest::Open);
    setTouchable(cu("cr_latch"), isAt(chest, Chest::Latched));
    setTouchable(cu("cr_chest_cl"), isAt(chest, Chest::Latched) || isAt(chest, Chest::Unlatched));
    setGatherable(inChest, isAt(chest, Chest::Open));
    update(figurine);
}

void HOOverlook::showFigurine() {
    const bool isInView = isAt(chest, Chest::Open) && !isMoving(&figurine);
    setGatherable({"wooden_figurine"}, isInView && figurine.saved);
    if (!checkCUName(chest.in)) return;
    if (isInView) loop(cu(chest.skeleton), figurine.saved ? "idle_4" : "idle_3");
    if (!isHOCanBeTaken("wooden_figurine")) setShown(cu("wood_knife"), isTrashHO("wooden_figurine"));
}

// --- The organizer

void HOOverlook::showShelf() {
    const int position = shelfPosition();
    for (int each = 0; each < shelfCount; ++each) {
        setShown("cu_pos_" + to_string(each), each == position);
        if (!isShelfMoving_) setGatherable(onShelves[each], each == position);
    }
    if (!ragOff) setGatherable({"scissors"}, false);
    if (!littleBoxOpen) setGatherable({"gold_tooth"}, false);
    setShown("cu_pos_0/scissors_cl", !ragOff);
    setShown("cu_pos_1/close", !littleBoxOpen);
    if (!checkCUName(organizer)) return;

    setTouchable(cu("cr_rag_on"), !isShelfMoving_ && position == 0 && !ragOff && isHOCanBeTaken("scissors"));
    setTouchable(cu("cr_box_closed"), !isShelfMoving_ && position == 1 && !littleBoxOpen && isHOCanBeTaken("gold_tooth"));
    for (const char* catcher : {"cr_rotate_down", "cr_rotate_up"}) setTouchable(cu(catcher), !isShelfMoving_);
    if (isShelfMoving_) return;
    loop(cu(wheel), "idle_" + to_string(position + 1), turningTrack);
    if (littleBoxOpen) loop(cu(wheel), "idle_op_cov", littleBoxTrack);
    if (ragOff) loop(cu(wheel), "idle_op_rag", ragTrack);
}

void HOOverlook::turnShelf(int step) {
    const int from = shelfPosition(), to = (from + step + shelfCount) % shelfCount;
    shelf.set(to);
    setGatherable(onShelves[from], false);
    moveShelf("rot_" + to_string(from + 1) + "_" + to_string(to + 1), turningTrack, "WOOD_ROLL");
}

void HOOverlook::uncover(const Flag& uncovered, Name track, int trackIndex, Name sound) {
    if (!pay(Price::Interaction)) return showShelf();
    uncovered.set();
    interruptAllHints();
    moveShelf(track, trackIndex, sound);
}

void HOOverlook::moveShelf(Name track, int trackIndex, Name sound) {
    isShelfMoving_ = true;
    showShelf();
    playSound(sound);
    play(cu(wheel), track, trackIndex).then([this] {
        isShelfMoving_ = false;
        showShelf();
    });
}

void HOOverlook::onCloseupOpened(Name name, GameCloseup* closeup) {
    HORoom::onCloseupOpened(name, closeup);
    auto* arrow = nodeOf<QVTutorialArrow>(cu("tutorial_swipe_arrow"));
    if (arrow && name == organizer) arrow->play();
}

// A finger that pulls at a cover doesn't turn the organizer as well.
void HOOverlook::onCloseupCatcherClickDown(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) {
    HORoom::onCloseupCatcherClickDown(name, closeup, catcher, touch, event);
    if (isCover(catcher)) disable(cu("cr_rotate_down"), cu("cr_rotate_up"));
}

void HOOverlook::onCloseupCatcherClickCanceled(Name, GameCloseup*, QVCatcherNode* catcher, Touch*, Event*) {
    if (isCover(catcher)) showShelf();
}

void HOOverlook::onCloseupCatcherClickUp(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) {
    HORoom::onCloseupCatcherClickUp(name, closeup, catcher, touch, event);
    excuseTurn(catcher, event);
}

void HOOverlook::onCloseupCatcherGestureCompleted(Name name, GameCloseup* closeup, QVCatcherNode* catcher, eQVCatcherType type, Name gesture,
                                                  Touch* touch, Event* event) {
    HORoom::onCloseupCatcherGestureCompleted(name, closeup, catcher, type, gesture, touch, event);
    excuseTurn(catcher, event);
}

// Turning it again and again is no blind tapping.
void HOOverlook::excuseTurn(const QVCatcherNode* catcher, Event* event) {
    SessionFreezer* freezer = getSession() ? getSession()->getSessionFreezer() : nullptr;
    if (!freezer || !event || !catcher || !catcher->getName().starts_with("cr_rotate_")) return;
    freezer->clearMissclickingCount();
    event->stop();
}

// --- Hints

HORoom::HintRules HOOverlook::closeupHints(Name closeup) {
    if (closeup == woodBox.in) {
        const std::string key = "cr_" + rightKey.name;
        return {{isHOCanBeTaken("wheel"), {key, "cr_lock_bbt"}, "UNLOCK_WOOD_BOX"}};
    }
    if (closeup == chest.in) {
        const bool needsChest = isAnyLeft(inChest) || isHOCanBeTaken("wooden_figurine");
        return {{needsChest, {"cr_latch"}, "UNLOCK_CHEST"},
                {needsChest, {"cr_chest_cl"}, "OPEN_CHEST"},
                {true, {"cr_wood_knife_dragger", "cr_wooden_figurine_bbt"}, "MAKE_WOODEN_FIGURINE"}};
    }
    if (closeup != organizer) return {};
    return {{shelfPosition() == 0 && !ragOff && isHOCanBeTaken("scissors"), {"hint_rag"}, "RAISE_HANDKERCHIEF", HintRule::MarksPlace},
            {shelfPosition() == 1 && !littleBoxOpen && isHOCanBeTaken("gold_tooth"), {"hint_box_tooth"}, "OPEN_LITTLE_BOX", HintRule::MarksPlace},
            {std::ranges::any_of(onShelves, [this](const Strings& objects) { return isAnyListed(objects); }), {"cr_rotate_down"}, "ROTATE_ORGANIZER"}};
}
