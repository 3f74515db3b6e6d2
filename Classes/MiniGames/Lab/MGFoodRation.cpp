#include "Classes/MiniGames/Lab/MGFoodRation.h"

#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleActionTracks.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/input/Events.h"
#include "engine/render/Sprite.h"

#include <algorithm>
#include <utility>

using namespace sessions;
using engine::Node;
using engine::Vec2;

namespace {

const SceneLogic<MGFoodRation> foodRation{"MG_FOOD_RATION", {"DEFAULT"}};

constexpr Flag rowsServed{"MG_INITED"};
constexpr Saved<int> swapCount{"DISHES_SWAP"};

constexpr std::array<std::string_view, rations::foodCount> foodNames{"bread", "chees", "eggs", "fish", "meat", "nuts", "vegetables", "fruits"};
constexpr int noFood = -1, firstPlaceLayer = 10, flyingLayer = 1000;
constexpr const char *twiceMarker = "icon_wr_dubl", *badMarker = "icon_wr_pr";

int convertStringToType(std::string_view name) {
    const auto found = std::ranges::find(foodNames, name);
    return found == foodNames.end() ? noFood : static_cast<int>(found - foodNames.begin());
}

size_t foodOf(const Node* product) { return static_cast<size_t>(product->getTag()); }
std::string placeKey(const Node& eater, size_t slot) { return eater.getName() + std::to_string(slot); }
void savePlace(const Node& eater, size_t slot, int food) { Saved<int>{placeKey(eater, slot).c_str()}.set(food); }

void growBy(Node& product, float scale) {
    product.setScaleX(product.getScaleX() + scale);
    product.setScaleY(product.getScaleY() + scale);
}

// A marker goes at once, but comes only with updateServedProductsVisibility: its tag says whether it is due.
void setProductChildrenVisibility(Node& product, bool bad, bool twice) {
    for (const auto& [name, due] : {std::pair(badMarker, bad), {twiceMarker, twice}})
        if (Node* marker = product.getChildByName(name)) {
            marker->setTag(due);
            if (!due) marker->setVisible(false);
        }
}

void updateServedProductsVisibility(const MGFoodRation::sEaterData& eater) {
    for (const Node* product : eater.servedProducts)
        for (const char* name : {badMarker, twiceMarker})
            if (Node* marker = product->getChildByName(name)) marker->setVisible(marker->getTag() == 1);
}

void lightCharacter(const MGFoodRation::sEaterData& eater, bool content) {
    if (Node* avatar = eater.node->getChildByName("avatar")) avatar->setColor(content ? engine::Color3{0, 255, 0} : engine::Color3{});
}

} // namespace

// --- Opening

void MGFoodRation::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    root_ = getContainer()->getContainerNode();
    isFirstVisit_ = once(rowsServed);
    initMGParams();
    loadMGState();
    listenToTouches(root_, {.began = [this](Touch& touch) { return onTouchBegan(touch); },
                            .moved = [this](Touch& touch) { onTouchMoved(touch); },
                            .ended = [this](Touch& touch) { onTouchEnded(touch); }});
    if (isEverybodySatisfied()) winMG();
}

void MGFoodRation::onAnimateSceneAppearanceEnded() {
    MGSessionLogic::onAnimateSceneAppearanceEnded();
    if (isFirstVisit_) showIdleBBT("BB_23_MG_2");
}

void MGFoodRation::initMGParams() {
    if (const Setting characters = param("characters"); characters.is<BValue::Map>())
        for (const auto& [name, info] : characters.value().getValueMap()) addEater(name, Setting(info));
    productsPerEater_ = static_cast<size_t>(std::max(0, param("served_products_amount").valueOr(0)));
    param("template_return_speed").into(returnTimeScale_);
    param("drag_offset_scale_ratio").into(dragScaleAdd_);
    param("template_scale_ratio").into(hoverScaleAdd_);
    if (!eaters_.empty()) eaterRadius_ = std::abs(eaters_.front().node->getScaleX()) * eaters_.front().node->getContentSize().width / 2;
    if (const Node* background = nodeOf("background")) backgroundWidth_ = background->getContentSize().width;
}

void MGFoodRation::addEater(Name name, Setting info) {
    if (!nodeOf(name)) return;
    sEaterData& eater = eaters_.emplace_back();
    eater.node = nodeOf(name);
    if (size_t slot = 0; isFirstVisit_)
        for (Name food : info["served_food"].valueOr(std::vector<std::string>())) savePlace(*eater.node, slot++, convertStringToType(food));

    int number = 1;
    for (Name food : info["bad_food"].valueOr(std::vector<std::string>())) {
        Node *icon = nodeOf("icon_" + food), *picture = eater.node->getChildByName("bad_template_" + std::to_string(number));
        if (!icon || !picture || convertStringToType(food) == noFood) continue;
        auto *from = dynamic_cast<engine::Sprite*>(icon), *to = dynamic_cast<engine::Sprite*>(picture);
        if (from && to) to->setSpriteFrame(from->getSpriteFrame());
        hide(picture);
        eater.badFoods.set(static_cast<size_t>(convertStringToType(food)));
        ++number;
    }
}

void MGFoodRation::loadMGState() {
    std::map<int, std::string> templates;
    for (const auto& child : root_->getChildren()) {
        Name name = child->getName();
        if (name.find("icon_") == std::string::npos) continue;
        if (templates.empty()) dragOffset_ = Vec2(-1, 1) * child->getContentSize().width * param("drag_offset_ratio").valueOr(1.0f);
        templates.try_emplace(convertStringToType(name.substr(name.find('_') + 1)), name);
        child->setVisible(false);
    }
    templates.erase(noFood);

    const NModuleActionTracks* breadTracks = BGDHelper::getModuleActionTracks(nodeOf("icon_bread"), false);
    int count = 0;
    for (sEaterData& eater : eaters_) {
        for (size_t slot = 0; slot < productsPerEater_; ++slot) {
            const int food = Saved<int>{placeKey(*eater.node, slot).c_str(), noFood};
            Node* product = templates.contains(food) ? build(templates[food], root_) : nullptr;
            if (!product) continue;
            show(product);
            product->setTag(food);
            product->setName(product->getName() + "_" + std::to_string(count++));
            eater.servedProducts.push_back(product);
            Node* marker = product->getChildByName(twiceMarker);
            if (!marker || !breadTracks) continue;
            BGDHelper::getModuleActionTracks(marker, true)->setActionsTracksMap(breadTracks->getActionsTracksMap());
            act(marker, "double_pulse");
        }
        updateCharacterServedProducts(eater, Motion::None);
        lightCharacter(eater, checkIsSatisfied(eater));
    }
}

void MGFoodRation::saveMGState(const sEaterData& eater) const {
    for (size_t slot = 0; slot < productsPerEater_; ++slot)
        savePlace(*eater.node, slot, slot < eater.servedProducts.size() ? eater.servedProducts[slot]->getTag() : noFood);
}

// --- A move

bool MGFoodRation::onTouchBegan(const Touch& touch) {
    if (animationLocks_ > 0 || isMGComplete() || dragged_.eater) return false;
    const Vec2 finger = root_->convertToNodeSpace(touch.location);
    for (sEaterData& eater : eaters_) {
        const auto found = std::ranges::find_if(eater.servedProducts, [&](const Node* product) { return product->getBoundingBox().contains(finger); });
        if (found != eater.servedProducts.end()) dragged_ = {&eater, static_cast<size_t>(found - eater.servedProducts.begin())};
    }
    if (!dragged_.eater) return false;
    Node& product = *dragged_.product();
    setProductChildrenVisibility(product, false, false);
    product.setPosition(finger + dragOffset_);
    product.setLocalZ(flyingLayer);
    growBy(product, dragScaleAdd_);
    lightCharacter(*dragged_.eater, false);
    playAnySound("MG_FOOD_RATION_UP", 1, 3);
    return true;
}

void MGFoodRation::onTouchMoved(const Touch& touch) {
    hover(nullptr);
    dragged_.product()->setPosition(root_->convertToNodeSpace(touch.location) + dragOffset_);
    if (const Place place = findPlaceAt(touch, nullptr); place.eater) hover(place.product());
}

void MGFoodRation::onTouchEnded(const Touch& touch) {
    growBy(*dragged_.product(), -dragScaleAdd_);
    hover(nullptr);
    const Place target = findPlaceAt(touch, dragged_.eater), source = std::exchange(dragged_, {});
    if (target.eater) {
        std::swap(source.product(), target.product());
        setProductChildrenVisibility(*source.product(), false, false);
        swapCount.set(swapCount + 1);
    }
    serve(*source.eater, Motion::Audible);
    if (target.eater) serve(*target.eater, Motion::Silent);
    if (isEverybodySatisfied()) winMG();
}

MGFoodRation::Place MGFoodRation::findPlaceAt(const Touch& touch, const sEaterData* butOf) {
    const Vec2 finger = root_->convertToNodeSpace(touch.location), held = finger + dragOffset_;
    for (sEaterData& eater : eaters_) {
        if (&eater == butOf || std::min(eater.node->getPosition().distance(finger), eater.node->getPosition().distance(held)) >= eaterRadius_) continue;
        for (size_t slot = 0; slot < eater.servedProducts.size(); ++slot) {
            const engine::Rect box = eater.servedProducts[slot]->getBoundingBox();
            if (eater.servedProducts[slot] != dragged_.product() && (box.contains(held) || box.contains(finger))) return {&eater, slot};
        }
    }
    return {};
}

void MGFoodRation::hover(Node* product) {
    if (hoveredProduct_) growBy(*hoveredProduct_, -hoverScaleAdd_);
    hoveredProduct_ = product;
    if (product) growBy(*product, hoverScaleAdd_);
}

// --- Rows

void MGFoodRation::serve(sEaterData& eater, Motion motion) {
    updateCharacterServedProducts(eater, motion);
    lightCharacter(eater, checkIsSatisfied(eater));
    saveMGState(eater);
}

float MGFoodRation::updateCharacterServedProducts(sEaterData& eater, Motion motion) {
    const Node* zone = eater.node->getChildByName("zone");
    if (!zone) return 0;
    eater.servedTypes.reset();
    float longest = 0;
    for (int slot = 0; Node* product : eater.servedProducts) {
        const int layer = firstPlaceLayer + slot++;
        const Node* place = zone->getChildByName("zone_" + std::to_string(slot));
        if (!place) continue;
        const size_t food = foodOf(product);
        const bool twice = std::ranges::count(eater.servedProducts, food, foodOf) > 1, bad = !twice && eater.badFoods[food];
        setProductChildrenVisibility(*product, bad, twice);
        if (!bad && !twice) eater.servedTypes.set(food);
        const Vec2 target = convertPoint(place->getPosition(), *zone, *root_);
        if (motion == Motion::None) {
            product->setPosition(target);
            product->setLocalZ(layer);
        } else {
            longest = std::max(longest, fly(*product, target, layer, motion == Motion::Audible));
        }
    }
    if (motion == Motion::None) {
        updateServedProductsVisibility(eater);
        return 0;
    }
    ++animationLocks_;
    runAfter(longest, [this, &eater] {
        updateServedProductsVisibility(eater);
        --animationLocks_;
    });
    return longest;
}

float MGFoodRation::travelTime(const Node& product, const Vec2& target) const {
    return backgroundWidth_ > 0 ? returnTimeScale_ * product.getPosition().distance(target) / backgroundWidth_ : 0;
}

float MGFoodRation::fly(Node& product, const Vec2& target, int layer, bool audible) {
    const float seconds = travelTime(product, target);
    // A skip deals everything at once, with one sound.
    const bool sounds = audible && isDelay(seconds) && !(isMGSkipping() && std::exchange(skipSoundPlayed_, true));
    product.stopAllActions();
    product.setColor({});
    product.setLocalZ(flyingLayer);
    product.runAction(engine::sequence(engine::moveTo(seconds, target), engine::callWithNode([this, layer, sounds](Node& landed) {
        landed.setLocalZ(layer);
        if (sounds) playAnySound("MG_FOOD_RATION_DOWN", 1, 3);
    })));
    return seconds;
}

// --- The end

bool MGFoodRation::isEverybodySatisfied() const {
    return std::ranges::all_of(eaters_, [this](const sEaterData& eater) { return checkIsSatisfied(eater); });
}

void MGFoodRation::winMG() {
    reportMetric(eMetricType::MG_RATION_FOOD_DISHES_SWAP, {{"count", swapCount.get()}});
    MGCompleteFinishCondition();
    const engine::Action* finale = playActionTrack(root_, "final");
    runAfter(finale ? durationOf(finale) : 1, leaving());
}

void MGFoodRation::runMGSkipBehavior() {
    winMG();
    clearMGState();
    runAfter(returnTimeScale_, [this] { completeMG(); });
    playAnySound("MG_FOOD_RATION_UP", 1, 3);
}

// Everything flies to the tray.
void MGFoodRation::clearMGState() {
    const Node* tray = nodeOf("tray");
    for (const sEaterData& eater : eaters_) {
        lightCharacter(eater, false);
        for (Node* product : eater.servedProducts) {
            setProductChildrenVisibility(*product, false, false);
            if (!tray) continue;
            product->stopAllActions();
            product->setLocalZ(tray->getLocalZ() + 1);
            product->runAction(engine::moveTo(travelTime(*product, tray->getPosition()), tray->getPosition()));
        }
    }
}

std::optional<std::vector<rations::Row>> MGFoodRation::findSolution() const {
    rations::Row tray;
    std::vector<rations::Foods> badFoods;
    for (const sEaterData& eater : eaters_) {
        std::ranges::transform(eater.servedProducts, std::back_inserter(tray), foodOf);
        badFoods.push_back(eater.badFoods);
    }
    return rations::deal(tray, badFoods, productsPerEater_);
}

// Where the food can't be shared out, it goes back to where it was.
void MGFoodRation::completeMG() {
    if (const auto rows = findSolution()) {
        std::multimap<size_t, Node*> tray;
        for (sEaterData& eater : eaters_)
            for (Node* product : std::exchange(eater.servedProducts, {})) tray.emplace(foodOf(product), product);
        for (size_t i = 0; i < eaters_.size(); ++i)
            for (const size_t food : (*rows)[i]) eaters_[i].servedProducts.push_back(tray.extract(food).mapped());
    }
    for (sEaterData& eater : eaters_) {
        runAfter(updateCharacterServedProducts(eater, Motion::Audible), [this, &eater] { lightCharacter(eater, checkIsSatisfied(eater)); });
        saveMGState(eater);
    }
}
