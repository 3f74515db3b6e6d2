/*
 * Builds and replaces the Box2D bodies of the ball maze, and can draw them over the scene.
 * initWorld makes the static axis first, because the rings are hinged to it, and then the ring
 * bodies, the ball and the walls. While the ball is outside the disc, the outer ring has its real
 * shape and the disc is a plain triangle; switchCircles later drops both and builds the disc from
 * its graphs. Ring bodies start at angle zero with the node's rotation worked into their corners,
 * so ring.rotation must be right before initMazeBody runs. Bodies may be made or destroyed only
 * between world steps.
 */
#include "Classes/MiniGames/Arcade/MGMazePuzzle.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleGraphs.h"
#include "engine/core/Log.h"
#include "engine/render/DrawNode.h"

#include <box2d/box2d.h>

using engine::Vec2;

namespace {

// Walls stop the ball, and let the rings' parts pass.
constexpr uint16 partCategory = 1, wallCategory = 2;
// In view units; on a screen 1536 high, 30 becomes 30 * 100 / 1536, about 1.95 world units.
constexpr float axisHalfSize = 30;

b2Vec2 toB2(const Vec2& vector) { return {vector.x, vector.y}; }

// The tag goes into the user data that the contact listener reads. Left at 0 it equals MBT_NONE,
// so ring parts and walls set off nothing by their tag.
b2Body* addBody(b2World& world, b2BodyType type, uintptr_t tag = 0) {
    b2BodyDef body;
    body.type = type;
    body.userData.pointer = tag;
    return world.CreateBody(&body);
}

// Box2D lets two fixtures meet only if the category of each is in the mask of the other. The ball
// (category 1, full mask) thus meets walls (2, mask 1) and ring parts (1, mask 1), while a part
// and a wall miss each other because the part's mask lacks 2.
b2Fixture* addFixture(b2Body& body, const b2Shape& shape, uint16 category = partCategory, uint16 mask = 0xFFFF) {
    b2FixtureDef fixture;
    fixture.shape = &shape;
    fixture.density = 1;
    fixture.filter.categoryBits = category;
    fixture.filter.maskBits = mask;
    return body.CreateFixture(&fixture);
}

// Each fixture carries an equal share.
void setBodyMass(b2Body& body, float mass) {
    float count = 0;
    for (const b2Fixture* fixture = body.GetFixtureList(); fixture; fixture = fixture->GetNext()) ++count;
    for (b2Fixture* fixture = body.GetFixtureList(); fixture; fixture = fixture->GetNext()) {
        // With a density of 1 the computed mass is the area, so the division gives the density
        // that yields the wanted share. For a mass of 6 on three fixtures, one with an area of 4
        // gets 6 / (4 * 3) = 0.5 and weighs 2.
        b2MassData area;
        fixture->GetShape()->ComputeMass(&area, 1);
        fixture->SetDensity(mass / (area.mass * count));
    }
    // SetDensity leaves the body's mass as it was until this call sums up the fixtures again.
    body.ResetMassData();
}

// Box2D aborts on any other.
bool isPolygon(const std::vector<b2Vec2>& corners) {
    if (corners.size() < 3 || corners.size() > b2_maxPolygonVertices) return false;
    // The cross product divided by the longer of the two sides is the distance of the shorter
    // one's end from the line of the longer, so corners that lie almost in a line are refused. For
    // (0,0), (4,0), (4,3) it is 12 against 0.005 * 5 = 0.025, which passes. Both orders of a pair
    // are tried, so the winding does not matter.
    for (const b2Vec2& a : corners)
        for (const b2Vec2& b : corners)
            if (b2Cross(a - corners[0], b - corners[0]) > b2_linearSlop * std::max({1.0f, (a - corners[0]).Length(), (b - corners[0]).Length()})) return true;
    return false;
}

} // namespace

void MGMazePuzzle::initWorld() {
    world_ = std::make_unique<b2World>(b2Vec2(0, setting("gravity").valueOr(-9.8f)));
    b2PolygonShape axis;
    axis.SetAsBox(axisHalfSize * worldScale_, axisHalfSize * worldScale_);
    rotationAxisBody_ = addBody(*world_, b2_staticBody, MBT_ROTATION_AXIS);
    // A sensor reports that the ball has arrived without stopping it.
    addFixture(*rotationAxisBody_, axis)->SetSensor(true);

    // A saved game may open with the ball already inside. Then the outer ring and the inner sensor
    // are not built at all, and outer_.body stays null.
    if (ballInInnerCircle_) {
        initMazeBody(inner_);
    } else {
        initMazeBody(outer_);
        initInnerCircleFakeBody();
        b2CircleShape inside;
        // The sensor is smaller than the disc by a whole ball, so it is touched when the ball is
        // fully inside. With a radius of 300 and a ball 40 wide it measures 260, and the ball, 20
        // in radius, reaches it with its centre 280 from the middle.
        inside.m_radius = (inner_.radius - ball_->getContentSize().width) * worldScale_;
        innerSensorBody_ = addBody(*world_, b2_staticBody, MBT_INNER_SENSOR);
        addFixture(*innerSensorBody_, inside)->SetSensor(true);
    }
    initBall();
    // The gap stays open as long as the ball has yet to enter. The result may be null if the graph
    // has no points.
    innerWallBody_ = initWall("INNER_WALL", ballInInnerCircle_, innerWallAngle_);
    initWall("OUTER_WALL", true, 0);
}

void MGMazePuzzle::initBall() {
    ballBody_ = addBody(*world_, b2_dynamicBody, MBT_BALL);
    ballBody_->SetTransform(toB2((ball_->getPosition() - centre_) * worldScale_), 0);
    // The rings are dynamic bodies too, and Box2D checks a fast body continuously against those
    // only if it is a bullet; otherwise the ball could jump through a thin part.
    ballBody_->SetBullet(true);
    // Asleep on the inner wall, it would hang in the air when the gap turns under it.
    ballBody_->SetSleepingAllowed(false);
    ballBody_->SetLinearDamping(setting("ball_damping").valueOr(0.0f));
    b2CircleShape shape;
    shape.m_radius = ball_->getContentSize().width / 2 * worldScale_;
    b2Fixture* fixture = addFixture(*ballBody_, shape);
    fixture->SetFriction(setting("ball_friction").valueOr(0.0f));
    fixture->SetRestitution(setting("ball_restitution").valueOr(0.2f));
    const float mass = setting("ball_mass").valueOr(0.0f);
    // A missing, zero or negative mass becomes 1, so that the ball keeps a positive mass.
    setBodyMass(*ballBody_, mass > 0 ? mass : 1);
}

void MGMazePuzzle::initMazeBody(Ring& ring) {
    ring.body = addBody(*world_, b2_dynamicBody);
    // Nodes turn clockwise in degrees and bodies counter-clockwise in radians, hence the minus
    // sign. The turned corners let the body start at angle 0 while it matches the node as it
    // stands.
    const b2Rot turn(-engine::radians(ring.rotation));
    for (const auto& [name, graph] : BGDHelper::getModuleGraphs(ring.node, true)->getGraphsMap()) {
        if (name.find("PART") == name.npos) continue;
        std::vector<b2Vec2> corners;
        for (const Vec2& point : getGraphPoints(ring.node, name)) corners.push_back(b2Mul(turn, toB2((point - ring.node->getAnchorInPoints()) * worldScale_)));
        // A bad graph costs the ring this one part; the others are still built.
        if (!isPolygon(corners)) {
            engine::logError("[MGMazePuzzle] the graph %s of %s is no polygon", name.c_str(), ring.name.c_str());
            continue;
        }
        b2PolygonShape part;
        part.Set(corners.data(), static_cast<int>(corners.size()));
        addFixture(*ring.body, part, partCategory, partCategory)->SetFriction(ring.friction);
    }
    // With gravity, a ring whose parts weigh unevenly about the hinge would swing by itself while
    // its rotation is free. The inner disc keeps its gravity.
    if (&ring == &outer_) ring.body->SetGravityScale(0);
    mount(ring);
}

// Until the ball is inside, the disc is only something to turn.
void MGMazePuzzle::initInnerCircleFakeBody() {
    // An equilateral triangle around the origin: a reach of 10 gives (10, 0), (-5, 8.66) and (-5,
    // -8.66). Its centre of mass is on the hinge, so gravity does not turn it.
    const float reach = 0.9f * inner_.radius * worldScale_, side = reach * std::numbers::sqrt3_v<float> / 2;
    const b2Vec2 corners[] = {{reach, 0}, {-reach / 2, side}, {-reach / 2, -side}};
    b2PolygonShape triangle;
    triangle.Set(corners, 3);
    inner_.body = addBody(*world_, b2_dynamicBody);
    // It meets nothing: built anew, its corners lie anywhere, and one could bar the gap.
    addFixture(*inner_.body, triangle, partCategory, 0);
    mount(inner_);
}

// Call it after the fixtures are added, since the mass is shared out among them. The ring starts
// locked, and onTouchMoved unlocks it.
void MGMazePuzzle::mount(Ring& ring) {
    setBodyMass(*ring.body, ring.mass);
    ring.body->SetAngularDamping(ring.damping);
    ring.body->SetFixedRotation(true);
    b2RevoluteJointDef joint;
    // The anchor is the world's origin, which is the maze's centre, so the ring can turn but not
    // travel.
    joint.Initialize(rotationAxisBody_, ring.body, {0, 0});
    world_->CreateJoint(&joint);
}

// Of edges with two sides: the inner wall first keeps the ball out, and later in, when its gap has closed.
b2Body* MGMazePuzzle::initWall(Name graph, bool closed, float angle) {
    std::vector<Vec2> points = getGraphPoints(background_, graph);
    if (points.empty()) return nullptr;
    // Repeating the first point makes the loop below add the edge that shuts the gap.
    if (closed) points.push_back(points.front());
    b2Body* wall = addBody(*world_, b2_staticBody);
    wall->SetTransform({0, 0}, angle);
    const auto corner = [&](size_t i) { return toB2((points[i] - background_->getAnchorInPoints()) * worldScale_); };
    for (size_t i = 1; i < points.size(); ++i) {
        // Points that nearly coincide would give an edge without a usable direction.
        if (b2Distance(corner(i - 1), corner(i)) <= b2_linearSlop) continue;
        b2EdgeShape edge;
        edge.SetTwoSided(corner(i - 1), corner(i));
        addFixture(*wall, edge, wallCategory, partCategory);
    }
    return wall;
}

// Taking the pointer by reference lets it be cleared here, so a second call does nothing. Box2D
// removes the body's fixtures and joints along with it, so the hinge needs no clearing up.
void MGMazePuzzle::destroyBody(b2Body*& body) {
    if (body) world_->DestroyBody(std::exchange(body, nullptr));
}

void MGMazePuzzle::removeFirstPhaseBodies() {
    // From here until initMazeBody builds the disc anew, both rings have no body.
    // updatePhysicsWorld must not run in between, as updateSounds reads the inner body without a
    // check.
    ballInInnerCircle_ = true;
    for (b2Body** body : {&outer_.body, &inner_.body, &innerSensorBody_, &innerWallBody_}) destroyBody(*body);
    innerWallBody_ = initWall("INNER_WALL", true, 0);
}

void MGMazePuzzle::switchCircles() {
    removeFirstPhaseBodies();
    // The player may have turned the disc since it was first built. Taking the node's present
    // rotation as the new start keeps the picture from jumping when the new body begins at angle
    // 0.
    inner_.rotation = inner_.node->getRotation();
    initMazeBody(inner_);
}

void MGMazePuzzle::drawDebug() const {
    debugDrawNode_->clear();
    for (const b2Body* body = world_->GetBodyList(); body; body = body->GetNext()) {
        const engine::Color4F color = body->GetType() == b2_staticBody ? engine::Color4F{0, 1, 0, 1} : engine::Color4F{1, 0, 0, 1};
        // The inverse of the scaling used to build the bodies: divide by worldScale_, then move
        // the origin back to the centre.
        const auto inView = [&](const b2Vec2& local) { return centre_ + Vec2(body->GetWorldPoint(local).x, body->GetWorldPoint(local).y) / worldScale_; };
        for (const b2Fixture* fixture = body->GetFixtureList(); fixture; fixture = fixture->GetNext()) {
            if (fixture->GetType() == b2Shape::e_circle) {
                debugDrawNode_->drawCircle(inView({0, 0}), fixture->GetShape()->m_radius / worldScale_, 10, color);
            } else if (fixture->GetType() == b2Shape::e_edge) {
                const auto* edge = static_cast<const b2EdgeShape*>(fixture->GetShape());
                debugDrawNode_->drawLine(inView(edge->m_vertex1), inView(edge->m_vertex2), color);
            } else {
                // Circles, edges and polygons are the only shapes made here, so what is left must
                // be a polygon.
                const auto* polygon = static_cast<const b2PolygonShape*>(fixture->GetShape());
                std::vector<Vec2> corners;
                std::transform(polygon->m_vertices, polygon->m_vertices + polygon->m_count, std::back_inserter(corners), inView);
                debugDrawNode_->drawPolygon(corners, true, color);
            }
        }
    }
}
