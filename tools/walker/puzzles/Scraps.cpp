#include "Classes/MiniGames/Arrangement/MGBurntPicture.h"
#include "Classes/MiniGames/Arrangement/MGEncryptedCode.h"
#include "Classes/MiniGames/Arrangement/MGWordDrops.h"
#include "engine/scene/Node.h"
#include "tools/walker/puzzles/Solver.h"

#include <algorithm>

using engine::Vec2;
using walker::sight::middleOf;

namespace walker {

namespace {

// Builds on to the first piece, and pushes the picture to the other side of the table when it hides all that would fit.
const Solver<MGBurntPicture> burntPicture{[](Player& player, const MGBurntPicture& game) {
    const auto& parts = game.getParts();
    const auto isFirst = [](const auto& piece) { return piece.number == 1; };
    const auto& picture = *std::ranges::find_if(parts, [&](const auto& part) { return std::ranges::any_of(part, isFirst); });
    const auto isHidden = [&](const engine::Node& piece) {
        return std::ranges::any_of(picture, [&](const auto& over) { return over.node->getBoundingBox().contains(piece.getPosition()); });
    };
    for (const auto& part : parts)
        for (const auto& piece : part)
            for (const auto& lying : picture)
                if (const engine::Node* socket = game.getSocket(lying, piece); socket && !isHidden(*piece.node)) {
                    player.slide(std::array{middleOf(*piece.node), middleOf(*socket)});
                    return true;
                }
    const engine::Node& first = *std::ranges::find_if(picture, isFirst)->node;
    player.slide(std::array{middleOf(first), first.getParent()->convertToWorldSpace({first.getPositionX() > 1000 ? 500.0f : 1900.0f, first.getPositionY()})});
    return true;
}};

// By turns with two taps and with a drag.
const Solver<MGEncryptedCode> encryptedCode{[](Player& player, const MGEncryptedCode& game) {
    const auto& parts = game.getParts();
    const auto isWrong = [](const auto& part) { return part.number != part.finalNumber; };
    const auto part = std::ranges::find_if(parts, isWrong);
    const auto partner = std::ranges::find_if(part, parts.end(), [&](const auto& other) { return isWrong(other) && other.number == part->finalNumber; });
    if (partner == parts.end()) return player.because("no swap helps");
    const std::array places{middleOf(*part->node), middleOf(*partner->node)};
    if (part->finalNumber % 2 == 0) {
        player.slide(places);
        return true;
    }
    for (const Vec2& place : places) {
        player.tapAt(place);
        player.game().pass(0.3);
    }
    return true;
}};

// From the top of the heap.
const Solver<MGWordDrops> wordDrops{[](Player& player, const MGWordDrops& game) {
    const auto tile = std::ranges::max_element(game.getTiles(), {}, [](const auto& one) { return one.isInFinalPos() ? 0 : one.node->getLocalZ(); });
    player.slide(std::array{middleOf(*tile->node), game.getNode("sheet")->convertToWorldSpace(tile->finalPoint)});
    return true;
}};

} // namespace

} // namespace walker
