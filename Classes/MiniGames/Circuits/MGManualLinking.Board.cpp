#include "Classes/Data/DataHelper.h"
#include "Classes/MiniGames/Circuits/MGManualLinking.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <utility>

using namespace sessions;
using engine::Node;
using engine::Vec2;
using squares::Square;

namespace {

// The row, then the column: "2_3".
Square getPositionFromString(const std::string& text) {
    const size_t cut = text.find('_');
    if (cut == std::string::npos) return {};
    return {dataHelper::safeConvertStringToInt(text.substr(0, cut)), dataHelper::safeConvertStringToInt(text.substr(cut + 1))};
}

} // namespace

// A destination is known by its name up to "_dest".
void MGManualLinking::onBGDFactoryNodeSkipped(const sBGDNodeInfo& info) {
    MGSessionLogic::onBGDFactoryNodeSkipped(info);
    const size_t mark = info.name.find("_dest");
    templates_[mark == std::string::npos ? info.name : info.name.substr(0, mark) + "_dest"] = info;
}

Node* MGManualLinking::create(Name name) {
    Node* node = boardNode_ && templates_.contains(name) ? SceneHelper::createNodeWithInfo(templates_[name], boardNode_).get() : nullptr;
    // An arrow's tracks fade what lies on it only where its view says so.
    if (node && !name.starts_with("arrow_")) node->setCascadeOpacity(true);
    return node;
}

void MGManualLinking::initLevel() {
    if (!boardNode_ || currentLevel_ > std::ssize(levels_)) return engine::logError("[MGManualLinking] there is no level %d", currentLevel_);
    const Setting level = levels_[static_cast<size_t>(currentLevel_ - 1)];
    boardNode_->removeAllChildren();
    cells_.clear();
    chips_.clear();

    createFieldWithSize(level["size_y"].value().getInt(), level["size_x"].value().getInt(), getPositionFromString(level["start_position"].value().getString()));
    createWalls(level["walls"].valueOr(std::vector<std::string>()));
    if (const Setting chips = level["chips"]; chips.is<BValue::Map>())
        for (const auto& [id, data] : chips.value().getValueMap()) initChip(id, Setting(data));
    updateChips();
    for (const Way way : squares::ways) initArrow(way);
}

void MGManualLinking::createFieldWithSize(int rows, int columns, Square offset) {
    board_ = {rows, columns};
    for (int row = 0; row < rows; ++row)
        for (int col = 0; col < columns; ++col) {
            Node* cell = create("cell");
            if (!cell) continue;
            cells_[{row, col}] = cell;
            const engine::Size& size = cell->getContentSize();
            cell->setPosition(cell->getPosition() + Vec2(size.width * static_cast<float>(col + offset.col), size.height * static_cast<float>(row + offset.row)));
            if (row == 0 || row == rows - 1) createWall({row, col}, row == 0 ? Way::Down : Way::Up);
            if (col == 0 || col == columns - 1) createWall({row, col}, col == 0 ? Way::Left : Way::Right);
        }
}

// The cell's children say where its walls stand.
void MGManualLinking::createWall(Square square, Way side) {
    const Node* mark = getChildByPath(getCellNode(square), squares::sideName(side));
    Node* wall = mark ? create("wall") : nullptr;
    if (!wall) return;
    wall->setPosition(convertPoint(mark->getPosition(), *mark->getParent(), *boardNode_));
    wall->setRotation(mark->getRotation());
}

void MGManualLinking::createWalls(const std::vector<std::string>& walls) {
    for (Name wall : walls) {
        const size_t cut = wall.find('|');
        if (cut == std::string::npos) continue;
        const Square first = getPositionFromString(wall.substr(0, cut));
        if (const auto side = board_.addWall(first, getPositionFromString(wall.substr(cut + 1)))) createWall(first, *side);
    }
}

void MGManualLinking::initChip(Name id, Setting data) {
    const auto text = [&](std::string_view key) { return data[key].value().getString(); };
    sChip chip{.id = id, .node = create(text("chip_node"))};
    if (!chip.node) return engine::logError("[MGManualLinking] the chip %s has no template", id.c_str());
    SceneHelper::setupNodeActionsFromInfoRecursively(chip.node, templates_["chips_actions"]);
    chip.startPosition = getPositionFromString(text("start_position"));
    chip.position = getPositionFromString(profile().getSessionString(getSesChipString(chip), text("start_position")));
    chip.node->setPosition(getCellNodePosition(chip.position));
    chip.node->setLocalZ(chip.node->getLocalZ() + 1);

    chip.destination = getPositionFromString(text("destination_position"));
    chip.destinationNode = create(text("destination_node") + "_dest");
    if (Node* socket = chip.destinationNode) {
        socket->setPosition(getCellNodePosition(chip.destination));
        if (Node* patch = socket->getChildByName("patch")) hide(patch, socket->getChildByName("circle"));
    }
    chips_.push_back(std::move(chip));
}

// Beside the board; along its edge the arrow stays where the view has it.
void MGManualLinking::initArrow(Way way) {
    const std::string name = "arrow_" + squares::sideName(way);
    sArrow& arrow = arrows_[way] = {create(name)};
    if (!arrow.node) return;
    SceneHelper::setupNodeActionsFromInfoRecursively(arrow.node, templates_["arrows_actions"]);
    show(arrow.node);

    if (const Node* corner = getCellNode({way == Way::Down ? 0 : board_.rows - 1, way == Way::Left ? 0 : board_.cols - 1})) {
        const float gap = setting("arrow_gap").exists() ? setting("arrow_gap").value().getFloat() : 0.5f;
        const float distance = arrow.node->getContentSize().height * arrow.node->getScale() * (arrow.node->getAnchorPoint().x + gap);
        const Vec2 reach = corner->getAnchorInPoints() * corner->getScale() + Vec2(distance, distance);
        const Vec2 place = corner->getPosition() + (way == Way::Left || way == Way::Down ? -reach : reach);
        way == Way::Left || way == Way::Right ? arrow.node->setPositionX(place.x) : arrow.node->setPositionY(place.y);
    }
    enable("cr_" + name);
    if (auto* catcher = nodeOf<QVCatcherNode>("cr_" + name)) {
        catcher->setPosition(arrow.node->getPosition());
        catcher->setAnchorPoint(arrow.node->getAnchorPoint());
    }
    switchArrowVisualState(arrow, "start");
}

void MGManualLinking::switchArrowVisualState(sArrow& arrow, Name track, Sequel sequel) {
    stop(arrow.node, "start", "idle", "select", "deselect");
    arrow.track = track;
    if (!sequel) return void(act(arrow.node, track));
    // A quick finger may begin the next track between this one's end and what follows from that.
    act(arrow.node, track).then([&arrow, ended = std::string(track), sequel = std::move(sequel)] {
        if (arrow.track == ended) sequel();
    });
}

// --- Chips

Vec2 MGManualLinking::getCellNodePosition(Square square) const { return getCellNode(square) ? getCellNode(square)->getPosition() : Vec2(); }

ChipBoard::Chips MGManualLinking::getPlaces(Square sChip::*which) const {
    ChipBoard::Chips places;
    for (const sChip& chip : chips_) places.push_back(chip.*which);
    return places;
}

void MGManualLinking::saveChipPosition(const sChip& chip) const { profile().setSessionString(getSesChipString(chip), chip.position.name()); }

void MGManualLinking::updateChips() {
    for (sChip& chip : chips_) {
        const auto owner = std::ranges::find(chips_, chip.position, &sChip::destination);
        switchChipState(chip, owner == chips_.end() ? CHIP_STATE_NEUTRAL : &*owner == &chip ? CHIP_STATE_CORRECT : CHIP_STATE_WRONG);
    }
}

void MGManualLinking::switchChipState(sChip& chip, eChipState state) {
    const eChipState previous = std::exchange(chip.state, state);
    act(chip.node, state == CHIP_STATE_CORRECT ? "set_correct" : state == CHIP_STATE_WRONG ? "set_wrong" : "set_neutral");
    if (state == CHIP_STATE_NEUTRAL || previous == state || previous == CHIP_STATE_NONE) return;
    playSoundSparingly(state == CHIP_STATE_CORRECT ? "MG_MANUAL_LINKING_GREEN" : "MG_MANUAL_LINKING_RED", 0.1f);
}
