#include "Classes/Nodes/QVMapLocationNode.h"

#include "Classes/Data/ValueFields.h"
#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Nodes/IdParams.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"

#include <cmath>

using engine::Color4F;
using engine::Node;
using engine::Vec2;

namespace {

const sPhoneMapParams& mapColors() { return DataManager::getInstance().getPhoneMapParams(); }

float distanceToEdge(const Vec2& point, const Vec2& from, const Vec2& to) {
    const Vec2 edge = to - from;
    return point.distance(edge == Vec2() ? from : from.lerp(to, std::clamp((point - from).dot(edge) / edge.dot(edge), 0.0f, 1.0f)));
}

} // namespace

QVMapLocationNode::~QVMapLocationNode() {
    if (notePoint_) notePoint_->setBSpineAnimationListener(nullptr);
}

// --- Building

void QVMapLocationNode::setLocationSceneID(const std::string& id) {
    sceneID_ = id;
    updateLocationLabelString();
    updateLocationNotePointPosition();
    updateLocationUnlockGoal();
}

void QVMapLocationNode::onNodeAddChild(Node* child, const std::string& name, int) {
    if (name == "lock") lock_ = dynamic_cast<engine::Sprite*>(child);
    if (name == "background") background_ = dynamic_cast<QVCatcherNode*>(child);
    if (name == "note_point") notePoint_ = dynamic_cast<BSpineAnimation*>(child);
    if (name == "position_point") positionPoint_ = child;
    if (name == "passage_to_prev") passage_ = dynamic_cast<BDrawNode*>(child);
    if (name != "loc_name") return;
    nameLabel_ = dynamic_cast<engine::Label*>(child);
    updateLocationLabelString();
}

void QVMapLocationNode::onNodeSetup() {
    updateLocationLabelString();
    liftAboveMap(positionPoint_.get());
    liftAboveMap(notePoint_.get());
    if (notePoint_) notePoint_->setBSpineAnimationListener(this);
    if (lock_) {
        lock_->setCascadeColor(true);
        lock_->setColor(engine::Color4(mapColors().lockSprite).rgb());
    }
    for (BDrawNode* shape : {static_cast<BDrawNode*>(background_.get()), passage_.get()}) {
        if (!shape) continue;
        shape->setVisible(true);
        shape->setIsDrawVisible(true);
        shape->setDrawColor(mapColors().locationBackground);
    }
    if (!background_) return;
    background_->setIsTouchEnabled(false);
    background_->setIsSwallowTouches(false);
    background_->setCatcherNodeListener(this);
    outline_ = background_->getPolyDrawPoints();
    const auto [width, height] = background_->getContentSize();
    if (outline_.size() < 3) outline_ = {{0, 0}, {0, height}, {width, height}, {width, 0}};
}

// So that no neighbour covers it.
void QVMapLocationNode::liftAboveMap(Node* marker) {
    if (!marker || !getParent()) return;
    marker->setLocalZ(marker->getLocalZ() + getParent()->getLocalZ());
    SceneHelper::changeParentNodeWithPositionRecalc(marker, getParent());
}

void QVMapLocationNode::updateLocationLabelString() {
    if (!nameLabel_) return;
    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID_);
    std::string name = scene ? sceneID_ : "Unknown";
    if (scene && !scene->nameID.empty()) name = BGameManager::getInstance()->getStringManager()->getString(scene->nameID);
    static_cast<engine::Label&>(*nameLabel_).setString(name);
}

void QVMapLocationNode::updateLocationNotePointPosition() {
    if (!nameLabel_ || !notePoint_ || !notePoint_->getParent()) return;
    const Vec2 beforeName = nameLabel_->convertToWorldSpace({0, nameLabel_->getContentSize().height / 2});
    notePoint_->setPosition(notePoint_->getParent()->convertToNodeSpace(beforeName));
}

void QVMapLocationNode::updateLocationUnlockGoal() {
    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID_);
    const BValue* condition = scene ? valueOf(scene->params, "show_name_on_map", BValue::STRING) : nullptr;
    if (!condition) return;
    unlockGoal_.setConditionsChecker(&StoryLine::getInstance());
    unlockGoal_.setupCheckedExpression(condition->getString());
}

// --- Its look

bool QVMapLocationNode::isPlayerHere() const { return PlayerProfile::getInstance().loadLastVisitScene() == sceneID_; }

void QVMapLocationNode::updateLocationView() {
    const bool unlocked = isLocationUnlocked();
    if (nameLabel_) nameLabel_->setVisible(unlocked);
    if (lock_) lock_->setVisible(!unlocked);
    if (notePoint_) notePoint_->setVisible(unlocked && InterestPointsManager::getInstance().isPointOfInterestSceneID(sceneID_));
    if (positionPoint_) {
        BGDManager& views = *BGameManager::getInstance()->getBGDManager();
        views.stopActionTrack(positionPoint_.get(), "pulse");
        positionPoint_->setVisible(unlocked && isPlayerHere());
        if (positionPoint_->isVisible()) views.playActionTrack(positionPoint_.get(), "pulse");
    }
    updateLocationBackgroundColor();
}

void QVMapLocationNode::setLocationBackgroundColorModifier(const Color4F& modifier) {
    colorModifier_ = modifier;
    updateLocationBackgroundColor();
}

void QVMapLocationNode::updateLocationBackgroundColor() {
    const auto modified = [this](const Color4F& c) { return Color4F(c.r * colorModifier_.r, c.g * colorModifier_.g, c.b * colorModifier_.b, c.a); };
    const sPhoneMapParams& colors = mapColors();
    const bool unlocked = isLocationUnlocked();
    if (background_)
        background_->setDrawColor(modified(!unlocked ? colors.lockedLocationBackground : isPlayerHere() ? colors.playersLocationBackground : colors.locationBackground));
    if (passage_)
        passage_->setDrawColor(modified(unlocked && PlayerProfile::getInstance().isSceneUnlock(sceneID_) ? colors.locationBackground : colors.lockSprite));
}

Color4F QVMapLocationNode::getLocationBackgroundDrawColor() const { return background_ ? background_->getDrawColor() : Color4F(0, 0, 0, 0); }

void QVMapLocationNode::onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) {
    if (track == "Points_Idle" || track == "Points_Action") notePoint_->playTrack(std::exchange(tapped_, false) ? "Points_Action" : "Points_Idle", SLM_ONCE);
}

// --- Touches and places

void QVMapLocationNode::setLocationTouchEnabled(bool enabled) {
    if (background_) background_->setIsTouchEnabled(enabled);
}

Vec2 QVMapLocationNode::getLocationWorldPos() const { return nameLabel_ ? convertToWorldSpace(nameLabel_->getPosition()) : Vec2(); }

float QVMapLocationNode::getDistToLocationFromPos(const Vec2& world) const {
    float nearest = INFINITY;
    if (!background_ || outline_.empty()) return nearest;
    const Vec2 point = background_->convertToNodeSpace(world);
    if (BCommonHelper::pnpoly(outline_, point)) return 0;
    for (size_t i = 0; i < outline_.size(); ++i) nearest = std::min(nearest, distanceToEdge(point, outline_[i], outline_[(i + 1) % outline_.size()]));
    return nearest;
}

// --- In views

namespace {

const NTypeInfo mapLocationInfo{
    .type = NT_MAP_LOCATION, .name = "QVMapLocationNode", .schema = {NT_MAP_LOCATION, NT_NODE}, .edit = {0}, .save = {0}, .crossTarget = {0},
    .defaults = heldAt(0.5f), .creation = {{PK_PARAMS, BValue::IntMap{{NT_NODE, BValue::IntMap{{NP_CS_WIDTH, 200}, {NP_CS_HEIGHT, 200}}}}, "Params", false}},
};
const std::vector<NParam<QVMapLocationNode>> mapLocationParams{
    idParam("scene_id", &QVMapLocationNode::setLocationSceneID, &QVMapLocationNode::getLocationSceneID),
};

class NAQVMapLocationNode : public NAGameNodeWithIds<QVMapLocationNode> {
public:
    NAQVMapLocationNode() : NAGameNodeWithIds(mapLocationInfo, mapLocationParams, {{0, "NONE", sceneIds}}) {}
};
const GameNodeAdapter<NAQVMapLocationNode> mapLocationAdapter;

} // namespace
