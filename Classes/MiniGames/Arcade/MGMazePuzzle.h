/*
 * Declares the ball maze's state and the steps that share it, across opening, physics, touch and
 * sound. Two Ring records hold what differs between the outer ring and the inner disc, so the same
 * methods serve both. ballInInnerCircle_ decides which of them carries the ball, and with it which
 * bodies exist. The world owns the bodies, and the pointers kept here are cleared whenever one is
 * destroyed before its end.
 */
#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"

class b2Body;
class b2World;
namespace engine {
class DrawNode;
}

// A ball lies in a round maze. The player turns its outer ring, and then its inner disc, until the ball has rolled to the centre.
// The physical world has its origin at that centre, and is 100 units a screen's height.
class MGMazePuzzle : public MGSessionLogic {
public:
    MGMazePuzzle();
    ~MGMazePuzzle() override;

    bool isBallInInnerCircle() const { return ballInInnerCircle_; }

private:
    class Contacts;
    // Kept in a body's user data. MBT_NONE is 0, so a body made without a tag has this one.
    enum eMazeBodyTag : uintptr_t { MBT_NONE, MBT_BALL, MBT_INNER_SENSOR, MBT_ROTATION_AXIS };

    struct Ring {
        std::string name, settingsPrefix, gearSound;
        Saved<float> savedRotation;
        // In radians a second. It has no default and is given where the two rings are set up.
        float velocityLimit;
        float mass = 0, forceFactor = 1, damping = 0, friction = 0, velocityThreshold = 0.05f, touchZone = 0;
        Node* node = nullptr;
        b2Body* body = nullptr;
        float radius = 0, rotation = 0; // the node's, when its body was built
        // Empty while the ring is silent, which tells setGearsSounding whether there is a sound to
        // stop.
        std::string soundingGear = {};
    };

    static constexpr Saved<float> savedBallX{"BALL_POS_X", -1}, savedBallY{"BALL_POS_Y", -1}, savedWallAngle{"INNER_WALL_ANGLE"};
    static constexpr Flag savedPhase{"BALL_IN_INNER_CIRCLE"}, outerMetricSent{"OUTER_METRIC"};

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void loadSettings();
    bool initSprites();
    void onLeaveCurrentScene(const std::string& nextSceneID) override;
    void saveMGState() const;
    void scheduleUpdatePhysicsWorld();
    void updatePhysicsWorld(float seconds);
    void turnNodes(const Ring& ring, float rotation) const;
    void onContact(uintptr_t touchedByBall);
    void win();
    void runMGSkipBehavior() override;
    void dropBallForSkip();

    // --- The finger
    bool onTouchBegan(Touch& touch);
    void onTouchMoved(Touch& touch);
    Vec2 fromCentre(const Vec2& world) const { return background_->convertToNodeSpace(world) - centre_; }
    // The disc gets its extra zone only once the ball is inside; before that, the zone would take
    // touches meant for the outer ring around it.
    float reachOf(const Ring& ring) const { return ring.radius + (&ring == &outer_ || ballInInnerCircle_ ? ring.touchZone : 0); }
    void holdRings();

    // --- Bodies
    void initWorld();
    void initBall();
    void initMazeBody(Ring& ring);
    void initInnerCircleFakeBody();
    void mount(Ring& ring);
    // Returns null if the graph has no points, so the inner wall is checked before use.
    b2Body* initWall(Name graph, bool closed, float angle);
    void destroyBody(b2Body*& body);
    void removeFirstPhaseBodies();
    void switchCircles();
    void drawDebug() const;

    // --- Sounds
    void updateSounds(float seconds);
    void setGearsSounding(Ring& ring, bool turning);

    Ring outer_{"lock_1", "outer", "MAZE_BIG_GEAR", {"OUTER_CIRCLE_ANGLE"}, 3}, inner_{"lock_2", "inner", "MAZE_SMALL_GEAR", {"INNER_CIRCLE_ANGLE"}, 5};
    // Points to one of the two rings above, or is null after a touch outside both.
    Ring* touched_ = nullptr;
    Node *background_ = nullptr, *ball_ = nullptr;
    engine::DrawNode* debugDrawNode_ = nullptr;
    // Declared before world_ and so destroyed after it, because the world keeps a plain pointer to
    // this listener.
    std::unique_ptr<Contacts> contacts_;
    std::unique_ptr<b2World> world_;
    b2Body *ballBody_ = nullptr, *rotationAxisBody_ = nullptr, *innerSensorBody_ = nullptr, *innerWallBody_ = nullptr;
    Vec2 centre_, previousBallVelocity_, previousBallLocalPosition_;
    // worldScale_ turns view units into world units; loadSettings must set it before any body is
    // built.
    float worldScale_ = 1, innerWallAngle_ = 0, idleTimer_ = 0, touchMoveInterval_ = 0, ballAccelerationThreshold_ = 1300;
    bool ballInInnerCircle_ = false, circleSwitchPending_ = false, axisReached_ = false, won_ = false, rollSoundPlaying_ = false;
};
