#include "Classes/MiniGames/Arrangement/MGBurntPicture.h"

#include "Classes/Gui/NodeHelper.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

#include <algorithm>

using namespace sessions;
using engine::Vec2;

namespace {

const SceneLogic<MGBurntPicture> burntPicture{"MG_BURNT_PICTURE", {"DEFAULT"}};

void shiftPart(const MGBurntPicture::sPicturePart& part, const Vec2& delta) {
    for (const auto& piece : part) piece.node->setPosition(piece.node->getPosition() + delta);
}

engine::Rect boxOfPart(const MGBurntPicture::sPicturePart& part) {
    engine::Rect box = part.front().node->getBoundingBox();
    for (const auto& piece : part) box = box.unionWith(piece.node->getBoundingBox());
    return box;
}

float flightTime(const Vec2& way, float speed) { return speed > 0 ? way.length() / speed : 0; }

} // namespace

engine::Node* MGBurntPicture::getSocket(const sSinglePiece& of, const sSinglePiece& neighbour) {
    const auto& children = of.node->getChildren();
    const auto socket = std::ranges::find_if(children, [&](const auto& child) { return child->getName() == neighbour.node->getName() && child->getCustomID() == "PIECE"; });
    return socket == children.end() ? nullptr : socket->get();
}

// --- Opening and saving

void MGBurntPicture::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    assembled_ = nodeOf("assembled");
    const sPicturePart pieces = collectPieces();
    if (pieces.empty()) return engine::logError("[MGBurntPicture] the picture has no pieces");
    initMGParams();
    listenToTouches(assembled_, {
        .began = [this](Touch& touch) { return onTouchBegan(touch); },
        .moved = [this](Touch& touch) {
            if (dragged_) shiftPart(*dragged_, assembled_->convertToNodeSpace(touch.location) - assembled_->convertToNodeSpace(touch.location - touch.delta()));
        },
        .ended = [this](Touch& touch) { onTouchEnded(touch); },
    });
    if (once(firstTimeInit)) firstPicturePartsInit(pieces);
    else loadPictureParts(pieces);
    for (const sPicturePart& part : parts_)
        if (isOutsideScreen(part)) shiftPart(part, getMoveDeltaForPartFlyBack(part));
    for (const sSinglePiece& piece : pieces) lendTracks("piece_actions", piece.node);
    checkForWin();
}

void MGBurntPicture::initMGParams() {
    const auto length = [this](const char* key) { return setting(key).valueOr(0.0f) * screenSize().height; };
    dragOffset_ = {length("drag_item_offset_x"), length("drag_item_offset_y")};
    flyToCenterSpeed_ = length("fly_to_center_speed");
    centerThreshold_ = length("center_threshold");
    flyBackSpeed_ = length("drag_fly_back_speed");
    mergeSpeed_ = length("parts_merge_speed");
    setting("remove_offset_on_drag_finish").into(removeOffsetOnDrop_);
    skipDelay_ = setting("skip_start_delay").value().getFloat();
    skipProgression_ = setting("skip_progression_percent").value().getFloat();
    skipMinDelay_ = setting("skip_min_delay").value().getFloat();
    screenPolygon_ = getPolygon(assembled_, GuiManager::getUISkinAdaptive() + "_SCREEN");
}

MGBurntPicture::sPicturePart MGBurntPicture::collectPieces() const {
    sPicturePart pieces;
    if (!assembled_) return pieces;
    for (const auto& child : assembled_->getChildren()) {
        const std::string& name = child->getName();
        if (child->getCustomID() == "PIECE") pieces.push_back({child.get(), engine::toInt(name.substr(name.find('_') + 1)), child->getLocalZ(), child->getPosition()});
    }
    std::ranges::sort(pieces, {}, [](const sSinglePiece& piece) { return piece.node->getName(); });
    return pieces;
}

void MGBurntPicture::firstPicturePartsInit(const sPicturePart& pieces) {
    for (const sSinglePiece& piece : pieces) {
        piece.node->setLocalZ(1);
        parts_.push_back({piece});
    }
    savePicturePartsInfo();
}

void MGBurntPicture::loadPictureParts(const sPicturePart& pieces) {
    sPicturePart unclaimed = pieces;
    const BValue saved = loadValue("PICTURE_PARTS_INFO");
    for (const std::string& names : Setting(saved).valueOr<std::vector<std::string>>({})) {
        sPicturePart part;
        for (const std::string& id : engine::split(names, '|')) {
            const auto piece = std::ranges::find(unclaimed, engine::lowerCase(id), [](const sSinglePiece& one) { return one.node->getName(); });
            if (piece == unclaimed.end()) continue;
            piece->node->setPosition(loadPoint(id + "_POSITION_X", id + "_POSITION_Y"));
            piece->node->setLocalZ(profile().getSessionInt(id + "_ZORDER", 1));
            part.push_back(*piece);
            unclaimed.erase(piece);
        }
        if (!part.empty()) parts_.push_back(std::move(part));
    }
    // What a damaged save has lost lies where it began.
    for (const sSinglePiece& piece : unclaimed) parts_.push_back({piece});
}

void MGBurntPicture::savePicturePartsInfo() const {
    BValue::Vector saved;
    for (const sPicturePart& part : parts_) {
        std::string names;
        for (const sSinglePiece& piece : part) {
            const std::string id = NodeHelper::idFromName(piece.node->getName());
            names += id + "|";
            savePoint(id + "_POSITION_X", id + "_POSITION_Y", piece.getRestingPlace());
            profile().setSessionInt(id + "_ZORDER", piece.node->getLocalZ());
        }
        saved.emplace_back(names);
    }
    saveValue("PICTURE_PARTS_INFO", saved);
}

// --- Dragging

MGBurntPicture::sPicturePart* MGBurntPicture::getPicturePartForDragByTouch(const Vec2& place) {
    sPicturePart* found = nullptr;
    int topmost = -10000;
    for (sPicturePart& part : parts_)
        for (const sSinglePiece& piece : part) {
            if (piece.node->getLocalZ() <= topmost || !BCommonHelper::pnpoly(getPolygon(piece.node, "POLY"), piece.node->convertToNodeSpace(place))) continue;
            found = &part;
            topmost = piece.node->getLocalZ();
            break;
        }
    return found;
}

bool MGBurntPicture::onTouchBegan(const Touch& touch) {
    constexpr int aboveAll = 10000000;
    // A window that opens under the finger keeps its lifting from being heard.
    if (dragged_) onTouchEnded(touch);
    if (dragged_ || isMGComplete() || !(dragged_ = getPicturePartForDragByTouch(touch.location))) return false;
    for (const sSinglePiece& piece : *dragged_) piece.node->setLocalZ(aboveAll + piece.viewZOrder);
    shiftPart(*dragged_, dragOffset_);
    playAnySound("MG_BURNED_PICTURE_UP", 1, 5);
    return true;
}

void MGBurntPicture::onTouchEnded(const Touch& touch) {
    if (!dragged_) return;
    playRandomDropSound();
    if (removeOffsetOnDrop_) shiftPart(*dragged_, -dragOffset_);
    if (isOutsideScreen(*dragged_)) return flyDraggedPartToClosestPos();
    mergeDraggedPartWithCorrectParts(touch.location);
    stopDragPicturePart();
    checkForWin();
}

void MGBurntPicture::stopDragPicturePart() {
    if (!dragged_) return;
    int highestBelow = 0;
    for (const sPicturePart& part : parts_) {
        if (&part == dragged_) continue;
        for (const sSinglePiece& other : part)
            for (const sSinglePiece& piece : *dragged_)
                if (other.node->getBoundingBox().intersects(piece.node->getBoundingBox())) highestBelow = std::max(highestBelow, other.node->getLocalZ());
    }
    for (const sSinglePiece& piece : *dragged_) piece.node->setLocalZ(highestBelow + 1 + piece.viewZOrder);
    dragged_ = nullptr;
    savePicturePartsInfo();
}

bool MGBurntPicture::isOutsideScreen(const sPicturePart& part) const {
    return std::ranges::any_of(part, [this](const sSinglePiece& piece) { return !BCommonHelper::pnpoly(screenPolygon_, piece.node->getPosition()); });
}

Vec2 MGBurntPicture::getScreenCentre() const { return assembled_->convertToNodeSpace(middleOf(screenSize())); }

// To the middle of the nearest edge, and from there towards the centre until all of it is inside.
Vec2 MGBurntPicture::getMoveDeltaForPartFlyBack(const sPicturePart& part) const {
    const Vec2 centre = boxOfPart(part).center();
    Vec2 edge;
    for (size_t i = 0, count = screenPolygon_.size(); i < count; ++i) {
        const Vec2 midpoint = (screenPolygon_[(i + count - 1) % count] + screenPolygon_[i]) / 2;
        if (i == 0 || midpoint.distance(centre) < edge.distance(centre)) edge = midpoint;
    }
    std::vector<Vec2> outline;
    for (const sSinglePiece& piece : part)
        for (const Vec2& corner : getPolygon(piece.node, "POLY")) outline.push_back(convertPoint(corner, *piece.node, *assembled_));

    Vec2 delta = edge - centre;
    const auto isInside = [&](const Vec2& corner) { return BCommonHelper::pnpoly(screenPolygon_, corner + delta); };
    const Vec2 inwards = getScreenCentre() - edge;
    const int steps = static_cast<int>(inwards.length() / (screenSize().height / 100));
    for (int step = 0; step < steps && !std::ranges::all_of(outline, isInside); ++step) delta += inwards / static_cast<float>(steps);
    return delta;
}

void MGBurntPicture::flyDraggedPartToClosestPos() {
    const Vec2 delta = getMoveDeltaForPartFlyBack(*dragged_);
    addTouchLock();
    runningDocks_ += static_cast<int>(dragged_->size());
    for (const sSinglePiece& piece : *dragged_)
        piece.node->runAction(engine::sequence(engine::moveBy(flightTime(delta, flyBackSpeed_), delta), engine::call([this] {
            if (--runningDocks_ > 0) return;
            stopDragPicturePart();
            delTouchLock();
        })));
}

// --- Docking

bool MGBurntPicture::checkPicturePartForMerge(const sPicturePart& part, const Vec2& finger) const {
    for (const sSinglePiece& dropped : *dragged_)
        for (const sSinglePiece& lying : part) {
            Node* socket = getSocket(lying, dropped);
            if (!socket) continue;
            for (const Vec2& place : {assembled_->convertToWorldSpace(dropped.node->getPosition()), finger})
                if (BCommonHelper::pnpoly(getPolygon(socket, "POLY"), socket->convertToNodeSpace(place))) return true;
        }
    return false;
}

void MGBurntPicture::mergeDraggedPartWithCorrectParts(const Vec2& finger) {
    std::vector<sPicturePart*> candidates;
    for (sPicturePart& part : parts_)
        if (&part != dragged_ && checkPicturePartForMerge(part, finger)) candidates.push_back(&part);
    if (candidates.empty()) return;

    const sPicturePart* target = *std::ranges::max_element(candidates, {}, [](const sPicturePart* part) { return part->size(); });
    dockPicturePartToAnother(*dragged_, *target);
    for (sPicturePart* part : candidates)
        if (part != target) dockPicturePartToAnother(*part, *dragged_);
    for (sPicturePart* part : candidates) {
        dragged_->insert(dragged_->end(), part->begin(), part->end());
        part->clear();
    }
    parts_.remove_if([](const sPicturePart& part) { return part.empty(); });
    connectCount.set(connectCount + 1);
}

// To where the target is going, should it be docking itself.
std::optional<Vec2> MGBurntPicture::getDeltaToMovePartForDock(const sPicturePart& moving, const sPicturePart& target) const {
    for (const sSinglePiece& piece : moving)
        for (const sSinglePiece& lying : target)
            if (const Node* socket = getSocket(lying, piece)) {
                const Vec2 drift = lying.getRestingPlace() - lying.node->getPosition();
                return convertPoint(socket->getPosition(), *lying.node, *assembled_) + drift - piece.node->getPosition();
            }
    return std::nullopt;
}

void MGBurntPicture::dockPicturePartToAnother(sPicturePart& moving, const sPicturePart& target) {
    const Vec2 delta = getDeltaToMovePartForDock(moving, target).value_or(Vec2());
    const float seconds = std::max(flightTime(delta, mergeSpeed_), 0.1f);
    for (sSinglePiece& piece : moving) {
        piece.destination = piece.node->getPosition() + delta;
        addTouchLock();
        ++runningDocks_;
        piece.node->runAction(engine::sequence(engine::moveTo(seconds, *piece.destination), engine::call([this] { onDockAnimationFinished(); })));
    }
}

void MGBurntPicture::onDockAnimationFinished() {
    delTouchLock();
    if (--runningDocks_ > 0) return;
    for (sPicturePart& part : parts_)
        for (sSinglePiece& piece : part) piece.destination.reset();
    if (parts_.size() == 1) runFinalSequence();
}

// --- The end

void MGBurntPicture::checkForWin() {
    if (parts_.size() != 1) return;
    MGCompleteFinishCondition();
    if (runningDocks_ == 0) runFinalSequence();
}

void MGBurntPicture::runFinalSequence() {
    lockTouches();
    const engine::Rect box = boxOfPart(collectPieces());
    // All in one node, so that the final track can lay something over them, however high the last of them were dropped.
    const auto picture = engine::Node::create();
    picture->setContentSize(box.size);
    picture->setAnchorPoint({0.5f, 0.5f});
    picture->setPosition(box.center());
    assembled_->addChild(picture);
    for (const auto& child : engine::Node::Children(assembled_->getChildren())) { // as they lie on one another
        if (child->getCustomID() != "PIECE") continue;
        BCommonHelper::changeParentNode(child.get(), picture.get());
        child->setPosition(child->getPosition() - box.origin);
    }
    const Vec2 way = getScreenCentre() - box.center();
    const float seconds = way.length() > centerThreshold_ ? flightTime(way, flyToCenterSpeed_) : 0;
    if (seconds > 0) picture->runAction(engine::eased({engine::Ease::PowerIn, 1.5}, engine::moveBy(seconds, way)));
    runAfter(std::max(seconds, act(assembled_, "action").seconds()), [this] { say("BB_14_MG_1", leaving()); });
}

void MGBurntPicture::runMGSkipBehavior() {
    reportCount(eMetricType::MG_BURNT_PICTURE_CONNECT, connectCount);
    lockTouches();
    float seconds = 0;
    for (const sPicturePart& part : parts_)
        for (const sSinglePiece& piece : part) {
            skipOrder_.push_back({piece.node, piece.number, piece.viewZOrder, piece.viewPosition});
            seconds = std::max(seconds, act(piece.node, "hide").seconds());
        }
    if (skipOrder_.empty()) return leaveMG();
    std::ranges::sort(skipOrder_, {}, &sSinglePiece::number);
    runAfter(seconds + skipDelay_, [this] { dockNextPartOnSkip(0); });
}

void MGBurntPicture::dockNextPartOnSkip(size_t index) {
    if (index == skipOrder_.size()) return runFinalSequence();
    const sSinglePiece& piece = skipOrder_[index];
    const sPicturePart shown(skipOrder_.begin(), skipOrder_.begin() + static_cast<std::ptrdiff_t>(index));
    const std::optional<Vec2> delta = getDeltaToMovePartForDock({piece}, shown);
    piece.node->setPosition(delta ? piece.node->getPosition() + *delta : piece.viewPosition);
    piece.node->setLocalZ(piece.viewZOrder);
    act(piece.node, "show");
    playRandomDropSound();
    if (index > 0) skipDelay_ = std::max(skipDelay_ * (1 - skipProgression_ / 100), skipMinDelay_);
    runAfter(skipDelay_, [this, index] { dockNextPartOnSkip(index + 1); });
}
