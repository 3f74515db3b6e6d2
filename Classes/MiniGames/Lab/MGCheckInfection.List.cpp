#include "Classes/MiniGames/Lab/MGCheckInfection.h"

#include "Classes/Sessions/SessionServices.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleActionTracks.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/render/Sprite.h"

#include <algorithm>
#include <numeric>

using namespace sessions;
using engine::Node;
using engine::Size;
using engine::Sprite;

namespace {

constexpr int glideTag = 0;

float longerSide(const Size& size) { return std::max({size.width, size.height, 1.0f}); }

// Its picture alone, however it is coloured, faded or scaled.
engine::RefPtr<Sprite> copyPicture(const Node* node) {
    const auto* sprite = dynamic_cast<const Sprite*>(node);
    return sprite ? Sprite::createWithFrame(sprite->getSpriteFrame()) : nullptr;
}

} // namespace

float MGCheckInfection::getListHeight() const { return list_ ? list_->getParent()->getContentSize().height : 0; }

// --- Rows. Each hangs by the middle of its top edge, the first target's at the bottom.

void MGCheckInfection::initItemsScreen() {
    list_ = nodeOf("items_screen/container");
    if (!list_) return;
    const Node* back = nodeOf("items_screen/back");
    float height = 0;
    for (sTargetPoint& target : targets_) {
        target.row = target.found ? nullptr : createRow(target);
        if (!target.row) continue;
        const Size size = target.row->getContentSize();
        height += size.height;
        target.row->setPosition(list_->getContentSize().width / 2, height);
        if (const auto ground = copyPicture(back)) {
            ground->setAnchorPoint(back->getAnchorPoint());
            ground->setContentSize(back->getContentSize());
            ground->setRotation(back->getRotation());
            ground->setPosition(size.width / 2 + back->getPositionX() - target.row->getPositionX(), size.height);
            target.row->addChild(ground, -1);
        }
    }
    list_->setContentSize({list_->getContentSize().width, height});
    list_->setPositionY(getListHeight());
    updateItemsOnScreenHighlight();
    scrollItemsScreenToCurLevelItems(false);
}

Node* MGCheckInfection::createRow(const sTargetPoint& target) const {
    const Node* picture = nodeOf("items_screen/sample_item/" + target.id);
    const auto icon = copyPicture(picture);
    if (!icon) return nullptr;
    const Size size = picture->getParent()->getContentSize();
    icon->setPosition(middleOf(size));
    icon->setScale(0.8f * longerSide(size) / longerSide(icon->getContentSize()));
    icon->setColor(target.point->getColor());
    icon->setCascadeOpacity(true);
    if (const auto shade = copyPicture(picture->getChildByName("s"))) {
        shade->setAnchorPoint({0, 0});
        icon->addChild(shade, 0, "s");
    }

    const auto row = Node::create();
    row->setContentSize(size);
    row->setAnchorPoint({0.5f, 1});
    row->setCustomID(target.id);
    row->setCascadeOpacity(true);
    row->addChild(icon, 0, "icon");
    if (const NModuleActionTracks* tracks = BGDHelper::getModuleActionTracks(target.point, false))
        BGDHelper::getModuleActionTracks(row.get(), true)->setActionsTracksMap(tracks->getActionsTracksMap());
    list_->addChild(row);
    return row.get();
}

// Those of other layers are shaded.
void MGCheckInfection::updateItemsOnScreenHighlight() {
    for (const sTargetPoint& target : targets_) setShown(getChildByPath(target.row, "icon/s"), target.level != currentLevel_ && !target.found);
}

// --- Scrolling

void MGCheckInfection::scrollList(float y, float seconds, Sequel sequel) {
    if (!list_) return sequel();
    list_->runAction(engine::sequence(engine::moveTo(seconds, {list_->getPositionX(), y}), engine::call(std::move(sequel))));
}

void MGCheckInfection::scrollItemsScreenToCurLevelItems(bool animated) {
    const sTargetPoint* first = findUnfound(currentLevel_);
    if (!first || !first->row || !canScroll()) return;
    const float y = std::max(list_->getContentSize().height - first->row->getBoundingBox().minY(), getListHeight());
    if (!animated) return list_->setPositionY(y);
    disable("cr_items_screen");
    scrollList(y, 0.25f, [this] { enable("cr_items_screen"); });
}

// In steps, as many as stay within the ends.
void MGCheckInfection::moveItemsScreen(float delta) {
    constexpr int steps = 5;
    if (!canScroll()) return;
    const float start = list_->getPositionY();
    for (int step = 1; step <= steps; ++step)
        if (const float y = start + delta * static_cast<float>(step) / steps; y >= getListHeight() && y <= list_->getContentSize().height) list_->setPositionY(y);
}

void MGCheckInfection::runInertialScroll() {
    const float way = std::accumulate(listDeltas_.begin(), listDeltas_.end(), 0.0f);
    listDeltas_.clear();
    if (!canScroll()) return;
    const float y = std::clamp(list_->getPositionY() + way, getListHeight(), list_->getContentSize().height);
    list_->runAction(engine::eased({engine::Ease::PowerOut, 2}, engine::moveTo(0.25, {list_->getPositionX(), y})))->setTag(glideTag);
}

void MGCheckInfection::stopInertialScroll() {
    if (list_) list_->stopAllActionsByTag(glideTag);
}

// --- Removing

void MGCheckInfection::removeItemFromItemsScreen(const sTargetPoint& target, Sequel sequel) {
    if (!target.row) return sequel();
    Node& row = *target.row;
    const auto remove = [this, &target, &row, sequel = std::move(sequel)] {
        playSound("MG_CHECK_INF_FOUND_INF");
        if (isMGSkipping() && target.level == currentLevel_) act(target.point, "hide");
        const float seconds = act(&row, "hide").seconds();
        runAfter(seconds, [this, &row, sequel] {
            hide(&row);
            sequel();
        });
        closeGap(row, seconds);
    };
    const float top = convertPoint(row.getPosition(), *list_, *list_->getParent()).y;
    const float shift = std::clamp(top, row.getContentSize().height, std::max(getListHeight(), row.getContentSize().height)) - top;
    if (std::abs(shift) < 0.01f) remove();
    else scrollList(list_->getPositionY() + shift, 0.5f, remove);
}

// The container shrinks at once, and nothing moves on the screen; after the delay the rows below come up.
void MGCheckInfection::closeGap(Node& row, float delay) {
    const float height = row.getContentSize().height;
    list_->setContentSize({list_->getContentSize().width, list_->getContentSize().height - height});
    bool isBelow = true;
    for (const sTargetPoint& target : targets_) {
        if (!target.row) continue;
        isBelow &= target.row != &row;
        target.row->setPositionY(target.row->getPositionY() - height);
        if (isBelow) target.row->runAction(engine::sequence(engine::delay(delay), engine::moveBy(0.5, {0, height})));
    }
}
