// The recorder in the security room. With Lucas's watch beside it, its clock is set to the moment he died: hour, minute, then second.

#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/CloseupLogic.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Random.h"
#include "engine/render/DrawNode.h"
#include "engine/text/Label.h"

#include <algorithm>

// The fields are set one at a time, and mode_ tells which one the plus and minus buttons wind.
// Play fades the display out, swaps the picture, fades it in and then judges the field in
// makeStep: a right value moves the mode on, a wrong one keeps it. A right second reports
// CU_FOOTAGE_END, which comes back through onStoryPointReached and ends in a zoom or in closing.
class CH4_CU_Footage : public CloseupLogic, public MainSessionGuiListener, public StoryLineListener {
public:
    CH4_CU_Footage() {
        if (hud()) hud()->addMainGuiListener(this);
        sessions::story().addStoryLineListener(this);
    }

    ~CH4_CU_Footage() override {
        if (hud()) hud()->delMainGuiListener(this);
        freeCasualSoundGroup(sounds);
    }

private:
    enum class eTimeEditMode { None, Hour, Minute, Second };
    using enum eTimeEditMode;
    // PlayTag and NoiseTag both run on the display. Separate tags let freezePicture stop the noise
    // from inside the play sequence without cutting that sequence off before its verdict.
    enum ActionTag { PlayTag, NoiseTag, BlinkTag, LineTag };

    // label is the node's name under "timestamp/". start is used until editing begins, range is
    // the modulus for winding, and current always lies from 0 to range - 1 when wound.
    struct Field {
        const char* label;
        Saved<int> saved;
        int start, range;
        int current = 0, target = 0;
    };

    static constexpr const char *sounds = "CH_4_SECURITY", *hints = "CH04_OFFICE_WITH_ADMIRAL_3";
    static constexpr Saved<eTimeEditMode> savedMode{"FOOTAGE_EDIT_MODE"};
    static constexpr Flag editingBegun{"MODE_INITED"}, watchPlaced{"WATCH_PLACED"};
    static constexpr engine::Color3 white{255, 255, 255}, red{255, 0, 0}, green{0, 255, 0};
    // In seconds of the day. Between the second and the third the camera was jammed.
    static constexpr int dawn = 21900, noiseBegins = 49400, noiseEnds = 49695, dusk = 67320;

    Field hour_{"hour", {"CU_FOOTAGE_CURRENT_HOUR"}, 17, 24}, minute_{"minute", {"CU_FOOTAGE_CURRENT_MINUTE"}, 35, 60},
        second_{"second", {"CU_FOOTAGE_CURRENT_SECOND"}, 29, 60};
    eTimeEditMode mode_ = None;
    bool playAllowed_ = true; // not twice at the same time
    float stripeSpeed_ = 0;   // percent of the screen's height in a second

    // The order matters: parseSceneParams fills the targets by index from a list of hour, minute
    // and second.
    std::array<Field*, 3> fields() { return {&hour_, &minute_, &second_}; }
    // Null in mode None, that is before the first edit, so callers that can run then have to
    // check.
    Field* edited() { return mode_ == Hour ? &hour_ : mode_ == Minute ? &minute_ : mode_ == Second ? &second_ : nullptr; }
    // The start time 17:35:29 gives 61200 + 2100 + 29 = 63329. The limits above read the same way:
    // 49400 is 13:43:20 and 49695 is 13:48:15.
    int timeOfDay() const { return hour_.current * 3600 + minute_.current * 60 + second_.current; }

    // --- Opening

    void onCULogicOpened(GameCloseup*) override {
        cacheCasualSoundGroup(sounds);
        parseSceneParams();
        initCloseup();
    }

    void parseSceneParams() {
        const GameContainer* outer = getContainer()->getPrevContainer();
        const auto* room = outer ? dynamic_cast<const SessionLogic*>(outer->getContainerDelegate()) : nullptr;
        if (!room) return;
        // Without a DOUBLE here the speed stays 0 and runLinesAnim draws the stripes but leaves
        // them still.
        if (const BValue& speed = room->getSessionParam("cu_ftg_stripe_speed_percent"); speed.checkType(BValue::DOUBLE)) stripeSpeed_ = speed.getFloat();

        const BValue& time = room->getSessionParam("lukas_deathtime");
        if (!time.checkType(BValue::VECTOR)) return;
        const BValue::Vector& numbers = time.getValueVector();
        // The list is taken whole or not at all; with a wrong size or type all three targets stay
        // 0.
        if (numbers.size() != 3 || !std::ranges::all_of(numbers, [](const BValue& number) { return number.checkType(BValue::INT); })) return;
        for (size_t i = 0; i < numbers.size(); ++i) fields()[i]->target = numbers[i].getInt();
    }

    void initCloseup() {
        switchEditMode(savedMode);
        if (editingBegun) {
            setButtonsEnabled(true);
            // The tap has already done its work if editing has begun, so a hint for it that is
            // still active is closed.
            if (InterestPointsManager::getInstance().checkIsHintActive(hints, "FOOTAGE_TAP")) completeHint(hints, "FOOTAGE_TAP");
        } else {
            enable("cr_tapzone");
            for (const Field* field : fields()) {
                setLabelColor(*field, red);
                // Start values are written only while editing hasn't begun; later openings would
                // otherwise throw away what the player has wound. Both branches then load current
                // from saved.
                field->saved.set(field->start);
            }
        }
        for (Field* field : fields()) field->current = field->saved;
        updateWatchesState();
    }

    void onCloseupBeforeOpened(Name name, GameCloseup* closeup) override {
        CloseupLogic::onCloseupBeforeOpened(name, closeup);
        setEnabled("cr_consumer_watches", holds("LUKAS_WATCH"));
        updateDisplayScreen();
        updateTimestamp();
        runLinesAnim();
        // Stopping the stripes right after they are laid out gives a still picture, as nothing is
        // playing yet.
        pauseLinesAnim();
    }

    // --- The watch

    void onCloseupOpened(Name, GameCloseup*) override {
        // Catches a watch that counts as used but was never laid down here. watchPlaced is set
        // before the animation starts, so a later opening doesn't play it again.
        if (after("LUKAS_WATCH@USED") && !watchPlaced) placeWatch();
    }

    void onInvItemConsumed(Name item, const Vec2&) override {
        if (item != "LUKAS_WATCH") return;
        disable("cr_consumer_watches");
        placeWatch();
    }

    void placeWatch() {
        completeHint(hints, "FOOTAGE_PUT_WATCH");
        watchPlaced.set();
        play("anim_clipper/anim_watches", "action").then([this] { updateWatchesState(); });
    }

    void updateWatchesState() {
        show("anim_clipper");
        play("anim_clipper/anim_watches", watchPlaced ? "idle_1" : "idle_0");
    }

    // --- The buttons

    void setButtonsEnabled(bool enabled) {
        for (const char* button : {"cr_btn_minus", "cr_btn_play", "cr_btn_plus"}) setEnabled(button, enabled);
    }

    void setButtonPressed(const QVCatcherNode& catcher, bool pressed) {
        constexpr std::string_view prefix = "cr_btn_";
        if (before("LUKAS_WATCH@USED") || !catcher.getName().starts_with(prefix)) return;
        // "cr_btn_minus" loses its 7 leading characters and gives "buttons/button_minus", with
        // "buttons/button_minus_pressed" as its other look. Exactly one of the two is visible
        // after the call.
        const std::string button = "buttons/button_" + catcher.getName().substr(prefix.size());
        Node *up = nodeOf(button), *down = nodeOf(button + "_pressed");
        if (!up || !down) return;
        up->setVisible(!pressed);
        down->setVisible(pressed);
    }

    void onCatcherClickDown(QVCatcherNode* catcher, Touch*, Event*) override {
        // Play doesn't go down while this time has already been played. The release is still
        // handled and answers with a remark.
        if (playAllowed_ || !catcher->checkCatcherName("cr_btn_play")) setButtonPressed(*catcher, true);
    }

    void onCatcherClickCanceled(QVCatcherNode* catcher, Touch*, Event*) override { setButtonPressed(*catcher, false); }

    void onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) override {
        Name name = catcher->getName();
        if (before("LUKAS_WATCH@USED")) return name == "cr_tapzone" ? showIdleBBT("BB_4_49") : void();
        setButtonPressed(*catcher, false);
        if (name == "cr_btn_minus") wind(-1, "CU_FOOTAGE_MINUS_BTN");
        if (name == "cr_btn_plus") wind(1, "CU_FOOTAGE_PLUS_BTN");
        if (name == "cr_btn_play") onButtonPlayPressed();
        if (name == "cr_tapzone") showIdleBBT("BB_4_27");
    }

    void onBlackBarFinish(Name text) override {
        // Editing starts when this remark has finished, not at the tap that called it up. Until
        // then the buttons aren't enabled from here.
        if (text != "BB_4_27") return;
        completeHint(hints, "FOOTAGE_TAP");
        setButtonsEnabled(true);
        enable("cr_watches");
        disable("cr_tapzone");
        switchEditMode(Hour);
        // Needed for the hour alone: switchEditMode whitens only the minute and the second.
        setLabelColor(hour_, white);
        editingBegun.set();
    }

    // Saves the mode at once, so a reopened close-up goes on with the same field. A new field may
    // be played without winding it first, hence the reset of playAllowed_.
    void switchEditMode(eTimeEditMode mode) {
        playAllowed_ = true;
        mode_ = mode;
        savedMode.set(mode);
        if (mode == Minute || mode == Second) setLabelColor(*edited(), white);
        runModeLabelAnim();
    }

    void wind(int step, Name sound) {
        playAllowed_ = true;
        if (Field* field = edited()) {
            // range is added before the remainder so that stepping down from 0 stays positive:
            // hour 0 gives (0 - 1 + 24) % 24 = 23, and minute 59 plus 1 gives 0. Nothing is
            // carried to the neighbouring field.
            field->current = (field->current + step + field->range) % field->range;
            field->saved.set(field->current);
        }
        playCasualSound(sounds, sound);
        updateTimestamp();
    }

    // --- Playing a second of the footage

    void onButtonPlayPressed() {
        // The exchange reads and clears in one go. After a wrong try it stays false until the
        // player winds, so the same time can't be played twice.
        if (!std::exchange(playAllowed_, false)) return showIdleBBT("BB_4_44");
        playCasualSound(sounds, "CU_FOOTAGE_PLAY_BTN");
        Node* display = nodeOf("display");
        const Field* field = edited();
        if (!display || !field) return;

        // Must be judged before the second advances below. While the second is edited, one less
        // than the target also counts, since playing lands on the target: for 20, both 19 and 20
        // are right.
        const bool isRight = field->current == field->target || (mode_ == Second && field->current == field->target - 1);
        // Every play moves the second on, in whichever mode, and wraps 59 to 0 without touching
        // the minute. This step isn't saved; only winding saves.
        second_.current = (second_.current + 1) % second_.range;
        lockTouches();
        lockMainGui();
        setButtonsEnabled(false);
        steadyLabel(*field, white);
        display->setCascadeOpacity(true);
        const auto conclude = [this, isRight] {
            unlockTouches();
            unlockMainGui();
            makeStep(isRight);
        };
        // The whole takes 1.7 seconds. The picture changes at 0.3 while the display is faded out,
        // the timestamp follows at 1.4 and the verdict comes last, when touches and the main
        // interface are unlocked again.
        runTagged(*display, PlayTag,
                  engine::sequence(engine::fadeOut(0.3), engine::call([this] { onDisplayHided(); }), engine::delay(0.3), engine::fadeIn(0.3), engine::delay(0.5),
                                   engine::call([this] { onDisplayEndPlay(); }), engine::delay(0.3), engine::call(conclude)));
    }

    void onDisplayHided() {
        removeLinesAnim();
        runLinesAnim();
        // Has to come before runNoizeAnim, which shows and hides some of the same children that
        // this call resets.
        updateDisplayScreen();
        const bool isJammed = timeOfDay() >= noiseBegins && timeOfDay() <= noiseEnds;
        if (isJammed) runNoizeAnim();
        playCasualSound(sounds, isJammed ? "CU_FOOTAGE_NOISE" : "CU_FOOTAGE_POOL_FOOTAGE");
    }

    void onDisplayEndPlay() {
        updateTimestamp();
        // For hour and minute the picture stops here. For the second it runs on until makeStep,
        // which freezes it only if the try was wrong.
        if (mode_ != Second) freezePicture();
    }

    void makeStep(bool isRight) {
        // edited() can't be null here: onButtonPlayPressed has checked it, and the mode doesn't
        // change while the touches are locked.
        steadyLabel(*edited(), isRight ? green : red);
        if (isRight && mode_ == Second) {
            profile().setSceneUnlock("SECURITY", false);
            return report("CU_FOOTAGE_END");
        }
        setButtonsEnabled(true);
        if (isRight) return switchEditMode(mode_ == Hour ? Minute : Second);
        showIdleBBT("BB_4_44");
        runModeLabelAnim();
        freezePicture();
    }

    // The room, which hears of it first, has paid for the comic by now if it could.
    void onStoryPointReached(Name point) override {
        if (point == "CU_FOOTAGE_END") inventory().isCutSceneViewPayed("CS_FOOTAGE_REVEAL") ? playZoom() : closeSelf();
    }

    // The scene grows by half about a point a little above its middle.
    void playZoom() {
        Node* scene = getSession();
        if (!scene) return;
        const engine::Size size = scene->getContentSize();
        // Scaling about the middle carries a point at distance d to 1.5 d, so moving back by half
        // of d keeps it in place. In a scene 1000 high the point is 100 above the middle, would
        // rise to 150 and is brought back by 50.
        const Vec2 offset = scene->convertToWorldSpace({size.width / 2, size.height * 0.6f}) - scene->convertToWorldSpace(sessions::middleOf(size));
        scene->runAction(engine::spawn(engine::moveBy(1, offset * -0.5f), engine::scaleTo(1, 1.5f)));
    }

    // --- The timestamp

    static void runTagged(Node& node, ActionTag tag, const engine::RefPtr<engine::Action>& action) {
        action->setTag(tag);
        node.runAction(action);
    }

    engine::Label* labelOf(const Field& field) const { return nodeOf<engine::Label>(std::string("timestamp/") + field.label); }

    void setLabelColor(const Field& field, const engine::Color3& color) {
        if (Node* label = labelOf(field)) label->setColor(color);
    }

    void steadyLabel(const Field& field, const engine::Color3& color) {
        Node* label = labelOf(field);
        if (!label) return;
        // The blink may be stopped at any opacity down to 50, so full opacity is restored by hand.
        label->stopAllActions();
        label->setOpacity(255);
        label->setColor(color);
    }

    void runModeLabelAnim() {
        Node* label = edited() ? labelOf(*edited()) : nullptr;
        if (!label) return;
        // An earlier blink on this label is removed first, or two endless fades would work against
        // each other. The field just left was steadied when it was played.
        label->stopAllActionsByTag(BlinkTag);
        runTagged(*label, BlinkTag, engine::repeatForever(engine::sequence(engine::fadeTo(0.3, 50), engine::fadeTo(0.3, 255))));
    }

    void updateTimestamp() {
        for (const Field* field : fields()) {
            if (engine::Label* label = labelOf(*field)) label->setString((field->current > 9 ? "" : "0") + std::to_string(field->current));
            // The edited field stays white even when it is right, which would otherwise give the
            // answer away before playing. The other fields turn green on their target and
            // otherwise keep their colour.
            if (field == edited()) setLabelColor(*field, white);
            else if (mode_ != None && field->current == field->target) setLabelColor(*field, green);
        }
    }

    // --- The picture

    void updateDisplayScreen() {
        const Node* display = nodeOf("display");
        if (!display) return;
        const int time = timeOfDay();
        // The first true line wins, so each needs only its own limit. The start value 63329 is
        // before dusk and past noiseEnds, which gives "blood_day".
        const std::string picture = firstOf({{time < dawn || time >= dusk, "good_video_night"},
                                             {time <= noiseBegins, "good_video_day"},
                                             {time > noiseEnds, "blood_day"},
                                             {true, "crashed_video_1"}});
        for (const auto& child : display->getChildren())
            if (child->getName() != "cam6") child->setVisible(child->getName() == picture);
    }

    void runNoizeAnim() {
        const auto flicker = [this](const char* picture) {
            return engine::sequence(engine::call([this, picture] { show(picture); }), engine::delay(0.1), engine::call([this, picture] { hide(picture); }));
        };
        if (Node* display = nodeOf("display"))
            runTagged(*display, NoiseTag,
                      engine::repeatForever(engine::sequence(flicker("display/crashed_video_1"), flicker("display/crashed_video_2"), flicker("display/crashed_video_3"))));
    }

    void freezePicture() {
        pauseLinesAnim();
        if (Node* display = nodeOf("display")) display->stopAllActionsByTag(NoiseTag);
    }

    // Dark stripes of a worn tape, from the top of the screen to far below it, which all roll upwards.
    void runLinesAnim() {
        constexpr int lineCount = 17;
        Node* holder = nodeOf("lines_container");
        if (!holder) return;
        const auto [width, height] = holder->getContentSize();
        float y = height;
        for (int i = 0; i < lineCount; ++i) {
            const float thickness = std::lerp(3.0f, height / 10, engine::randomFloat());
            // Each stripe begins a random step of up to a third of the height below the last, plus
            // half its thickness, so the 17 are spread unevenly.
            y -= std::lerp(1.0f, height / 3, engine::randomFloat());
            const auto line = engine::DrawNode::create(2);
            line->setAnchorPoint(sessions::middle);
            line->setPosition({0, y});
            line->drawSolidRect({}, {width, thickness}, {0, 0, 0, 1});
            line->setOpacity(200);
            holder->addChild(line);
            y -= thickness / 2;
        }
        const float speed = height * stripeSpeed_ / 100, end = height * 1.2f;
        if (speed <= 0) return;
        // Time is distance over speed, so all stripes move equally fast wherever they start. With
        // a height of 200 and 50 percent the speed is 100: from -60 to the end at 240 takes 3
        // seconds.
        for (const auto& line : holder->getChildren()) runTagged(*line, LineTag, engine::moveTo(std::abs(end - line->getPositionY()) / speed, {0, end}));
    }

    void pauseLinesAnim() {
        // The moves are removed, not suspended, so there is nothing to resume; onDisplayHided
        // clears the stripes and lays out new ones.
        if (const Node* holder = nodeOf("lines_container"))
            for (const auto& line : holder->getChildren()) line->stopAllActionsByTag(LineTag);
    }

    void removeLinesAnim() {
        if (Node* holder = nodeOf("lines_container")) holder->removeAllChildren();
    }

    // --- The hint

    void generateHintComponents(Name hint, HintComponents& components) override {
        if (hint != "CH04_OFFICE_WITH_ADMIRAL_3_FOOTAGE_LOGIC") return;
        if (const std::string zone = getHintedNodeID(); !zone.empty()) components.push_back(zoneHint(*getContainer(), zone));
    }

    // Minutes and seconds go the shorter way round to 45 and to 20.
    std::string getHintedNodeID() {
        if (!edited()) return {};
        const int shown = edited()->current;
        if (shown == edited()->target) return "hint_play";
        // 45 and 20 are written out here and aren't read from the scene's parameters, so they have
        // to be kept in step with the targets by hand.
        if (shown == (mode_ == Minute ? 45 : 20) && mode_ != Hour) return {};
        // From minute 35 it is 10 steps up to 45, so the right arrow is hinted; from 10 it is 25
        // down through 0 against 35 up, so the left. The hour is compared directly and never sent
        // round midnight.
        const bool isAhead = mode_ == Hour ? shown < hour_.target : mode_ == Minute ? shown >= 15 && shown < 45 : shown < 20 || shown > 50;
        return isAhead ? "hint_right_arrow" : "hint_left_arrow";
    }
};

const CloseupScript<CH4_CU_Footage> ch4Footage{"SECURITY", "cu_footage", "CH4_SCRT"};
