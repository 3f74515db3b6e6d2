#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Nodes/QVMapLocationNode.h"
#include "Classes/Phone/Camera/PhotosAnimator.h"
#include "Classes/Phone/Map/PhoneMapScreen.h"
#include "Classes/Phone/MessagesManager.h"
#include "Classes/Phone/Messenger/PhoneMessagesScreen.h"
#include "Classes/Phone/PhoneGui.h"
#include "Classes/Sessions/GameSession.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"
#include "tools/walker/Walkthrough.h"

using engine::Node;

namespace walker {

namespace {

PhoneGui* phoneGui() { return dynamic_cast<PhoneGui*>(GuiManager::getInstance().getGuiLayerByID("UI_PHONE")); }
PhoneGui* openPhone() { return phoneGui() && phoneGui()->isPhoneOpen() ? phoneGui() : nullptr; }

// What locks the scene below leaves the phone in reach.
bool isHudBusy() { return !sight::hud() || !sight::hud()->getLockHolders().empty() || sight::hud()->isMainGuiSwitchingViewState(); }

// The pause lets what was touched answer.
bool tapIfThere(Player& player, std::string_view name, Node* root) {
    Node* node = sight::find(name, root);
    if (!node || !sight::takesTouches(*node) || !player.tapNode(*node)) return false;
    player.game().pass(0.2);
    return true;
}

const Reflex photos{"photos", 44, [](Player& player) {
    PhoneGui* phone = openPhone();
    if (!phone || phone->getCurrentScreenType() != PGST_CAMERA) return false;
    if (auto* prints = dynamic_cast<PhotosAnimator*>(sight::find("photos", phone))) {
        if (prints->getAnimatorState() == PhotosAnimator::SHOWN) player.tapNode(*prints);
        return true;
    }
    Node* camera = sight::find("screen_camera", phone);
    if (!camera || tapIfThere(player, "btn_camera", camera)) return true;
    for (int i = 0; i < 8; ++i)
        if (tapIfThere(player, "rect_" + std::to_string(i), camera)) return true;
    // The subject is in the middle.
    if (sight::find("camera_btn_not_active", camera)) player.tapAt(sight::middleOf(*camera));
    player.game().pass(0.2);
    return true;
}};

// Null while none can be held.
Node* replyToHold(const Player& player, Node& conversation) {
    Node* choice = nullptr;
    for (const auto& button : sight::find("variants_selector", &conversation)->getChildren())
        if (button->getName() == "variant_tmp_btn" && sight::isControl(*button) && (!choice || player.answers.contains(button->getCustomID()))) choice = button.get();
    return choice;
}

const Reflex messages{"messages", 62, [](Player& player) {
    const auto* messenger = dynamic_cast<PhoneMessagesScreen*>(GuiManager::getInstance().getGuiLayerByID("UI_PHONE_MSG_SCREEN"));
    const std::string contact = messenger ? messenger->getRunningContactID() : "";
    if (contact.empty()) return false;
    if (isHudBusy()) return true;
    if (!openPhone()) return tapIfThere(player, "btn_phone", sight::hud());

    ConversationScreen* conversation = messenger->getOpenConversation();
    if (openPhone()->getCurrentScreenType() != PGST_MESSAGES) tapIfThere(player, "btn_messages", openPhone());
    else if (!conversation) tapIfThere(player, contact, openPhone());
    else if (conversation->getAbonentID() != contact) tapIfThere(player, "btn_back", conversation);
    else if (!conversation->isAwaitingReply()) return true;
    else if (Node* reply = replyToHold(player, *conversation)) player.tapNode(*reply, 0.4);
    else tapIfThere(player, "text_field", conversation);
    return true;
}};

// After "mind phone" it is left to the lines.
bool putPhoneAway(Player& player) { return openPhone() && !isHudBusy() && tapIfThere(player, "btn_exit", openPhone()); }
const Reflex phoneAway{"phone", 64, putPhoneAway};

// It may have been opened just before a dialog began.
const Reflex phoneOverDialog{"phone", 39, [](Player& player) {
    return sight::dialog() && putPhoneAway(player);
}};

// The player has the answer in mind from the start; here it must have been sent.
const Verb reply{"reply", "ANSWER", [](Player& player, const Verb::Words& words) {
    player.answers.insert(words[0]);
    return player.await("the reply " + words[0], [&] {
        return std::ranges::any_of(MessagesManager::getInstance().getConversations(),
                                   [&](const auto& entry) { return std::ranges::count(entry.second.completedMsgs, words[0], &sCompletedMsgInfo::msgStrId) > 0; });
    });
}};

// A tap towards the location brings its level to the middle, and one more the location itself.
bool lookCloserAt(Player& player, const std::string& sceneID) {
    auto* map = openPhone() ? dynamic_cast<PhoneMapScreen*>(sight::find("screen_map", openPhone())) : nullptr;
    if (!map || !map->isAtRest()) return player.because("the map doesn't show");
    auto* location = dynamic_cast<QVMapLocationNode*>(map->getMapLocationNode(sceneID));
    if (!location) return player.because("it isn't on the map");
    if (map->getMapViewState() == PhoneMapScreen::ZOOMED) return map->isLocationVisibleOnMapScreen(location);
    const std::string& level = location->getParent()->getParent()->getName();
    if (map->isLocationVisibleOnMapScreen(location)) player.tapAt(sight::middleOf(*location));
    else tapIfThere(player, "map_ui/" + level, map);
    return false;
}

// The map leads nowhere by itself.
const Verb map{"map", "SCENE", [](Player& player, const Verb::Words& words) {
    const bool minded = !player.ignoring.insert("phone").second;
    const bool found = player.tap("btn_phone") && player.attempt(words[0] + " on the map", [&] { return lookCloserAt(player, words[0]); }) && player.tap("btn_exit");
    if (!minded) player.ignoring.erase("phone");
    return found && player.go(words[0]);
}};

} // namespace

} // namespace walker
