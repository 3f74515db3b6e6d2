#include "Classes/MiniGames/Arrangement/MGEncryptedCode.h"

#include "Classes/Gui/NodeHelper.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"

#include <algorithm>
#include <set>

using namespace sessions;

namespace {

const SceneLogic<MGEncryptedCode> encryptedCode{"MG_ENCRYPTED_CODE", {"DEFAULT"}};

} // namespace

// --- Opening

void MGEncryptedCode::onBGDFactoryNodeSkipped(const sBGDNodeInfo& info) {
    MGSessionLogic::onBGDFactoryNodeSkipped(info);
    if (info.customId == "DIGIT" || info.customId == "DIGIT_B") digits_[{info.customId == "DIGIT" ? DIGIT : DIGIT_B, engine::toInt(info.name)}] = info;
    else if (info.customId.ends_with("_TEMPLATE")) templates_[info.customId] = info;
}

void MGEncryptedCode::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    listenToTouches("parts", {
        .began = [this](Touch& touch) { return onTouchBegan(touch.location); },
        .moved = [this](Touch& touch) { highlight(second_ ? nullptr : getPartAt(touch.location, "swipe_node", first_)); },
        .ended = [this](Touch& touch) { onTouchEnded(touch.location); },
        .swallows = false,
    });
    setting("skip_start_delay").into(skipPause_);
    setting("skip_progression_percent").into(skipProgression_);
    const Setting level = setting("templates")[setting("selected_template").valueOr<std::string>("")];
    initCarcassLines();
    initParts(parseGameTemplateInfo(level["parts"]), parseGameTemplateInfo(level["final"]));
    initSums(parseGameTemplateInfo(level["sums"]));
    if (sums_.empty()) engine::logError("[MGEncryptedCode] the level has no sums");
    updateField(false);
    initHintSheet(level);

    playing_ = started;
    for (const char* grid : {"carcass", "parts", "sums"}) setShown(grid, playing_);
    if (playing_) {
        hide("encrypted_lbl");
        checkForWin();
    } else {
        setupStartActions();
    }
    runPartsIdleAnimations();
}

MGEncryptedCode::Table MGEncryptedCode::parseGameTemplateInfo(Setting rows) {
    Table table;
    for (int row = 0; const Setting cells : rows.entries()) {
        for (int column = 0; const Setting cell : cells.entries()) {
            if (const auto text = cell.valueOr<std::string>(""); !text.empty()) table[{row, column}] = engine::toInt(text);
            ++column;
        }
        ++row;
    }
    return table;
}

void MGEncryptedCode::giveTemplateActions(Node* node, Name templateID) const {
    if (const auto found = templates_.find(templateID); found != templates_.end()) SceneHelper::setupNodeActionsFromInfoRecursively(node, found->second);
}

void MGEncryptedCode::initCarcassLines() {
    Node* carcass = nodeOf("carcass");
    if (!carcass) return;
    for (const auto& line : carcass->getChildren()) {
        const std::string& name = line->getName();
        if (name.size() != 3) continue;
        lines_[{engine::toInt(name), engine::toInt(name.substr(2))}] = {line.get()};
        giveTemplateActions(line.get(), "CARCASS_TEMPLATE");
    }
}

void MGEncryptedCode::initParts(const Table& numbers, const Table& finals) {
    for (const auto& [cell, number] : numbers) {
        Node* node = nodeOf("parts/" + getCellName(cell));
        if (!node) continue;
        sPartInfo& part = parts_.emplace_back(sPartInfo{node, number, finals.contains(cell) ? finals.at(cell) : 0});
        if (started) part.number = profile().getSessionInt(NodeHelper::idFromName(node->getName()), 0);
        else savePartState(part);
        updatePartLabel(part);
        giveTemplateActions(node, "PART_TEMPLATE");
    }
}

void MGEncryptedCode::initSums(const Table& targets) {
    for (const auto& [cell, target] : targets) {
        Node* node = nodeOf("sums/" + getCellName(cell));
        if (!node) continue;
        sSumInfo& sum = sums_.emplace_back(sSumInfo{node, cell, target});
        const auto [row, column] = cell;
        for (const Cell& corner : {cell, Cell{row, column + 1}, Cell{row + 1, column}, Cell{row + 1, column + 1}})
            if (const auto part = std::ranges::find(parts_, nodeOf("parts/" + getCellName(corner)), &sPartInfo::node); part != parts_.end())
                sum.parts.push_back(&*part);
        for (auto& [place, line] : lines_)
            if (std::abs(place.first - (2 * row + 1)) <= 1 && std::abs(place.second - (2 * column + 1)) <= 1) sum.lines.push_back(&line);
        setLabel(node->getChildByName("lbl"), std::to_string(target));
        giveTemplateActions(node, "SUM_TEMPLATE");
    }
}

void MGEncryptedCode::initHintSheet(Setting level) {
    for (const auto& [cell, number] : parseGameTemplateInfo(level["hint"])) createDigitsNodes(number, nodeOf("hint_sheet/parts/" + getCellName(cell)), DIGIT_B);
    for (const auto& [cell, number] : parseGameTemplateInfo(level["sums"])) createDigitsNodes(number, nodeOf("hint_sheet/sums/" + getCellName(cell)), DIGIT);
    for (int index = 0; const Setting number : level["example"].entries())
        createDigitsNodes(number.valueOr(0), nodeOf("hint_sheet/example/" + std::to_string(index++)), DIGIT);
}

void MGEncryptedCode::createDigitsNodes(int number, Node* container, eDigitsStyle style) const {
    if (!container || number <= 0) return;
    const float height = container->getContentSize().height;
    float width = 0;
    for (const char digit : std::to_string(number)) {
        const auto model = digits_.find({style, digit - '0'});
        const auto node = model == digits_.end() ? nullptr : SceneHelper::createNodeWithInfo(model->second, container);
        if (!node) continue;
        node->setCascadeColor(true);
        node->setAnchorPoint({0, 0.5f});
        node->setPosition(width, height / 2);
        width += node->getBoundingBox().size.width;
    }
    container->setContentSize({width, height});
}

void MGEncryptedCode::savePartState(const sPartInfo& part) const { profile().setSessionInt(NodeHelper::idFromName(part.node->getName()), part.number); }
void MGEncryptedCode::updatePartLabel(const sPartInfo& part) const { setLabel(part.node->getChildByName("lbl"), std::to_string(part.number)); }

// --- The ciphered text, letter by letter

void MGEncryptedCode::setupStartActions() {
    addTouchLock();
    lockMainGui();
    auto* label = nodeOf<engine::Label>("encrypted_lbl");
    if (!label) return;
    label->setVisible(true);
    label->setOpacity(255);
    const engine::Size size = label->getBoundingBox().size;
    float room = size.width, tallest = 0;
    for (int index = 0; index < label->getLetterCount(); ++index) {
        Node* letter = label->getLetter(index);
        if (!letter) continue;
        letters_.push_back(letter);
        room -= letter->getBoundingBox().size.width;
        tallest = std::max(tallest, letter->getBoundingBox().size.height);
    }
    for (float x = 0; Node* letter : letters_) {
        x += room / static_cast<float>(label->getLetterCount());
        lendTracks("encrypted_lbl", letter);
        letter->setOpacity(0);
        letter->setAnchorPoint({});
        letter->setPosition(x, size.height - tallest);
        x += letter->getBoundingBox().size.width;
    }
}

void MGEncryptedCode::onAnimateSceneAppearanceEnded() {
    MGSessionLogic::onAnimateSceneAppearanceEnded();
    if (!isMGSetUp() || started) return;
    playSound("MG_ENCRYPT_CODE_ENCRYPTED");
    showLetter(0);
}

void MGEncryptedCode::showLetter(size_t index) {
    if (index < letters_.size()) {
        act(letters_[index], "show_char").then([this, index] { showLetter(index + 1); });
        return;
    }
    float seconds = 0;
    for (Node* letter : letters_) seconds = act(letter, "hide_char").seconds();
    runAfter(seconds, [this] { beginPlay(); });
}

void MGEncryptedCode::beginPlay() {
    started.set();
    enable("cr_hint_bbt");
    act("action_node", "start").then([this] {
        playing_ = true;
        delTouchLock();
        unlockMainGui();
    });
}

// --- Selecting and swapping

void MGEncryptedCode::actLocked(Node* node, Name track, Sequel sequel) {
    act(node, track).locked().hudLocked().then([sequel = std::move(sequel)] {
        if (sequel) sequel();
    });
}

MGEncryptedCode::sPartInfo* MGEncryptedCode::getPartAt(const Vec2& place, Name area, const sPartInfo* except) {
    for (sPartInfo& part : parts_)
        if (const Node* zone = part.node->getChildByName(area); zone && &part != except && zone->getBoundingBox().contains(part.node->convertToNodeSpace(place)))
            return &part;
    return nullptr;
}

bool MGEncryptedCode::onTouchBegan(const Vec2& place) {
    if (!playing_ || second_ || isMGComplete()) return false;
    sPartInfo* part = getPartAt(place, "tap_node", nullptr);
    if (!part) {
        deselectFirstPart();
        return false;
    }
    freshSelection_ = !first_;
    if (part != first_) selectPart(*part);
    return !second_;
}

void MGEncryptedCode::onTouchEnded(const Vec2& place) {
    if (!first_ || second_) return;
    if (sPartInfo* part = getPartAt(place, "swipe_node", first_)) selectPart(*part);
    else if (!freshSelection_) deselectFirstPart();
}

void MGEncryptedCode::highlight(sPartInfo* part) {
    if (part == highlighted_) return;
    if (highlighted_) {
        stop(highlighted_->node, "highlight");
        act(highlighted_->node, "dehighlight");
    }
    highlighted_ = part;
    if (!part) return;
    stop(part->node, "dehighlight");
    act(part->node, "highlight");
}

void MGEncryptedCode::selectPart(sPartInfo& part) {
    const bool isSecond = first_;
    (isSecond ? second_ : first_) = &part;
    part.matched = false;
    stop(part.node, "idle", "match");
    playSound("MG_ENCRYPT_SELECT_NUMBER");
    actLocked(part.node, "select", [this, isSecond] {
        if (isSecond) swapSelectedParts();
    });
}

void MGEncryptedCode::deselectFirstPart(Sequel sequel) {
    if (!first_) return;
    actLocked(first_->node, "deselect", [this, sequel = std::move(sequel)] {
        first_ = nullptr;
        if (sequel) sequel();
    });
    updateField(true);
}

void MGEncryptedCode::swapSelectedParts() {
    std::swap(first_->number, second_->number);
    highlight(nullptr);
    playSound("MG_ENCRYPT_NUMBERS_SWITCH");
    if (!isMGSkipping()) swapCount.set(swapCount + 1);
    swapsPlaying_ = 2;
    for (const auto& [part, track] : {std::pair{first_, "swap_from"}, std::pair{second_, "swap_to"}}) {
        savePartState(*part);
        actLocked(part->node, "deselect", [this, node = part->node, turn = track] {
            actLocked(node, turn, [this] {
                if (--swapsPlaying_ == 0) finishSwap();
            });
        });
    }
}

void MGEncryptedCode::onNodeCallStrAction(Node* node, const std::string& text) {
    if (const auto part = std::ranges::find(parts_, node, &sPartInfo::node); part != parts_.end() && text == "swap") updatePartLabel(*part);
}

void MGEncryptedCode::finishSwap() {
    first_ = second_ = nullptr;
    updateField(true);
    if (!isMGSkipping()) return checkForWin();
    if (!solving_) return;
    const bool isSolved = std::ranges::all_of(parts_, [](const sPartInfo& part) { return part.number == part.finalNumber; });
    if (isSolved) return runFinalSequence();
    runAfter(skipPause_, [this] { swapSkipPartsPair(); });
    skipPause_ *= 1 - skipProgression_ / 100;
}

// --- Judging

void MGEncryptedCode::showMatch(Node* node, bool& shown, bool matched, bool animate) {
    if (std::exchange(shown, matched) == matched) return;
    if (matched) act(node, animate ? "match" : "set_matched");
    else if (animate) act(node, "unmatch");
}

// The sums decide the game; parts and lines light up only around the very numbers of the solution.
void MGEncryptedCode::updateField(bool animate) {
    std::set<const sPartInfo*> litParts;
    std::set<const sCarcassLine*> litLines;
    bool gained = false, lost = false;
    for (sSumInfo& sum : sums_) {
        int total = 0;
        for (const sPartInfo* part : sum.parts) total += part->number;
        const bool matched = total == sum.target;
        gained |= matched && !sum.matched;
        lost |= !matched && sum.matched;
        if (matched && achievementState.get() == Achievement::Undecided) achievementState.set(sum.cell == Cell{1, 1} ? Achievement::Lost : Achievement::Due);
        showMatch(sum.node, sum.matched, matched, animate);
        if (!std::ranges::all_of(sum.parts, [](const sPartInfo* part) { return part->number == part->finalNumber; })) continue;
        litParts.insert(sum.parts.begin(), sum.parts.end());
        litLines.insert(sum.lines.begin(), sum.lines.end());
    }
    for (sPartInfo& part : parts_) showMatch(part.node, part.matched, litParts.contains(&part), animate);
    for (auto& [place, line] : lines_) showMatch(line.node, line.matched, litLines.contains(&line), animate);
    if (!animate || isMGSkipping()) return;
    if (gained) playSound("MG_ENCRYPT_GREEN_ZONE");
    if (lost) playSound("MG_ENCRYPT_ORANGE_ZONE");
}

void MGEncryptedCode::checkForWin() {
    if (!std::ranges::all_of(sums_, &sSumInfo::matched)) return;
    sendSwapCountMetrics();
    if (!isMGSkipping() && achievementState.get() == Achievement::Due) achieve("ACH_MATHEMATICIAN");
    MGCompleteFinishCondition();
    addTouchLock();
}

// --- The end, which waits for the parts to finish breathing

void MGEncryptedCode::runPartsIdleAnimations() {
    float seconds = 0.1f;
    for (const sPartInfo& part : parts_)
        if (&part != first_ && &part != second_) seconds = std::max(seconds, act(part.node, "idle").seconds());
    onceAfter("IDLE", seconds, [this] { runAfter(0, [this] { onIdleCycleEnded(); }); });
}

void MGEncryptedCode::onIdleCycleEnded() {
    if (isMGComplete() && !isMGSkipping()) return runFinalSequence();
    if (!skipDue_ || !playing_ || second_) return runPartsIdleAnimations();
    solving_ = true;
    if (!first_) return swapSkipPartsPair();
    deselectFirstPart([this] { runAfter(0.5f, [this] { swapSkipPartsPair(); }); });
}

void MGEncryptedCode::runMGSkipBehavior() {
    sendSwapCountMetrics();
    addTouchLock();
    skipDue_ = true;
}

// Puts the first wrong part right, and if possible its partner with it.
void MGEncryptedCode::swapSkipPartsPair() {
    const auto isWrong = [](const sPartInfo& part) { return part.number != part.finalNumber; };
    const auto part = std::ranges::find_if(parts_, isWrong);
    if (part == parts_.end()) return runFinalSequence();
    const auto helps = [&](const sPartInfo& other) { return isWrong(other) && other.number == part->finalNumber; };
    auto partner = std::ranges::find_if(parts_, [&](const sPartInfo& other) { return helps(other) && other.finalNumber == part->number; });
    if (partner == parts_.end()) partner = std::ranges::find_if(parts_, helps);
    if (partner == parts_.end()) {
        engine::logError("[MGEncryptedCode] no part holds the %d that the solution needs", part->finalNumber);
        return runFinalSequence();
    }
    selectPart(*part);
    selectPart(*partner);
}

void MGEncryptedCode::runFinalSequence() { act("action_node", "final_action").then(leaving()); }
