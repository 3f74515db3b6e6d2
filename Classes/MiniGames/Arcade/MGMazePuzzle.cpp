/*
 * Runs the ball maze from opening to leaving: it restores the saved state, turns finger movement
 * into spin on the touched ring, steps the physical world and copies the result back to the nodes.
 * Contacts passes what the ball touches to onContact, which leaves flags that updatePhysicsWorld
 * acts on after its steps, either switching to the inner disc or winning. The timer named UPDATE
 * drives all this, and a skip stops it and borrows its name while the bodies are rebuilt. Settings
 * and saved values must be read before initWorld, which relies on the scale, the phase and the
 * wall's angle.
 */
#include "Classes/MiniGames/Arcade/MGMazePuzzle.h"

#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/input/Events.h"
#include "engine/render/DrawNode.h"

#include <box2d/box2d.h>

using engine::Vec2;

namespace {

// The two times are in seconds, and the height is in view units above the centre.
constexpr float idleStopTime = 0.1f, hitSoundInterval = 0.25f, skipDropHeight = 70;
constexpr int stepsPerUpdate = 3;

Vec2 toVec(const b2Vec2& vector) { return {vector.x, vector.y}; }

} // namespace

class MGMazePuzzle::Contacts : public b2ContactListener {
public:
    explicit Contacts(MGMazePuzzle& game) : game_(game) {}

    // Box2D gives the two fixtures in no order to rely on, so both sides are tested. The game
    // hears the tag of whatever is not the ball, or MBT_NONE if the ball has no part in it.
    void BeginContact(b2Contact* contact) override {
        const uintptr_t a = contact->GetFixtureA()->GetBody()->GetUserData().pointer, b = contact->GetFixtureB()->GetBody()->GetUserData().pointer;
        game_.onContact(a == MBT_BALL ? b : b == MBT_BALL ? a : MBT_NONE);
    }

private:
    MGMazePuzzle& game_;
};

MGMazePuzzle::MGMazePuzzle() : contacts_(std::make_unique<Contacts>(*this)) {}
// Defined here, where Contacts and b2World are complete types, because the unique pointers in the
// header cannot delete incomplete ones.
MGMazePuzzle::~MGMazePuzzle() = default;

// --- Opening and leaving

void MGMazePuzzle::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    loadSettings();
    ballInInnerCircle_ = savedPhase;
    innerWallAngle_ = savedWallAngle;
    // Leaving early keeps world_ null, which is how onLeaveCurrentScene and runMGSkipBehavior know
    // that nothing was built.
    if (!initSprites()) return engine::logError("[MGMazePuzzle] %s lacks its ball or a ring", sceneID.c_str());
    initWorld();
    world_->SetContactListener(contacts_.get());
    listenToTouches(background_, {.began = [this](Touch& touch) { return onTouchBegan(touch); },
                                  .moved = [this](Touch& touch) { onTouchMoved(touch); },
                                  .ended = [this](Touch&) {
                                      holdRings();
                                      saveMGState();
                                  }});
    if (setting("debug_draw_enabled").valueOr(true)) {
        const auto drawing = engine::DrawNode::create(2);
        background_->getParent()->addChild(drawing, INT_MAX);
        debugDrawNode_ = drawing.get();
    }
    scheduleUpdatePhysicsWorld();
}

void MGMazePuzzle::loadSettings() {
    const float height = sessions::screenSize().height;
    worldScale_ = 100 / height;
    setting("ball_acceleration_threshold").into(ballAccelerationThreshold_);
    for (Ring* ring : {&outer_, &inner_}) {
        // Joins prefix and key, so that the outer ring reads outer_circle_mass and the inner one
        // inner_circle_mass.
        const auto own = [&](const char* key) { return setting(ring->settingsPrefix + key); };
        own("_circle_mass").into(ring->mass);
        own("_circle_force_factor").into(ring->forceFactor);
        own("_circle_damping").into(ring->damping);
        own("_circle_friction").into(ring->friction);
        own("_circle_velocity_limit").into(ring->velocityLimit);
        own("_circle_velocity_threshold").into(ring->velocityThreshold);
        // The setting is meant for a height of 1536 and shrinks with the screen: 40 becomes 20 at
        // a height of 768.
        ring->touchZone = own("_touchable_zone_radius").valueOr(0.0f) * height / 1536;
    }
}

bool MGMazePuzzle::initSprites() {
    background_ = nodeOf("background");
    ball_ = nodeOf("arm");
    for (Ring* ring : {&outer_, &inner_}) {
        ring->node = nodeOf(ring->name);
        if (!ring->node) return false;
        ring->radius = ring->node->getContentSize().width / 2;
        // A saved 0 cannot be told from nothing saved, so it falls back to the rotation the node
        // has in the scene.
        ring->rotation = ring->savedRotation != 0 ? ring->savedRotation : ring->node->getRotation();
        turnNodes(*ring, ring->rotation);
    }
    if (!background_ || !ball_) return false;
    centre_ = outer_.node->getPosition();
    // Both default to -1, so a position counts as saved only when neither is negative.
    if (savedBallX >= 0 && savedBallY >= 0) ball_->setPosition(savedBallX, savedBallY);
    const float width = ball_->getContentSize().width;
    // It once could be thrown out of the disc.
    if (ballInInnerCircle_ && ball_->getPosition().distance(centre_) > inner_.radius) ball_->setPosition(centre_ + Vec2(0, inner_.radius - width));
    // The inner sensor's radius is the disc's minus the ball's width, and must come out above
    // zero.
    return width > 0 && inner_.radius > width && outer_.radius > 0;
}

void MGMazePuzzle::onLeaveCurrentScene(const std::string& nextSceneID) {
    MGSessionLogic::onLeaveCurrentScene(nextSceneID);
    // Without a world the ball may be null as well, and saving would read it.
    if (!world_) return;
    stopTimer("UPDATE");
    saveMGState();
}

void MGMazePuzzle::saveMGState() const {
    savedPhase.set(ballInInnerCircle_);
    savedBallX.set(ball_->getPositionX());
    savedBallY.set(ball_->getPositionY());
    for (const Ring* ring : {&outer_, &inner_}) ring->savedRotation.set(ring->node->getRotation());
    // This is the body's whole angle in radians. It returns through innerWallAngle_ as the start
    // to which the disc's new angle, beginning at 0, is added.
    if (innerWallBody_) savedWallAngle.set(innerWallBody_->GetAngle());
}

// --- Time

void MGMazePuzzle::scheduleUpdatePhysicsWorld() {
    const int fps = setting("fps").valueOr(60);
    // A setting of 30 gives an interval of 1/30 second; 60 and above, or zero and below, give 0.
    every("UPDATE", fps > 0 && fps < 60 ? 1 / static_cast<float>(fps) : 0, [this](float seconds) { updatePhysicsWorld(seconds); });
}

void MGMazePuzzle::updatePhysicsWorld(float seconds) {
    // updateSounds divides by this time.
    if (seconds <= 0) return;
    touchMoveInterval_ += seconds;
    // Long frames count for less: one or two may hear nothing of a finger that is moving on.
    if ((idleTimer_ += std::min(seconds, idleStopTime / 4)) >= idleStopTime) holdRings();
    // Shorter steps make the contacts between ball and rings more exact. The listener is called
    // from inside Step.
    for (int step = 0; step < stepsPerUpdate; ++step) world_->Step(seconds / stepsPerUpdate, 3, 1);
    // Box2D forbids making or destroying bodies during a step, so the switch waits until here. It
    // also has to come before the lines below, which read the new inner body.
    if (std::exchange(circleSwitchPending_, false)) switchCircles();
    // axisReached_ stays set, so won_ is what keeps win from running again with the next update.
    if (axisReached_ && !std::exchange(won_, true)) win();

    ball_->setPosition(centre_ + toVec(ballBody_->GetPosition()) / worldScale_);
    for (const Ring* ring : {&outer_, &inner_})
        if (ring->body) turnNodes(*ring, ring->rotation - engine::degrees(ring->body->GetAngle()));
    // Turns the gap along with the disc until the ball is in. After that the wall is closed and
    // stays at angle 0.
    if (innerWallBody_ && !ballInInnerCircle_) innerWallBody_->SetTransform({0, 0}, innerWallAngle_ + inner_.body->GetAngle());
    if (debugDrawNode_) drawDebug();
    updateSounds(seconds);
}

void MGMazePuzzle::turnNodes(const Ring& ring, float rotation) const {
    ring.node->setRotation(rotation);
    if (Node* shadow = nodeOf(ring.name + "_s")) shadow->setRotation(rotation);
}

// --- The finger. A ring turns only while it moves.

bool MGMazePuzzle::onTouchBegan(Touch& touch) {
    const float distance = fromCentre(touch.location).length();
    // The disc lies within the outer ring's reach, so it has to be tried first.
    touched_ = distance <= reachOf(inner_) ? &inner_ : distance <= reachOf(outer_) ? &outer_ : nullptr;
    touchMoveInterval_ = 0;
    // A ring without a body cannot be turned: the outer one after the switch, or both while a skip
    // is rebuilding the disc.
    return touched_ && touched_->body && !isMGComplete();
}

void MGMazePuzzle::onTouchMoved(Touch& touch) {
    // The body is looked up anew at each move, since a switch during a drag may have destroyed or
    // replaced it.
    b2Body* body = touched_ && !isMGComplete() ? touched_->body : nullptr;
    if (!body) return;
    idleTimer_ = 0;
    const Vec2 from = fromCentre(touch.previous), to = fromCentre(touch.location);
    // Two moves may arrive with no update between them. The interval is then 0, and the idle time
    // takes its place to avoid a division by zero.
    const float interval = touchMoveInterval_ > 0 ? touchMoveInterval_ : idleStopTime;
    // The signed angle between the two positions, positive when counter-clockwise, as in Box2D.
    // From (100, 0) to (100, 10) it is atan2(1000, 10000), about 0.1 radian, which in 1/60 second
    // makes 6 radians a second.
    const float fingerSpeed = std::atan2(from.cross(to), from.dot(to)) / interval;
    touchMoveInterval_ = 0;

    const bool isOnRing = from.length() <= reachOf(*touched_);
    // The inner body exists here: a touched outer ring with a body means the first phase, in which
    // the disc has one too. In that phase a move first stops the disc, so its pushes do not add
    // up.
    if (!ballInInnerCircle_ || !isOnRing) inner_.body->SetAngularVelocity(0);
    if (!isOnRing) return;
    const float speed = body->GetAngularVelocity();
    // A finger that reverses stops the ring at once instead of braking it slowly.
    if (fingerSpeed * speed < 0) body->SetAngularVelocity(0);
    // With its rotation fixed, the body has no inverse inertia and the impulse below would do
    // nothing.
    body->SetFixedRotation(false);
    // The ring is pushed up to the finger's speed or its own limit, whichever is less: with a
    // limit of 3 and a finger at 6, pushing ends at 3.
    if (std::abs(speed) >= std::min(std::abs(fingerSpeed), touched_->velocityLimit)) return;
    // The nearer of the two positions counts, so a finger halfway out on the maze pushes with a
    // lever of 0.5.
    const float lever = std::min(from.length(), to.length()) / outer_.radius;
    // A push lasts for one step of an update, however long the finger takes until it moves again.
    body->ApplyAngularImpulse(fingerSpeed / stepsPerUpdate * lever * touched_->mass * touched_->forceFactor, true);
}

// Fixing the rotation also sets the angular velocity to zero in Box2D, so the rings stop dead. The
// idle timer, the end of a touch and win all come through here.
void MGMazePuzzle::holdRings() {
    idleTimer_ = 0;
    for (const Ring* ring : {&outer_, &inner_})
        if (ring->body) ring->body->SetFixedRotation(true);
}

// --- Winning and skipping

// In the middle of a step, when the world must not be changed.
void MGMazePuzzle::onContact(uintptr_t touchedByBall) {
    // Flags are set here and acted on after the steps.
    axisReached_ |= touchedByBall == MBT_ROTATION_AXIS;
    if (touchedByBall == MBT_INNER_SENSOR && !std::exchange(circleSwitchPending_, true) && !isMGSkipping()) reportMetric(eMetricType::MG_MAZELOCK_INNER_CIRCLE);
    // The node still has its position from the last update. With an outer radius of 500 and a ball
    // 40 high, inside means closer than 460. Any contact that is reported, even with MBT_NONE, is
    // an occasion to look.
    const bool isInside = ball_->getPosition().distance(centre_) < outer_.radius - ball_->getContentSize().height;
    if (isInside && once(outerMetricSent)) reportMetric(eMetricType::MG_MAZELOCK_OUTER_CIRCLE);
}

void MGMazePuzzle::win() {
    holdRings();
    MGCompleteFinishCondition();
    act(ball_, "fade").then([this] {
        playSound("MAZE_CLOSE");
        play("anim_door", "action_1").thenLoop("idle_2").then([this] { act(ball_, "delay").then(leaving()); });
    });
}

// The disc turns upright, and the ball drops from just above the centre.
void MGMazePuzzle::runMGSkipBehavior() {
    if (!world_) return leaveMG();
    // The winning sequence is already running and leaves by itself.
    if (won_) return;
    // An update would read the inner body, which is about to be destroyed.
    stopTimer("UPDATE");
    stopCasualGroupSounds("MAZE_MG");
    removeFirstPhaseBodies();
    const auto turnUpright = [this] {
        // With the old name, the stops in dropBallForSkip and onLeaveCurrentScene end this timer
        // too.
        every("UPDATE", 0, [this](float) { setGearsSounding(inner_, true); });
        for (const std::string& name : {inner_.name, inner_.name + "_s"})
            if (Node* node = nodeOf(name)) node->runAction(engine::rotateTo(1, 0));
    };
    // The turn takes 1 second, and the wait of 1.1 lets it finish before the ball drops.
    ball_->runAction(engine::sequence(engine::delay(1), engine::fadeOut(0.5), engine::call(turnUpright), engine::delay(1.1),
                                      engine::call([this] { dropBallForSkip(); })));
}

void MGMazePuzzle::dropBallForSkip() {
    stopTimer("UPDATE");
    setGearsSounding(inner_, false);
    // Matches the upright node, so the new body is built in the position that is seen.
    inner_.rotation = 0;
    initMazeBody(inner_);
    ballBody_->SetTransform({0, skipDropHeight * worldScale_}, 0);
    // The ball still has the speed it had when the skip began.
    ballBody_->SetLinearVelocity({0, 0});
    // No update runs until the fade is over, so the node is placed by hand. Afterwards gravity
    // carries the ball towards the axis sensor, and the usual win follows.
    ball_->setPosition(centre_ + Vec2(0, skipDropHeight));
    ball_->runAction(engine::sequence(engine::fadeIn(0.1), engine::call([this] { scheduleUpdatePhysicsWorld(); })));
}

// --- Sounds

void MGMazePuzzle::updateSounds(float seconds) {
    for (Ring* ring : {&outer_, &inner_}) setGearsSounding(*ring, ring->body && std::abs(ring->body->GetAngularVelocity()) > ring->velocityThreshold);

    // A ball that is carried along by its ring is silent.
    const Vec2 place = toVec((ballInInnerCircle_ ? inner_ : outer_).body->GetLocalPoint(ballBody_->GetPosition()));
    // The place is measured within the ring, so a ball at rest on a turning ring shows no way
    // covered.
    const Vec2 way = place - std::exchange(previousBallLocalPosition_, place), velocity = toVec(ballBody_->GetLinearVelocity());
    const bool moved = std::max(std::abs(way.x), std::abs(way.y)) > 0.1f, rolls = moved && std::abs(ballBody_->GetAngularVelocity()) > FLT_EPSILON;
    // Acts only on a change, so the loop is started once and stopped once for each roll.
    if (std::exchange(rollSoundPlaying_, rolls) != rolls) rolls ? playSound("MAZE_ROLL_LOOP") : stopSound("MAZE_ROLL_LOOP");

    // A hit shows as a jump in velocity: a change of 22 units a second within 1/60 second makes
    // 1320, just above the default threshold of 1300. The old velocity is replaced even when no
    // sound follows.
    const float acceleration = velocity.distance(std::exchange(previousBallVelocity_, velocity)) / seconds;
    if (!moved || acceleration <= ballAccelerationThreshold_ || isTimerRunning("HIT_SOUND")) return;
    playAnySound("MAZE_BALL_HIT", 1, 3);
    // The empty timer is a pause: while it runs, the check above keeps further hits silent.
    onceAfter("HIT_SOUND", hitSoundInterval, [] {});
}

// One gear noise follows another for as long as the ring turns.
void MGMazePuzzle::setGearsSounding(Ring& ring, bool turning) {
    if (turning && !isTimerRunning(ring.gearSound)) {
        ring.soundingGear = playAnySound(ring.gearSound, 1, 5);
        // The timer lasts as long as the sound, and when it has run out the next call picks
        // another noise.
        onceAfter(ring.gearSound, getCasualSoundDuration("MAZE_MG", ring.soundingGear), [] {});
    } else if (!turning && !ring.soundingGear.empty()) {
        stopSound(std::exchange(ring.soundingGear, {}));
        // Otherwise a ring that soon turns again would stay silent until the old sound's time was
        // up.
        stopTimer(ring.gearSound);
    }
}

const SceneLogic<MGMazePuzzle> mazePuzzle{"MG_MAZE_PUZZLE", {"DEFAULT"}};
