#include "Classes/MiniGames/Locks/MGMetalBoxLock.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"

using engine::Node;
using engine::Vec2;
using Lines = MirroredLines;

namespace {

constexpr uint8_t dotOpacity = 200;
constexpr float fadeSpeed = 1020; // opacity a second

// For a picture that points to the right. What leads nowhere lies as if it led to the left.
float angleOf(Lines::eDirection direction) { return std::array{180.0f, 180.0f, 0.0f, 270.0f, 90.0f}[direction]; }

// For a picture that joins the right side and the lower one.
float angleOfCorner(Lines::eDirection one, Lines::eDirection other) {
    const Vec2 between = Lines::unitOf(one) + Lines::unitOf(other);
    return between.y < 0 ? (between.x > 0 ? 0 : 90) : between.x < 0 ? 180 : 270;
}

float timeToLight(const Node& dot) { return std::max(static_cast<float>(dotOpacity - dot.getOpacity()) / fadeSpeed, 0.0f); }

} // namespace

// --- Building

void MGMetalBoxLock::initPlayfield() {
    Node *zone = nodeOf("zone"), *cell = nodeOf(data_.ratioGroup + "/plate_pref"), *plate = nodeOf("plate_pref_2");
    for (Side& side : sides_) side.head = nodeOf("blink" + side.suffix);
    if (!zone || !cell || !plate || !sides_[0].head || !sides_[1].head) return;
    zone_ = zone;
    data_.cellSize = cell->getBoundingBox().size;
    const Vec2 indent(data_.indent, data_.indent);
    origin_ = convertPoint(plate->getPosition() - plate->getContentSize().toVec() / 2 - indent, *plate->getParent(), *zone) + indent / 2;
    // Before the heads and the stages, which lie above them in the same layer. Neither line holds more than half of the points.
    for (const std::string name : {"corner", "corner_start", "brick", "line"})
        for (const Side& side : sides_)
            for (int i = 0; i < data_.rowsCount * data_.colsCount / 2; ++i)
                hide(pieces_[name + side.suffix].nodes.emplace_back(build(data_.ratioGroup + "/" + name + side.suffix, zone_)));
    for (const Side& side : sides_) {
        BCommonHelper::changeParentNode(side.head, zone);
        act(side.head, "blink");
    }
    setHeadsActive(false);
}

void MGMetalBoxLock::initNewStage() {
    dots_.clear();
    for (Node* node : std::exchange(stageNodes_, {})) node->removeFromParent();
    activeColor_ = COLOR_NONE;
    for (Side& side : sides_) side = {.color = side.color, .suffix = side.suffix, .head = side.head, .exitState = side.exitState};

    const Lines::Measures measures{.pitch = data_.cellSize.toVec() + Vec2(data_.indent, data_.indent), .tolerance = data_.indent,
                                   .gap = data_.indent * (data_.lineSizeEndRatio - data_.lineSizeStartRatio),
                                   .exitDepth = data_.indent * (data_.lineSizeStartRatio + 3 * data_.lineSizeEndRatio)};
    lines_ = Lines(data_.rowsCount, data_.colsCount, setting("levels")[std::to_string(stageNumber_)].table(), measures);
    if (lines_.getPath().empty()) return engine::logError("[MGMetalBoxLock] stage %d has no blue enter", stageNumber_);
    for (const Lines::Mark& mark : lines_.getMarks()) mark.kind == Lines::POINT_DOT ? constructDot(mark) : constructPort(mark);

    for (const Side& side : sides_) {
        show(side.head);
        if (Node* displays = getChildByPath(side.exit, "enter_g_core/dots"))
            for (const auto& display : displays->getChildren())
                display->setVisible(std::ssize(display->getChildren()) == std::ranges::count(dots_, side.color, &sDot::color));
    }
    drawLines();
}

Node* MGMetalBoxLock::buildForStage(Name name) {
    Node* node = build(data_.ratioGroup + "/" + name, zone_);
    if (node) stageNodes_.emplace_back(node)->setVisible(true);
    return node;
}

// An enter or an exit: a stub that leads out of the grid, with lamps at its end.
void MGMetalBoxLock::constructPort(const Lines::Mark& mark) {
    const bool isExit = mark.kind == Lines::POINT_EXIT;
    Node* port = buildForStage((isExit ? "exit" : "enter") + sideOf(mark.color).suffix);
    Node* stub = port ? port->getChildByName("start_line") : nullptr;
    if (!stub) return;
    if (isExit) sideOf(mark.color).exit = port;
    // Only its parts count, as they are.
    port->setScale(1);
    port->setRotation(0);
    port->setLocalZ(0);
    // From the bottom up, where they share a layer.
    for (const char* part : {"start_line", "outer_circle", "enter_g_circle", "enter_g_st", "enter_g_st_wrong", "enter_g_core"})
        BCommonHelper::changeParentNode(port->getChildByName(part), port);
    const eDirection outwards = lines_.borderSide(mark.location);
    const Vec2 root = convertPoint(origin_ + lines_.positionOf(mark.location) + Lines::unitOf(outwards) * data_.indent / 2, *zone_, *port);
    for (const auto& part : port->getChildren()) part->setPosition(root + Lines::unitOf(outwards) * stub->getContentSize().width * stub->getScale());
    stub->setPosition(root);
    stub->setRotation(angleOf(outwards));
    stub->setContentSize({stub->getContentSize().width, data_.lineSize.height});
    if (Node* core = port->getChildByName("enter_g_core")) {
        core->setPosition(root);
        core->setRotation(angleOf(outwards) - 180);
    }
}

void MGMetalBoxLock::constructDot(const Lines::Mark& mark) {
    Node* cell = buildForStage("dot" + sideOf(mark.color).suffix);
    if (!cell) return;
    const eDirection border = lines_.borderSide(mark.location);
    cell->setPosition(origin_ + lines_.positionOf(mark.location));
    if (border != DIRECTION_NONE) cell->setRotation(angleOf(border) + 90);
    setShown(cell->getChildByName("patch"), border != DIRECTION_NONE);
    Node* light = cell->getChildByName("light");
    if (!light) return;
    SceneHelper::changeParentNodeWithPositionRecalc(light, zone_);
    light->setLocalZ(cell->getLocalZ() + 1);
    stageNodes_.push_back(light);
    dots_.push_back({mark.location, mark.color, light, cell->getChildByName("start_light"), light->getPosition(), light->getContentSize()});
}

// --- The lines

Vec2 MGMetalBoxLock::toWorld(const Vec2& position) const { return zone_->convertToWorldSpace(origin_ + position); }

// Its own inverse.
Vec2 MGMetalBoxLock::seenAs(eColor color, const Vec2& blue) const { return color == COLOR_GREEN ? lines_.positionOf(lines_.mirror({})) - blue : blue; }

Node* MGMetalBoxLock::showPiece(Name name, const Vec2& position, float rotation) {
    Pieces& pieces = pieces_[name];
    Node* piece = pieces.used < pieces.nodes.size() ? pieces.nodes[pieces.used++] : nullptr;
    if (!piece) return nullptr;
    piece->setVisible(true);
    piece->setPosition(origin_ + position);
    piece->setRotation(rotation);
    return piece;
}

void MGMetalBoxLock::drawLines() {
    for (auto& [name, pieces] : pieces_) {
        pieces.used = 0;
        for (Node* piece : pieces.nodes) hide(piece);
    }
    for (Side& side : sides_) {
        drawLine(side);
        updateExitState(side);
    }
    for (sDot& dot : dots_)
        if (const bool held = lines_.holderOf(dot.location) == dot.color; held != dot.isTaken()) updateDotState(dot, held ? DOT_FLYING_TO_EXIT : DOT_RETURNING);
}

// A segment for each straight run, and a piece on each point where one begins.
void MGMetalBoxLock::drawLine(Side& side) {
    const std::vector<sLocation>& path = lines_.getPath();
    const float halfTurn = side.color == COLOR_GREEN ? 180 : 0;
    const auto leaving = [&](size_t index) { return index + 1 < path.size() ? lines_.cameInto(index + 1) : lines_.getHeading(); };
    side.tipSegment = nullptr;

    for (size_t first = 0, last; first < path.size() && leaving(first) != DIRECTION_NONE; first = last) {
        const eDirection way = leaving(first), entrance = first == 0 ? lines_.borderSide(path[0]) : Lines::getRevertedDirection(lines_.cameInto(first));
        const Vec2 point = lines_.positionOf(path[first]);
        if (entrance == Lines::getRevertedDirection(way)) showPiece("brick" + side.suffix, seenAs(side.color, point), Lines::unitOf(way).x != 0 ? 0 : 90);
        else if (entrance != DIRECTION_NONE)
            showPiece((first == 0 ? "corner_start" : "corner") + side.suffix, seenAs(side.color, point), angleOfCorner(entrance, way) + halfTurn);

        for (last = first + 1; last < path.size() && leaving(last) == way;) ++last;
        const Vec2 unit = Lines::unitOf(way), start = point + unit * data_.indent * data_.lineSizeStartRatio;
        const Vec2 end = last < path.size() ? lines_.positionOf(path[last]) - unit * data_.indent * data_.lineSizeEndRatio : lines_.getTip();
        side.tipSegment = showPiece("line" + side.suffix, seenAs(side.color, start), angleOf(way) + halfTurn);
        if (!side.tipSegment) continue;
        side.tipSegment->setOpacity(255);
        side.tipSegment->setContentSize({std::max((end - start).dot(unit), 0.0f), data_.lineSize.height});
    }
    placeHead(side);
}

// At home it stands in the enter; on its way it recoils with its line.
void MGMetalBoxLock::placeHead(const Side& side) {
    if (lines_.getPath().empty()) return;
    Vec2 tip = lines_.getTip();
    if (lines_.getHeading() == DIRECTION_NONE) tip += Lines::unitOf(lines_.borderSide(lines_.getPath().front())) * data_.indent / 2;
    if (const Node* segment = side.tipSegment) tip -= Lines::unitOf(lines_.getHeading()) * segment->getContentSize().width * (1 - segment->getScaleX());
    side.head->setPosition(origin_ + seenAs(side.color, tip));
}

// The lines keep their length meanwhile.
void MGMetalBoxLock::bounceLines() {
    constexpr float beat = 0.1f;
    onceAfter("BOUNCE", 4 * beat, [] {});
    for (const Side& side : sides_) {
        if (!side.tipSegment || side.tipSegment->getContentSize().width <= 0) continue;
        const float squeeze = 0.3f * data_.lineSize.width / side.tipSegment->getContentSize().width;
        side.tipSegment->runAction(engine::sequence(engine::scaleTo(beat, 1 - squeeze, 1), engine::scaleTo(beat, 1 - squeeze / 3, 1),
                                                    engine::scaleTo(beat, 1 - 2 * squeeze / 3, 1), engine::scaleTo(beat, 1, 1)));
    }
}

void MGMetalBoxLock::updateExitState(Side& side) {
    const Lines::eExitState state = lines_.getExitState(side.color);
    if (std::exchange(side.exitState, state) == state) return;
    const auto setLamp = [&](const char* name, const char* track, bool lit) {
        Node* lamp = getChildByPath(side.exit, name);
        setShown(lamp, lit);
        if (lit) act(lamp, track);
        else stop(lamp, track);
    };
    setLamp("enter_g_st", "correct", state == Lines::EXIT_COMPLETE);
    setLamp("enter_g_st_wrong", "wrong", state == Lines::EXIT_WRONG);
    setShown(getChildByPath(side.exit, "start_line"), state != Lines::EXIT_IDLE);
    for (const Side& each : sides_) setShown(each.head, state == Lines::EXIT_IDLE);
    if (state == Lines::EXIT_WRONG) startSoundWithBreak("MG_METAL_BOX_LINE_WRONG");
}

// --- The dots

void MGMetalBoxLock::updateDotState(sDot& dot, eDotState state) {
    const eDotState before = std::exchange(dot.state, state);
    if (before == state) return;
    dot.node->stopAllActions();
    dot.node->setVisible(state == DOT_FLYING_TO_EXIT || state == DOT_RETURNING);
    if (state != DOT_RETURNING) dot.node->runAction(engine::fadeTo(timeToLight(*dot.node), dotOpacity));
    setShown(dot.startLightNode, state == DOT_AT_START);
    setShown(dot.exitSlotNode, state == DOT_AT_EXIT);
    if (state != DOT_AT_EXIT) dot.exitSlotNode = nullptr;

    if (state == DOT_FLYING_TO_EXIT) {
        if (before == DOT_AT_START) playSound("MG_METAL_BOX_RHOMBUS_TAKE");
        flyToExit(dot);
    } else if (state == DOT_RETURNING) {
        returnToStart(dot);
    } else if (state == DOT_AT_START) {
        dot.node->setContentSize(dot.size);
        dot.node->setPosition(dot.startPosition);
    }
}

void MGMetalBoxLock::flyToExit(sDot& dot) {
    const auto all = std::ranges::count(dots_, dot.color, &sDot::color);
    const auto taken = std::ranges::count_if(dots_, [&](const sDot& other) { return other.color == dot.color && other.isTaken(); });
    const Side& side = sideOf(dot.color);
    const Node* slot = dot.exitSlotNode =
        getChildByPath(side.exit, "enter_g_core/dots/" + std::to_string(all) + "/dot_" + std::to_string(taken) + "/dot" + side.suffix);
    if (!slot || data_.dotMoveSpeed <= 0) return;
    const Vec2 start = dot.node->getPosition(), target = convertPoint(slot->getPosition(), *slot->getParent(), *zone_), way = target - start;
    const float seconds = way.length() / data_.dotMoveSpeed;
    const auto flight = engine::eased({engine::Ease::PowerInOut, 1.5}, engine::bezierTo(seconds, start, start + Vec2(way.x * 0.8f, way.y * 1.4f), target));
    dot.node->runAction(engine::sequence(engine::spawn(engine::resizeTo(seconds, slot->getContentSize()), flight),
                                         engine::call([this, &dot] { updateDotState(dot, DOT_AT_EXIT); })));
}

// It goes out where it is, and lights up at home.
void MGMetalBoxLock::returnToStart(sDot& dot) {
    const bool isAway = dot.node->getPosition() != dot.startPosition;
    const float lighting = isAway ? dotOpacity / fadeSpeed : timeToLight(*dot.node);
    dot.node->runAction(engine::sequence(isAway ? engine::fadeOut(dot.node->getOpacity() / fadeSpeed) : engine::delay(0), engine::place(dot.startPosition),
                                         engine::spawn(engine::fadeTo(lighting, dotOpacity), engine::resizeTo(lighting, dot.size)),
                                         engine::call([this, &dot] { updateDotState(dot, DOT_AT_START); })));
}
