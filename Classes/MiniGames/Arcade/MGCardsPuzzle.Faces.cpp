/*
 * Builds the node of a card from a layout and fills the layout's named places with pictures.
 * createCard picks the layout by the kind of card, and initCard then goes through the children,
 * whose names tell what belongs in them. A card lying face down gets no pictures, so its node
 * gives away no suit.
 */
#include "Classes/MiniGames/Arcade/MGCardsPuzzle.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/scene/Stage.h"

using cards::Card;
using engine::Node;

namespace {

enum Fit { OwnSize, Stretched };

void decorate(Node* place, const std::string& picture, Fit fit) {
    engine::SpriteFrame* frame = engine::Stage::get().frames().find("cards_puzzle_mg/" + picture + ".png");
    // A missing place or picture leaves that spot bare and the rest of the card intact.
    if (!place || !frame) return;
    const auto sprite = engine::Sprite::createWithFrame(frame);
    if (fit == Stretched) sprite->setContentSize(place->getContentSize());
    sprite->setPosition(place->getContentSize().toVec() / 2);
    place->addChild(sprite);
}

} // namespace

Node* MGCardsPuzzle::createCard(Node* parent, const Card& card) const {
    // The three figures share one layout; initCard shows the nodes of the right rank, such as q_1
    // and q_2 for a queen.
    Node* node = build(!card.isFaceUp() ? "card_back" : card.isFigure() ? "card_front_k" : card.isAce() ? "card_front_a" : "card_front_n", parent);
    if (!node) return nullptr;
    node->setVisible(false);
    node->setName(card.name());
    if (card.isFaceUp()) initCard(*node, card);
    else node->setCustomID("BACK");
    return node;
}

void MGCardsPuzzle::initCard(Node& node, const Card& card) {
    const std::string colour = card.isBlack() ? "black" : "red";
    if (card.isAce()) decorate(node.getChildByName("i_0"), card.suit + "_a", OwnSize);
    if (card.isFigure()) decorate(node.getChildByName("i_0"), colour + "_figure", OwnSize);
    // Pictures are added to the children and not to the card itself, so the list stays unchanged
    // during the loop.
    for (const auto& child : node.getChildren()) {
        const std::string& name = child->getName();
        if (card.isFigure() ? name == "i_1" || name == "i_2" : name.starts_with("i_" + card.rank + "_")) decorate(child.get(), card.suit, Stretched);
        else if (card.isFigure() && (name == card.rank + "_1" || name == card.rank + "_2")) child->setVisible(true);
        else if (name == "n_1" || name == "n_2") decorate(child.get(), card.rank + "_" + colour, OwnSize);
        else if (name == "ni_1" || name == "ni_2") decorate(child.get(), card.suit, OwnSize);
    }
}
