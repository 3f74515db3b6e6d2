#include "Classes/Offers/SpecialOfferPanel.h"

#include "Classes/Director/TimeHelper.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/Views.h"
#include "Classes/Offers/PackGrant.h"
#include "Classes/Offers/SOffersManager.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/text/Label.h"

using namespace gui;
using engine::Node;

namespace {

// Without a text under the key, the label's own is filled in. The icon follows the label's left edge.
void fillBadgeLine(Node& badge, const char* labelName, const char* iconName, const std::string& key, int number, const char* ending) {
    auto* label = NodeHelper::getChild<engine::Label>(labelName, &badge);
    if (!label) return;
    const engine::Size room = label->getBoundingBox().size;
    const std::string& text = translated(key);
    label->setString(filled(text.empty() || text == "NO_STRING" ? label->getString() : text, number) + ending);
    if (room.width > 0) BCommonHelper::adjustNodeToSizeProportionally(label, room, true);
    if (Node* icon = badge.getChildByName(iconName)) {
        icon->setAnchorPoint({1, 0.5f});
        icon->setPosition(label->getBoundingBox().minX(), label->getBoundingBox().midY());
    }
}

void setupDiscountNode(Node* badges, const sSOfferDiscountInfo& discount) {
    if (!badges || discount.type == SODT_NONE) return;
    Node* badge = badges->getChildByName(SOffersManager::getStrFromDiscountType(discount.type));
    for (const auto& child : badges->getChildren()) child->setVisible(child == badge);
    if (!badge) return;
    fillBadgeLine(*badge, "lbl_value_energy", "icon_energy", SOffersManager::getDiscountStrForDiscountType(discount.type), discount.value,
                  discount.type == SODT_SAVE_PERCENT ? "%" : "");
    fillBadgeLine(*badge, "hint_lbl", "icon_hints", discount.hintsDiscountStr, discount.hintAmount, "");
}

} // namespace

Node* SpecialOfferPanel::build(const SOfferObject& offer, const std::string& name, Node* parent) {
    cleanup();
    Node* panel = buildPart(offer.getViewID(), name, parent);
    if (!panel) return nullptr;
    node_ = panel;
    SOffersManager::getInstance().addSOffersManagerListener(this);

    const sSOfferInfo& info = offer.getInfo();
    const auto showAmount = [&](const char* icon, const char* label, int amount, bool shown) {
        if (!panel->getChildByName(icon) || !panel->getChildByName(label)) return;
        setNumber(panel, label, amount);
        show(panel, label, shown);
        show(panel, icon, shown);
    };
    showAmount("energy_icon1", "lbl_energy1", info.energyAmount, info.hintsAmount == 0);
    showAmount("energy_icon2", "lbl_energy2", info.energyAmount, info.hintsAmount > 0);
    showAmount("hint_icon", "lbl_hints", info.hintsAmount, info.hintsAmount > 0);
    setText(panel, "lbl_caption", info.offerID);
    setupDiscountNode(panel->getChildByName("discount"), info.discount);
    printTimeOnLabel(panel, offer);
    onTap(panel, "btn_action", [panel] {
        const SOfferObject* current = SOffersManager::getInstance().getUpdatableOffer();
        if (!current) return;
        if (IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) hud->setLastBoughtOfferPanel(panel); // or the store would scroll to a card
        PackGrant::getInstance().takePack(current->getOfferID(), panel);
    });
    return panel;
}

void SpecialOfferPanel::cleanup() {
    if (Node* panel = std::exchange(node_, nullptr).get()) panel->removeFromParent();
}

void SpecialOfferPanel::printTimeOnLabel(Node* panel, const SOfferObject& offer) {
    if (panel && offer.getInfo().timerActive) setText(panel, "lbl_time", TimeHelper::getTimeStr(static_cast<int>(offer.getTimeLeft() + 0.5), TimeHelper::TF_HOURS));
}
