/*
 * Keeps the state of a search in which two sliders each give one coordinate of a point on a net.
 * The net is the rectangle workArea_ cut into netSize_ cells, and the places to find are a list
 * that currentTranslator_ indexes. Both sliders go through the same functions, told apart by the
 * axis and node names in their Slider entry. Touches arrive through a privately inherited
 * listener, so that role stays hidden from callers.
 */
#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"
#include "engine/input/EventListenerTouchesMaster.h"

#include <optional>
#include <set>

// Two knobs steer a finder over a net of cells, to one hidden translator after another. Bars and sound tell how near it is.
class MGRadio : public MGSessionLogic, private engine::EventListenerTouchesMasterListener {
public:
    // Where the finder must go, in the space of "background"; nowhere while no translator is sought.
    std::optional<Vec2> getTarget() const;
    bool isBusy() const { return busy_; }

private:
    using Master = engine::EventListenerTouchesMaster;

    struct Slider {
        // A pointer to a member, x for one slider and y for the other, so one function reads
        // either coordinate without a branch.
        float Vec2::* axis;
        const char *knob, *scrollBox, *redLine, *greenLine, *tuneSound;
        // Each slider has its own finger, empty at the start. The default lets the entries of
        // sliders_ leave it out.
        std::optional<int> finger = {};
    };
    enum class TouchMode { None, TrackPress, KnobDrag };

    static constexpr Saved<int> savedTranslator{"CURRENT_TRANSLATOR"};
    static constexpr SavedText savedFinderCell{"START_FINDER_POSITION"};

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void initMGParams();
    void setSlidersToStartPosition();
    // An index equal to the size means that the list is done: with 3 points, 0 to 2 answer true
    // and 3 answers false. An empty list answers false at once.
    bool translatorsRemain() const { return currentTranslator_ < std::ssize(searchPoints_); }

    // --- The net and the knobs
    Vec2 cellSize() const { return {workArea_.size.width / netSize_.x, workArea_.size.height / netSize_.y}; }
    // Both parts of netSize_ must be above zero, for cellSize divides by them. With an origin of
    // (100, 50), an area of 400 by 200 and a net of 20 by 10, a cell is 20 by 20 and cell (3, 2)
    // lies at (160, 90).
    Vec2 placeOf(const Vec2& cell) const { return workArea_.origin + Vec2(cell.x * cellSize().x, cell.y * cellSize().y); }
    float coordinateOf(const Slider& slider) const { return getNodePos(slider.knob).*slider.axis; }
    void finderSetPosition(const Slider& slider, float coordinate);
    void sliderMove(const Slider& slider, float coordinate);
    // Takes the slider as non-const, unlike the two moves above, so it is able to change the
    // finger.
    void sliderMoveComplete(Slider& slider);
    void releaseSliders();
    void saveFinderCell() const;

    // --- Fingers
    void onEventListenerTouchesMasterTouchesBegan(Master*, const engine::Touches&, Touch* touch, Event*) override;
    void onEventListenerTouchesMasterTouchesMoved(Master*, const engine::Touches&, Touch* touch, Event*) override;
    void onEventListenerTouchesMasterTouchesEnded(Master*, const engine::Touches&, Touch* touch, Event*) override;
    void onEventListenerTouchesMasterTouchesCanceled(Master*, const engine::Touches&, Touch* touch, Event*) override;
    bool isInside(const Vec2& world, Name node, Name polygon) const;
    Vec2 onBackground(const Vec2& world) const;
    Slider* sliderHeldBy(const Touch& touch);

    // --- The monitor and the sounds
    float getDistanceToTranslator() const;
    float monitorLevel(float distance) const;
    void initDistanceMonitor();
    void setDistanceMonitorValue(float distance);
    void updateDistanceMonitor();
    void playEqualizerDropAnimation();
    int calculateGoodSignalSoundVolume() const;
    bool setSounding(Name sound, bool on);
    void playSignalSound();
    void stopSignalSound();
    void stopAllMGSounds();

    // --- Rounds
    void checkGameState();
    void onPointFound();
    void onNodeActionTrackCompleted(Node* node, const std::string& track) override;
    void onNodeCallStrAction(Node* node, const std::string& text) override;
    void onSignalLost();
    void tellOfRound();
    void leaveWhenAllIsOver();
    void restart(Name node, Name track);
    void restoreLampsState();
    void setGreenLinesShown(bool shown);
    void runMGSkipBehavior() override;

    // The letters cross on purpose: the knob that moves along x goes with the vertical lines,
    // since a line that marks one x stands upright.
    std::array<Slider, 2> sliders_{{{&Vec2::x, "h_round", "H_SCROLL_BOX", "v_red", "v_green", "TUNE_X"},
                                    {&Vec2::y, "v_round", "V_SCROLL_BOX", "h_red", "h_green", "TUNE_Y"}}};
    engine::Rect workArea_;
    Vec2 netSize_, finderCell_, touchStart_;
    std::vector<Vec2> searchPoints_;
    float signalLevel_ = 0, pickSensitive_ = 10, bbtDuration_ = 0;
    int currentTranslator_ = 0;
    TouchMode touchMode_ = TouchMode::None;
    std::set<std::string> sounding_;
    bool busy_ = false, leaveAllowed_ = false, lastTextOver_ = false;
};
