#include "Classes/MiniGames/Lab/MGBoathouse.h"
#include "Classes/MiniGames/Lab/MGCharcoalMixture.h"
#include "Classes/MiniGames/Lab/MGCheckInfection.h"
#include "Classes/MiniGames/Lab/MGFoodRation.h"
#include "Classes/MiniGames/Lab/MGFoodSamples.h"
#include "Classes/MiniGames/Lab/MGSynthesizer.h"
#include "engine/scene/Node.h"
#include "tools/walker/puzzles/Solver.h"

#include <algorithm>
#include <deque>
#include <set>

using engine::Node;
using engine::Vec2;
using walker::sight::middleOf;

namespace walker {

namespace {

// And lets things come to rest that lock nothing.
bool carry(Player& player, const Vec2& from, const Vec2& to) {
    player.slide(std::array{from, to});
    player.game().pass(0.7);
    return true;
}

// Slides the photo a little, as for a look behind it, and marks the next thing.
const Solver<MGBoathouse> boathouse{[](Player& player, const MGBoathouse& game) {
    const Vec2 photo = middleOf(*game.getNode("photo"));
    carry(player, photo, photo + Vec2(photo.x > middleOf(*game.getNode("background")).x ? -250 : 250, 0));
    player.tapAt(middleOf(*game.getUnmarkedObject()));
    return true;
}};

// The first pour of the shortest way.
const Solver<MGSynthesizer> synthesizer{[](Player& player, const MGSynthesizer& game) {
    std::deque<std::pair<Flasks, std::string>> open{{game.getFlasks(), ""}};
    for (std::set<std::array<int, 3>> seen; !open.empty(); open.pop_front()) {
        const auto [flasks, first] = open.front();
        if (flasks.levels[Flasks::Center] == game.getFinalWaterLevel()) return !first.empty() && player.tap("cr_arrow_" + first);
        if (!seen.insert(flasks.levels).second) continue;
        for (const auto source : {Flasks::Left, Flasks::Center, Flasks::Right})
            for (const auto target : {Flasks::Left, Flasks::Center, Flasks::Right})
                if (Flasks next = flasks; source != target && next.pour(source, target))
                    open.emplace_back(next, first.empty() ? MGSynthesizer::getPourName(source, target) : first);
    }
    return player.because("no way of pouring leads there");
}};

const Solver<MGCharcoalMixture> charcoal{[](Player& player, const MGCharcoalMixture& game) {
    using enum MGCharcoalMixture::Place;
    // The three weighings, and then the mortar. Items as the game lists them: three bags, two weights.
    constexpr MGCharcoalMixture::Place steps[][5] = {
        {Left, Table, Table, Right, Right}, {Right, Left, Table, Table, Right}, {Table, Right, Left, Left, Right}, {Mortar, Right, Mortar, Left, Right}};
    constexpr const char* targets[] = {"table", "left_bowl", "right_bowl", "mortar"};
    const auto* wanted = steps[game.countDetectedWeights()];
    for (const auto& item : game.getItems())
        if (const auto place = *wanted++; item.place != place)
            return carry(player, middleOf(*game.getNode(game.getCatcherName(item, item.place))), middleOf(*game.getNode(targets[static_cast<int>(place)])));
    if (game.getCatcherEnabled("mortar_cr")) return player.drag("mortar_cr", "glass");
    for (const char* catcher : {"mortar_tap", "glass_tap"})
        if (game.getCatcherEnabled(catcher)) return player.tap(catcher);
    return player.because("nothing is ready");
}};

// Gives somebody a dish that they lack, from somebody who shouldn't keep it.
const Solver<MGFoodRation> ration{[](Player& player, const MGFoodRation& game) {
    const auto& eaters = game.getEaters();
    const auto rows = game.findSolution();
    if (!rows) return player.because("the food can't be shared out");
    const auto isSpare = [&](size_t eater, const Node* dish) {
        const auto& served = eaters[eater].servedProducts;
        return std::ranges::count((*rows)[eater], static_cast<size_t>(dish->getTag())) == 0 || *std::ranges::find(served, dish->getTag(), &Node::getTag) != dish;
    };
    const auto lacks = [&](size_t eater, int food) {
        return std::ranges::count((*rows)[eater], static_cast<size_t>(food)) > std::ranges::count(eaters[eater].servedProducts, food, &Node::getTag);
    };
    for (size_t taker = 0; taker < eaters.size(); ++taker)
        for (size_t giver = 0; giver < eaters.size(); ++giver)
            for (const Node* given : eaters[giver].servedProducts)
                for (const Node* returned : eaters[taker].servedProducts)
                    if (isSpare(giver, given) && lacks(taker, given->getTag()) && isSpare(taker, returned)) return carry(player, middleOf(*given), middleOf(*returned));
    return false;
}};

std::vector<int> samplesThatMake(const MGFoodSamples::sStage& stage) {
    const int count = static_cast<int>(stage.samples.size());
    for (int a = 1; a <= count; ++a)
        for (int b = a + 1; b <= count; ++b)
            for (int c = b + 1; c <= count; ++c) {
                MGFoodSamples::KeyPoints merged;
                for (const int number : {a, b, c}) std::ranges::copy(stage.samples[static_cast<size_t>(number - 1)], std::back_inserter(merged));
                if (std::ranges::is_permutation(merged, stage.pattern)) return {a, b, c};
            }
    return {};
}

const Solver<MGFoodSamples> samples{[](Player& player, const MGFoodSamples& game) {
    if (!game.getPlayedStage()) return player.because("the monitor is loading");
    const Node& panel = *game.getNode("samples_panel");
    for (int slot = 0; const int number : samplesThatMake(*game.getPlayedStage())) {
        const Node& merger = *game.getNode(game.getMergerName(++slot));
        const Node* sample = sight::find(game.getSampleName(number));
        if (sample->getParent() == &merger) continue;
        const Vec2 place = middleOf(*sample), middle = middleOf(panel);
        const float reach = panel.convertToWorldSpace(panel.getContentSize().toVec()).y - middle.y - 20;
        if (std::abs(place.y - middle.y) > reach) return carry(player, middle, middle + Vec2(0, place.y < middle.y ? 150 : -150));
        player.slide(std::array{place, place + Vec2(150, 0), middleOf(merger)});
        return true;
    }
    return player.because("no sample is left to move");
}};

bool slideTo(Player& player, const Node& slider, float value) {
    const Node& handle = *slider.getChildByName("manip");
    const float height = handle.getContentSize().height, y = std::clamp(value, 0.02f, 0.98f) * (slider.getContentSize().height - height) + height / 2;
    return carry(player, middleOf(handle), slider.convertToWorldSpace({handle.getContentSize().width / 2, y}));
}

const Solver<MGCheckInfection> infection{[](Player& player, const MGCheckInfection& game) {
    if (!game.getCatcherEnabled("cr_bar")) return player.because("the list is moving");
    if (!game.isInFocus()) return slideTo(player, *game.getNode("left_slider"), game.getSharpestZoom());
    const auto& target = *std::ranges::find(game.getTargets(), false, &MGCheckInfection::sTargetPoint::found);
    if (target.level != game.getCurrentLevel()) return slideTo(player, *game.getNode("right_slider"), game.getSwitchValue(target.level));
    const Node& screen = *game.getNode("cr_screen");
    const Vec2 germ = middleOf(*target.point), middle = middleOf(screen);
    if (!screen.getNodeToWorldTransform().apply(engine::Rect({}, screen.getContentSize())).contains(germ))
        return carry(player, middle, middle + (middle - germ).normalized() * 350);
    player.tapAt(germ);
    return true;
}};

} // namespace

} // namespace walker
