#include "Classes/MiniGames/Circuits/MGElectricPanel.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleActionTracks.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"

#include <algorithm>

using namespace sessions;

namespace {

const SceneLogic<MGElectricPanel> electricPanel{"MG_ELECTRIC_PANEL", {"DEFAULT"}};

// The end of the names of the tracks that stand an adapter there.
std::string getCelType(int cellId) { return cellId >= 0 ? "in" : cellId >= -3 ? "left" : cellId >= -5 ? "center" : "right"; }

void readWireColor(Setting channels, engine::Color3& color) {
    const std::vector<Setting> rgb = channels.entries();
    if (rgb.size() >= 3) color = {rgb[0].value().getByte(), rgb[1].value().getByte(), rgb[2].value().getByte()};
}

} // namespace

bool MGElectricPanel::isAdapterInCorrcetCell(const sAdapter& adapter) { return std::ranges::count(adapter.correctCells, adapter.cellId) > 0; }

MGElectricPanel::sAdapter* MGElectricPanel::getAdapterIn(int cellId) {
    for (auto& [id, adapter] : adapters_)
        if (adapter.cellId == cellId && cells_.contains(cellId)) return &adapter;
    return nullptr;
}

// --- Opening and saving

void MGElectricPanel::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    backNode_ = nodeOf("back");
    initCells();
    initAdapters();
    listenToTouches(backNode_, {
        .began = [this](Touch& touch) { return onTouchBegan(touch); },
        .moved = [this](Touch& touch) { onTouchMoved(touch); },
        .ended = [this](Touch&) { onTouchEnded(); },
    });
    enable("cr_switcher", "cr_power");
    enableGestures("cr_switcher");
    loadSettings();
    loadMGState();
}

void MGElectricPanel::initCells() {
    for (int id = -8; id <= 11; ++id)
        if (const Node* node = id == 0 ? nullptr : nodeOf((id < 0 ? "shelf_cell_" : "cell_") + std::to_string(std::abs(id))))
            cells_[id] = {id, node->getLocalZ(), node->getPosition()};
}

void MGElectricPanel::initAdapters() {
    for (int id = 1; id <= 8; ++id)
        if (Node* node = nodeOf("adapter_" + std::to_string(id))) adapters_[id] = {node};
    copyAdaptersTracks();
}

void MGElectricPanel::copyAdaptersTracks() {
    const NModuleActionTracks* model = BGDHelper::getModuleActionTracks(nodeOf("adapter_1/blue"), false);
    const BGDTrack* track = model ? model->getTrackActions("final_action") : nullptr;
    for (const auto& [id, adapter] : adapters_)
        for (const sCircuit& circuit : circuits_)
            if (Node* contact = adapter.node->getChildByName(circuit.color); contact && track && id != 1)
                BGDHelper::getModuleActionTracks(contact, true)->addActionTrack("final_action", *track);
}

void MGElectricPanel::loadSettings() {
    for (sCircuit& circuit : circuits_) {
        for (const Setting chain : setting("connectoin_sequences")[circuit.color].entries())
            if (chain.is<BValue::Vector>()) circuit.chains.push_back(chain.ids());
        readWireColor(setting(circuit.color + "_power_on"), circuit.powerOn);
        readWireColor(setting(circuit.color + "_power_off"), circuit.powerOff);
    }
    for (auto& [id, adapter] : adapters_) {
        setting("correct_cells_for_adapters")[adapter.node->getName()].into(adapter.correctCells);
        setting("adapters_initial_cells")[adapter.node->getName()].into(adapter.cellId);
    }
    setting("tint_anim_duration").into(tintDuration_);
}

void MGElectricPanel::loadMGState() {
    for (auto& [id, adapter] : adapters_) {
        adapter.cellId = profile().getSessionInt("ADAPTER_" + std::to_string(id), adapter.cellId);
        if (cells_.contains(adapter.cellId)) adapter.node->setPosition(cells_.at(adapter.cellId).position);
        act(adapter.node, "set_" + getCelType(adapter.cellId));
    }
    updateGameState();
    blocksPlaced_ = blockPlacedCounter;
}

void MGElectricPanel::onLeaveCurrentScene(const std::string& nextSceneID) {
    MGSessionLogic::onLeaveCurrentScene(nextSceneID);
    if (isMGSetUp()) saveMGState();
}

void MGElectricPanel::saveMGState() const {
    for (const auto& [id, adapter] : adapters_) profile().setSessionInt("ADAPTER_" + std::to_string(id), adapter.cellId);
    blockPlacedCounter.set(blocksPlaced_);
}

// --- Moving adapters

bool MGElectricPanel::onTouchBegan(const Touch& touch) {
    if (allPowered_) return false;
    for (auto& [id, adapter] : adapters_) {
        if (!adapter.node->getBoundingBox().contains(backNode_->convertToNodeSpace(touch.location))) continue;
        draggedAdapter_ = &adapter;
        adapter.lit = adapter.landed = false;
        sourceCellId_ = std::max(std::exchange(adapter.cellId, 0), 0);
        if (sourceCellId_ > 0) updateGameState();
        onTouchMoved(touch);
        adapter.node->setLocalZ(1000);
        playSound("MG_ELEC_PANEL_UP");
        runUpTrack(adapter.node);
        return true;
    }
    return false;
}

// Up and to the left, where the finger doesn't hide it.
void MGElectricPanel::onTouchMoved(const Touch& touch) {
    if (!draggedAdapter_) return;
    const Vec2 half = middleOf(draggedAdapter_->node->getContentSize());
    draggedAdapter_->node->setPosition(backNode_->convertToNodeSpace(touch.location) + Vec2(-half.x, half.y));
}

void MGElectricPanel::onTouchEnded() {
    sAdapter* adapter = std::exchange(draggedAdapter_, nullptr);
    if (!adapter) return;
    if (!putAdapterIntoIntersectedCell(*adapter)) flyAdapterToShelf(*adapter);
    saveMGState();
}

bool MGElectricPanel::putAdapterIntoIntersectedCell(sAdapter& adapter) {
    for (const auto& [id, cell] : cells_) {
        if ((id < 0 && sourceCellId_ != 0) || cell.position.distance(adapter.node->getPosition()) > 0.9f * adapter.node->getContentSize().width) continue;
        sAdapter* occupant = getAdapterIn(id);
        adapter.cellId = id;
        adapter.landed = true;
        if (occupant) {
            occupant->lit = false;
            if (cells_.contains(sourceCellId_)) flyAdapterToCell(*occupant, cells_.at(sourceCellId_));
            else flyAdapterToShelf(*occupant);
        }
        adapter.node->setPosition(cell.position);
        adapter.node->setLocalZ(cell.zOrder);
        runDownTrack(adapter);
        updateGameState();
        playDownSound();
        return true;
    }
    return false;
}

void MGElectricPanel::flyAdapterToShelf(sAdapter& adapter) {
    adapter.cellId = 0;
    const Vec2 from = adapter.node->getPosition();
    const sCell* nearest = nullptr;
    for (const auto& [id, cell] : cells_)
        if (id < 0 && !getAdapterIn(id) && (!nearest || cell.position.distance(from) < nearest->position.distance(from))) nearest = &cell;
    if (nearest) flyAdapterToCell(adapter, *nearest);
}

void MGElectricPanel::flyAdapterToCell(sAdapter& adapter, const sCell& cell) {
    adapter.landed = adapter.flying = true;
    adapter.cellId = cell.id;
    adapter.node->setLocalZ(200);
    runUpTrack(adapter.node);
    addTouchLock("ADAPTER_DOWN_ANIM");
    adapter.node->runAction(engine::sequence(engine::moveTo(flightTime, cell.position), engine::call([this, &adapter, z = cell.zOrder] {
        adapter.flying = false;
        adapter.node->setLocalZ(z);
        runDownTrack(adapter);
        delTouchLock("ADAPTER_DOWN_ANIM");
        updateGameState();
        playDownSound();
    })));
}

void MGElectricPanel::runUpTrack(Node* node) {
    for (const sCircuit& circuit : circuits_) stop(node->getChildByName(circuit.color), "on");
    act(node, "up");
}

void MGElectricPanel::runDownTrack(const sAdapter& adapter) {
    stop(adapter.node, "up");
    act(adapter.node, "down_" + getCelType(adapter.cellId)).locked();
    if (adapter.cellId >= 0) ++blocksPlaced_;
}

void MGElectricPanel::playDownSound() {
    for (auto& [id, adapter] : adapters_) {
        if (adapter.flying || !adapter.landed) continue;
        playSound(firstOf({{adapter.lit, "MG_ELEC_PANEL_LIGHTUP"}, {adapter.cellId < 0, "MG_ELEC_PANEL_DOWN"}, {true, "MG_ELEC_CELL_DOWN"}}));
        adapter.landed = adapter.lit = false;
    }
    if (std::exchange(switchLightUpPending_, false)) playSound("MG_ELEC_PANEL_SWITCH_LIGHTUP");
}

// --- The circuits

void MGElectricPanel::updateGameState() {
    allPowered_ = true;
    for (int indicator = 0; sCircuit& circuit : circuits_) {
        if (circuit.chains.empty()) continue;
        bool powered = false;
        for (const std::vector<int>& chain : circuit.chains) powered |= updateChain(circuit, chain, powered);
        allPowered_ &= powered;
        tint(nodeOf("wire_end_" + circuit.color), powered ? circuit.powerOn : circuit.powerOff);
        tint(nodeOf("switch_light/" + std::to_string(++indicator)), powered ? engine::Color3{255, 220, 0} : engine::Color3{200, 200, 150});
        const bool wasPowered = std::exchange(circuit.powered, powered);
        if (!powered && !wasPowered) continue;
        Node* lamp = nodeOf("switch_light/" + circuit.color);
        stop(lamp, "on", "off");
        act(lamp, powered ? "on" : "off");
        switchLightUpPending_ |= !wasPowered && lamp;
    }
    if (!allPowered_) return;
    disable("cr_power");
    enable("cr_panel");
}

// Shows how far the power gets; true where that is the end.
bool MGElectricPanel::updateChain(const sCircuit& circuit, const std::vector<int>& chain, bool isPoweredAnyway) {
    bool live = true;
    for (size_t i = 0; i < chain.size(); ++i) {
        sAdapter* adapter = getAdapterIn(chain[i]);
        live &= adapter && updateAdapter(*adapter, circuit.color, live || isPoweredAnyway);
        const int next = i + 1 < chain.size() ? chain[i + 1] : 0;
        Node* wire = nodeOf("wire_" + std::to_string(chain[i]) + "_" + std::to_string(next) + "_" + circuit.color[0]);
        if (!wire) continue;
        updateSparkle(wire->getChildByName("anim_sparkle"), live);
        tint(wire, live ? circuit.powerOn : circuit.powerOff);
    }
    return live;
}

bool MGElectricPanel::updateAdapter(sAdapter& adapter, Name color, bool powered) {
    Node* contact = adapter.node->getChildByName(color);
    if (!contact) return false;
    stop(contact, "on", "off");
    act(contact, powered ? "on" : "off");
    adapter.lit |= powered;
    return true;
}

void MGElectricPanel::updateSparkle(Node* sparkle, bool shown) {
    if (!sparkle || sparkle->isVisible() == shown) return;
    sparkle->setVisible(shown);
    if (shown) {
        sparkInited.set();
        if (sparkCount_++ == 0) playSound("MG_ELEC_PANEL_SPARKS");
    } else if ((sparkCount_ = std::max(sparkCount_ - 1, 0)) == 0) {
        stopSound("MG_ELEC_PANEL_SPARKS");
    }
}

void MGElectricPanel::tint(Node* node, const engine::Color3& color) const {
    if (node) node->runAction(engine::tintTo(tintDuration_, color));
}

// --- The main switch

void MGElectricPanel::onCatcherTouchCompleted(QVCatcherNode* catcher) {
    if (!catcher || !catcher->checkCatcherName("cr_switcher")) return;
    if (allPowered_) setSwitcherOn();
    else trySwitcher();
}

void MGElectricPanel::trySwitcher() {
    disable("cr_switcher");
    act("switch_light", "try");
    playSound("MG_ELEC_PANEL_SWITCH_WRONG");
    play("anim_box", "action_wrong").then([this] {
        showIdleBBT("BB_16_MG_3");
        enable("cr_switcher");
    });
}

void MGElectricPanel::setSwitcherOn() {
    if (std::exchange(switchedOn_, true)) return;
    reportCount(eMetricType::MG_ELECRIC_PANEL_BLOCK_COUNT, blocksPlaced_);
    if (!isMGSkipping() && !sparkInited) achieve("ACH_ELECTRICIAN");
    MGCompleteFinishCondition();
    lockTouches();
    play("anim_box", "action_1").thenLoop("idle_2");
    playSound("MG_ELEC_PANEL_SWITCH_CORRECT");
    for (const auto& [id, adapter] : adapters_)
        for (const sCircuit& circuit : circuits_) {
            Node* contact = adapter.node->getChildByName(circuit.color);
            stop(contact, "on");
            act(contact, "final_action");
        }
    show("anim_sparkle_final");
    act("anim_sparkle_final", "on");
    act("switch_light", "on").then(leaving());
}

void MGElectricPanel::runMGSkipBehavior() {
    lockTouches();
    for (auto& [id, adapter] : adapters_) {
        if (isAdapterInCorrcetCell(adapter)) continue;
        const auto cell = std::ranges::find_if(adapter.correctCells, [this](int cellId) {
            return cells_.contains(cellId) && !(getAdapterIn(cellId) && isAdapterInCorrcetCell(*getAdapterIn(cellId)));
        });
        if (cell == adapter.correctCells.end()) continue;
        if (sAdapter* occupant = getAdapterIn(*cell)) occupant->cellId = 0;
        adapter.landed = adapter.lit = true;
        adapter.cellId = *cell;
        runUpTrack(adapter.node);
        adapter.node->runAction(engine::moveTo(flightTime, cells_.at(*cell).position));
        runDownTrack(adapter);
        adapter.node->setLocalZ(cells_.at(*cell).zOrder + 1);
    }
    playDownSound();
    runAfter(flightTime, [this] {
        updateGameState();
        if (!allPowered_) engine::logError("[MGElectricPanel] the correct cells don't power the panel");
        runAfter(0.5f, [this] { setSwitcherOn(); });
    });
}
