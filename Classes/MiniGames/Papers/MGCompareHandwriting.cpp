/*
 * Lets the player drag and turn a letter over a note and marks the samples that come to lie on
 * their twins. Finger events move the letter, move the light's centre in its shader and call
 * checkFragments, which first makes a matching sample the candidate and later commits it. Letting
 * go may send the letter back into the play zone or snap it to a quarter turn; state_ keeps new
 * touches off meanwhile. found_ holds one bit for each fragment and decides when the game is won.
 * A skip plays the missing pairs by itself, one after another, and ends in unlockAndLeave like a
 * win.
 */
#include "Classes/MiniGames/Papers/MGCompareHandwriting.h"

#include "Classes/MiniGames/ChapterEnd.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/render/Program.h"

using engine::Ease;
using engine::Vec2;
using sessions::screenSize;

namespace {

// Two names, because the candidate's delay and the refreshing of the light can run at the same
// time.
constexpr const char *checkTimer = "COMP_HANDWRITING_CHECK", *refreshTimer = "COMP_HANDWRITING_ACTION";

// The short way round.
float degreesApart(float a, float b) { return std::abs(std::remainder(a - b, 360.0f)); }

} // namespace

// --- Opening

void MGCompareHandwriting::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    initMGParams();
    // Bit n belongs to fragments_[n]. The loop below clears the lowest set bit while nothing would
    // be left to find: with five needed, a saved 31 (five bits) becomes 30, and index 0 has to be
    // found again.
    found_ = static_cast<unsigned>(fragmentsState.get());
    letter_ = nodeOf("letter");
    note_ = nodeOf("note_text");
    // Saved when more were needed: one of them is found once more.
    while (found_.any() && stillNeeded() <= 0) found_ = found_.to_ulong() & (found_.to_ulong() - 1);
    if (letter_ && note_) initFragments();
    // Only reported; the game opens all the same. With five needed and two found, three more
    // fragments must have samples on both papers.
    if (stillNeeded() > static_cast<int>(getUnfound().size())) engine::logError("[MGCompareHandwriting] %s has too few samples", sceneID.c_str());
    // The finger handlers use letter_ and note_ without a check, so the game listens to fingers
    // only when both exist.
    if (!letter_ || !note_) return;
    // Takes its measures from the letter as the scene places it, before loadLetterState turns and
    // moves it. The light's centre depends on the final place and so comes last.
    initFadingElements();
    listenToAllFingers(*this);
    loadLetterState();
    updateFadingElements();
}

void MGCompareHandwriting::initMGParams() {
    param("fragments_to_check_total").numberInto(data_.fragmentsTotal);
    param("fragments_to_check_min").numberInto(data_.fragmentsNeeded);
    param("fragments_to_check_bbt").numberInto(data_.fragmentsLeftForText);
    param("check_delay").numberInto(data_.checkDelay);
    // The setting is a share of a full turn, so 0.05 becomes 18 degrees. The default is in degrees
    // already and must not be multiplied, hence the condition.
    if (param("rotation_limit").numberInto(data_.rotationLimit)) data_.rotationLimit *= 360;
    param("angle_min_delta").numberInto(data_.angleMinDelta);
    param("rotation_max_duration").numberInto(data_.quarterTurnTime);
    param("returning_speed").numberInto(data_.returnTime);
    param("skip_delay_before_sequence").numberInto(data_.skipDelayBefore);
    param("skip_delay_after_sequence").numberInto(data_.skipDelayAfter);
    param("skip_entire_rotate_duration").numberInto(data_.skipTurnTime);
    param("skip_entire_move_duration").numberInto(data_.skipMoveTime);
    param("skip_delay_before_paint").numberInto(data_.skipDelayBeforePaint);
    param("skip_delay_after_paint").numberInto(data_.skipDelayAfterPaint);
    if (const Node* zone = nodeOf("playzone")) data_.playZone = zone->getBoundingBox();
}

void MGCompareHandwriting::initFragments() {
    const auto samplesOf = [](const Node& paper, size_t index) {
        std::vector<Node*> samples;
        for (const auto& child : paper.getChildren())
            if (child->getName().find("comp_") != std::string::npos && child->getCustomID() == std::to_string(index + 1)) samples.push_back(child.get());
        return samples;
    };
    for (size_t index = 0; index < mostFragments && static_cast<int>(index) < data_.fragmentsTotal; ++index) {
        // A fragment without samples is added too, since its place in the list must match its bit
        // in found_. Index 0 collects the children with custom ID "1".
        fragments_.push_back({samplesOf(*letter_, index), samplesOf(*note_, index)});
        if (found_[index]) lightUp(fragments_.back());
    }
}

// What is listed here has at least one sample on each paper; the skip relies on that when it takes
// the front of both lists.
std::vector<size_t> MGCompareHandwriting::getUnfound() const {
    std::vector<size_t> unfound;
    for (size_t index = 0; index < fragments_.size(); ++index)
        if (!found_[index] && !fragments_[index].onLetter.empty() && !fragments_[index].onNote.empty()) unfound.push_back(index);
    return unfound;
}

void MGCompareHandwriting::loadLetterState() {
    if (once(gameInited)) {
        if (const Node* start = nodeOf("start_position_node")) {
            letter_->setRotation(start->getRotation());
            letter_->setPosition(start->getPosition());
        }
        return saveLetterState();
    }
    // A value that the saved state lacks leaves the letter as the scene placed it.
    const BValue state = loadValue("LETTER_STATE");
    if (float rotation = 0; Setting(state)["rotation"].numberInto(rotation)) letter_->setRotation(rotation);
    if (float x = 0; Setting(state)["positionX"].numberInto(x)) letter_->setPositionX(x * screenSize().height);
    if (float y = 0; Setting(state)["positionY"].numberInto(y)) letter_->setPositionY(y * screenSize().height);
}

void MGCompareHandwriting::saveLetterState() const {
    // Both coordinates are shares of the screen's height, so that the place fits another screen:
    // 540 on a height of 1080 is saved as 0.5 and comes back as 384 on a height of 768.
    const Vec2 share = letter_->getPosition() / screenSize().height;
    saveValue("LETTER_STATE", BValue::Map{{"positionX", share.x}, {"positionY", share.y}, {"rotation", letter_->getRotation()}});
}

// --- The light behind the letter

void MGCompareHandwriting::initFadingElements() {
    const Node* light = nodeOf("light_source");
    const auto [width, height] = letter_->getContentSize();
    // The sizes are divisors further down, so a letter without extent gets no shader.
    if (!light || letter_->getBoundingBox().size.width <= 0 || height <= 0) return;
    const BValue& fading = getSessionParam("letter");
    const auto state = SceneHelper::createShaderState("ZONE_FADE_SHADER", "innerOpacity", fading.at("inner_circle_opacity").getFloat() / 255);
    if (!state) return;
    // In widths of the letter, where a letter that is drawn at half its size counts as a quarter.
    const float lightWidth = light->getBoundingBox().size.width / (letter_->getBoundingBox().size.width * std::abs(letter_->getScaleX()));
    // For example, a light 200 wide over a letter 400 wide at a scale of 0.5 gives a lightWidth of
    // 200 / (400 * 0.5) = 1.
    state->setUniform("innerRadius", lightWidth * fading.at("inner_radius_ratio").getFloat());
    state->setUniform("outerRadius", lightWidth * fading.at("outer_radius_ratio").getFloat());
    // The longer side gets the factor above 1: a letter of 400 by 600 gives (1, 1.5), one of 600
    // by 400 gives (1.5, 1).
    state->setUniform("coordKoef", height > width ? Vec2(1, height / width) : Vec2(width / height, 1));
    letter_->setProgramState(state);
}

void MGCompareHandwriting::updateFadingElements() const {
    const Node* light = nodeOf("light_source");
    if (!light || !letter_->getProgramState()) return;
    const Vec2 centre = convertPoint(light->getPosition(), *light->getParent(), *letter_);
    const auto [width, height] = letter_->getContentSize();
    // As shares of the letter's size, with y counted from the other end: the point (100, 150) on a
    // letter of 400 by 600 becomes (0.25, 0.75). This goes stale with each move or turn of the
    // letter, so whatever changes its place must call this method again.
    letter_->getProgramState()->setUniform("fadingCenterPosition", Vec2(centre.x / width, 1 - centre.y / height));
}

// --- Handling the letter

void MGCompareHandwriting::onFingerDown(const Touch& finger) {
    if (state_ != State::Idle || isMGComplete()) return;
    const Node* body = letter_->getChildByName("letter_touch_body");
    if (body && engine::Rect({}, body->getContentSize()).contains(body->convertToNodeSpace(finger.location))) {
        stopSound("MG_HANDWRITING_PAPER_PUT_DOWN");
        playSound("MG_HANDWRITING_PAPER_PICK_UP");
        // held_ lasts until the finger is up and lets the move handlers work; pickedUp_ only
        // decides whether the sound of putting down follows, and a turn clears it.
        held_ = pickedUp_ = true;
    } else if (note_->getBoundingBox().contains(note_->getParent()->convertToNodeSpace(finger.location))) {
        showIdleBBT(stillNeeded() > data_.fragmentsLeftForText ? "BB_36_MG_01" : "BB_36_MG_02");
    }
}

void MGCompareHandwriting::onFingerMoved(const Touch& finger) {
    if (!held_ || isMGComplete()) return;
    letter_->setPosition(letter_->getPosition() + stepIn(*letter_->getParent(), finger));
    updateFadingElements();
    checkFragments(false);
}

void MGCompareHandwriting::onTwoFingersMoved(const Touch&, const Touch&, float degrees) {
    if (!held_ || isMGComplete()) return;
    if (state_ == State::Turning) {
        letter_->setRotation(letter_->getRotation() + degrees);
    } else if (std::abs(degrees) > data_.angleMinDelta) {
        playSound("MG_HANDWRITING_PAPER_ROTATE");
        pickedUp_ = false;
        state_ = State::Turning;
        // The first step counts half, to soften the start. With the default threshold of 5, a step
        // of 4 degrees is ignored and one of 6 turns the letter by 3; from then on each step
        // counts in full.
        letter_->setRotation(letter_->getRotation() + degrees / 2);
    }
    updateFadingElements();
    checkFragments(false);
}

void MGCompareHandwriting::onFingerUp() {
    if (!std::exchange(held_, false) || isMGComplete()) return;
    // A false answer means that the letter is already on its way back. The end of that animation
    // then takes care of snapping, checking and saving.
    if (checkLetterInPlayZone()) {
        checkFragments(true);
        // The check before this may have won the game, and then the letter must not start to snap.
        if (state_ == State::Turning && !isMGComplete()) startAutoRotation();
    }
    if (std::exchange(pickedUp_, false)) {
        stopSound("MG_HANDWRITING_PAPER_PICK_UP");
        playSound("MG_HANDWRITING_PAPER_PUT_DOWN");
    }
    saveLetterState();
}

void MGCompareHandwriting::animateLetter(TimedAction action, Sequel done) {
    every(refreshTimer, 0.04f, [this](float) { updateFadingElements(); });
    letter_->runAction(engine::sequence(action, engine::call([this, done = std::move(done)] {
        // The timer stops before done is called, because done may start the next animation, which
        // uses the same timer name. The extra update sets the light for the exact end position,
        // which the last tick may have missed.
        stopTimer(refreshTimer);
        updateFadingElements();
        done();
    })));
}

bool MGCompareHandwriting::checkLetterInPlayZone() {
    const engine::Rect& zone = data_.playZone;
    const Vec2 place = letter_->getPosition();
    if (zone.contains(place) || zone.size.height <= 0) return true;
    // The target lies one unit within the edge that was crossed: in a range from 100 to 500, 530
    // becomes 499, 80 becomes 101, and 300 stays.
    const auto inside = [](float at, float low, float high) { return at > high ? high - 1 : at < low ? low + 1 : at; };
    const Vec2 target(inside(place.x, zone.minX(), zone.maxX()), inside(place.y, zone.minY(), zone.maxY()));
    // The old state is remembered because Returning overwrites it; a letter that was being turned
    // still has to snap after its way back.
    const bool wasTurning = std::exchange(state_, State::Returning) == State::Turning;
    // The time grows with the distance: 300 units in a zone 600 high take half of returnTime.
    animateLetter(engine::eased(Ease::PowerIn, engine::moveTo(place.distance(target) * data_.returnTime / zone.size.height, target)), [this, wasTurning] {
        if (wasTurning) return startAutoRotation();
        state_ = State::Idle;
        checkFragments(false);
        saveLetterState();
    });
    return false;
}

void MGCompareHandwriting::startAutoRotation() {
    state_ = State::Snapping;
    // The way to the nearest quarter turn: 130 degrees gives 90 - 130 = -40, and 135 gives 180 -
    // 135 = 45. With the default quarterTurnTime of 1, a turn of 40 degrees takes about 0.44
    // seconds.
    const float turn = std::floor(letter_->getRotation() / 90 + 0.5f) * 90 - letter_->getRotation();
    animateLetter(engine::eased(Ease::PowerIn, engine::rotateBy(std::abs(data_.quarterTurnTime * turn / 90), turn)), [this] {
        state_ = State::Idle;
        checkFragments(true);
        saveLetterState();
    });
}

// --- Comparing

bool MGCompareHandwriting::liesOnTwin(const Node& sample, const Fragment& fragment) const {
    const Vec2 onNote = convertPoint(sample.getPosition(), *letter_, *note_);
    // Angles are compared across the full turn: a letter at 358 degrees and a sample at 3 are 5
    // apart, within the default limit of 10. For the place, the sample's position has to fall into
    // the box of one twin; the sample's own size doesn't matter.
    return degreesApart(letter_->getRotation(), sample.getRotation()) < data_.rotationLimit &&
           std::ranges::any_of(fragment.onNote, [&](const Node* twin) { return twin->getBoundingBox().contains(onNote); });
}

void MGCompareHandwriting::checkFragments(bool commit) {
    if (isMGComplete()) return;
    for (const size_t index : getUnfound())
        for (const Node* sample : fragments_[index].onLetter) {
            // A commit accepts nothing but the candidate, and only if it still lies on its twin.
            // Another sample that happens to match at that moment has to become the candidate
            // first.
            if (!liesOnTwin(*sample, fragments_[index]) || (commit && sample != candidate_)) continue;
            if (commit) return onFragmentFound(index);
            // The same candidate again leaves its timer running; restarting it with each small
            // move would put off the find for as long as the finger trembles. A new candidate
            // starts the delay anew.
            if (std::exchange(candidate_, sample) == sample) return;
            return onceAfter(checkTimer, data_.checkDelay, [this] {
                checkFragments(true);
                // Forgotten even when the commit failed, so that the same sample can become the
                // candidate again.
                candidate_ = nullptr;
            });
        }
}

void MGCompareHandwriting::onFragmentFound(size_t index) {
    lightUp(fragments_[index]);
    // Saved with each find, as a number: finding index 3 adds 8.
    fragmentsState.set(static_cast<int>(found_.set(index).to_ulong()));
    playAnySound("MG_HANDWRITING_LETTER_FOUND", 1, 3);
    // The text for the first find goes before the one for the last few. By default the latter
    // comes with the fourth find of five.
    if (found_.count() == 1) showIdleBBT("BB_36_MG_03");
    else if (stillNeeded() == data_.fragmentsLeftForText) showIdleBBT("BB_36_MG_02");
    candidate_ = nullptr;
    stopTimer(checkTimer);
    if (stillNeeded() > 0) return;
    MGCompleteFinishCondition();
    finishGame();
    act(letter_, "final_track").then([this] { unlockAndLeave(); });
}

float MGCompareHandwriting::lightUp(const Fragment& fragment) {
    float seconds = 0;
    for (const auto& samples : {fragment.onLetter, fragment.onNote})
        for (const Node* sample : samples) seconds = act(sample->getChildByName("green_light"), "show").seconds();
    return seconds;
}

// --- The end

void MGCompareHandwriting::finishGame() {
    lockTouches();
    lockMainGui();
    // On a skip this runs before any pair is painted, so the count holds the player's own finds.
    reportCount(eMetricType::MG_COMPARE_HANDWRITING_LETTER_FOUND, static_cast<int>(found_.count()));
    endChapterWith("CS_THE_REVEAL", "CH37", "ENTRANCE_HALL", "CH37");
}

void MGCompareHandwriting::unlockAndLeave() {
    unlockTouches();
    unlockMainGui();
    leaveMG();
}

void MGCompareHandwriting::runMGSkipBehavior() {
    // Cuts off a return or snap still under way, together with its closing call, which would
    // otherwise work against the skip's own moves.
    if (letter_) letter_->stopAllActions();
    finishGame();
    runAfter(data_.skipDelayBefore, [this] { connectNextUnpaintedPair(true); });
}

void MGCompareHandwriting::connectNextUnpaintedPair(bool isFirst) {
    const std::vector<size_t> unfound = getUnfound();
    // Also the way out when the scene has too few samples, or no letter or note at all: the skip
    // then leaves without painting more.
    if (unfound.empty()) return unlockAndLeave();
    const size_t index = unfound[static_cast<size_t>(engine::randomInt(0, static_cast<int>(unfound.size()) - 1))];
    // The turn sets the duration: 90 degrees take a quarter of skipTurnTime.
    const float angle = fragments_[index].onLetter.front()->getRotation(), turn = std::abs(letter_->getRotation() - angle);
    if (turn < 0.01f) {
        if (isFirst) playSound("MG_HANDWRITING_PAPER_PICK_UP");
        return moveLetter(index);
    }
    playSound("MG_HANDWRITING_PAPER_ROTATE");
    animateLetter(engine::eased(Ease::QuadraticOut, engine::rotateTo(data_.skipTurnTime * turn / 360, angle)), [this, index] { moveLetter(index); });
}

void MGCompareHandwriting::moveLetter(size_t index) {
    const Node& table = *letter_->getParent();
    // Both points are brought into the space of the letter's parent, where the letter moves. With
    // the twin at (500, 300) and the sample at (420, 360), the way is (80, -60), 100 long. It must
    // be worked out after the turn, which shifts the sample's place on the table.
    const Vec2 way = convertPoint(fragments_[index].onNote.front()->getPosition(), *note_, table) -
                     convertPoint(fragments_[index].onLetter.front()->getPosition(), *letter_, table);
    animateLetter(engine::eased(Ease::QuadraticOut, engine::moveBy(data_.skipMoveTime * way.length() / screenSize().height, way)),
                  [this, index] { runAfter(data_.skipDelayBeforePaint, [this, index] { paintOverPair(index); }); });
}

void MGCompareHandwriting::paintOverPair(size_t index) {
    playAnySound("MG_HANDWRITING_LETTER_FOUND", 1, 3);
    // Set in memory only, so that getUnfound passes over this pair in the next round;
    // fragmentsState isn't written here.
    found_.set(index);
    const float painting = lightUp(fragments_[index]);
    // Closes the circle of turning, moving and painting: with five needed and two found, it goes
    // round three times.
    if (stillNeeded() > 0) runAfter(painting + data_.skipDelayAfterPaint, [this] { connectNextUnpaintedPair(); });
    else runAfter(painting + data_.skipDelayAfter, [this] { unlockAndLeave(); });
}

const SceneLogic<MGCompareHandwriting> compareHandwriting{"MG_COMPARE_HANDWRITING", {"DEFAULT", "ES", "DE", "IT", "FR", "RU", "JP", "KO"}};
