#include "Classes/Memories/Windows/MemoriesMapWindow.h"

#include "Classes/Data/ValueFields.h"
#include "Classes/Memories/Windows/KeyButton.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "engine/core/Text.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Button.h"

using namespace memoryWindows;
using engine::Button;
using engine::Node;

void MemoriesMapWindow::parseZones() {
    for (const auto& [name, record] : membersOf(getWindowParams().at("zones"))) {
        if (!record.isStringMap()) continue;
        sZoneInfo& zone = zones_[name];
        for (const BValue& id : elementsOf(record.at("templates")))
            if (id.checkType(BValue::INT)) zone.templates.push_back(id.getInt());
        readText(record.at("clouds_anim_id"), zone.cloudsAnimId);
        readText(record.at("button_id"), zone.buttonId);
        readText(record.at("zones_to_unlock"), zone.zonesToUnlock);
        readText(record.at("unlock_condition_1").at("condition"), zone.unlockCondition1);
        readText(record.at("unlock_condition_1").at("anim"), zone.unlockAnim1);
        readText(record.at("unlock_condition_2").at("condition"), zone.unlockCondition2);
        readText(record.at("unlock_condition_2").at("anim"), zone.unlockAnim2);
        zone.clouds = textsOf(record.at("clouds"));
        zone.available = zone.zonesToUnlock.empty();
    }
}

// --- Questions

bool MemoriesMapWindow::isZoneBought(Name zone) const { return zones_.contains(zone) && memories().areTemplatesPurchased(zones_.at(zone).templates, false); }

bool MemoriesMapWindow::isAffordable(Name zone) {
    const int price = memories().getHOZonePrice(zone);
    return price >= 0 && price <= inventory().getKeys();
}

bool MemoriesMapWindow::areAllZonesBought() const {
    return std::ranges::all_of(zones_, [this](const auto& zone) { return zone.second.templates.empty() || isZoneBought(zone.first); });
}

engine::Widget* MemoriesMapWindow::buttonOf(const sZoneInfo& zone) {
    return zone.buttonId.empty() ? nullptr : NodeHelper::getChild<engine::Widget>(zone.buttonId, part("main_scene|ui_zone"));
}

Node* MemoriesMapWindow::zoneText() { return part(areAllZonesBought() ? "main_scene|all_zone_text" : "main_scene|select_zone_text"); }

// A zone needs all that it names, however they are joined.
void MemoriesMapWindow::checkAvailableZones() {
    for (auto& [name, zone] : zones_) {
        const std::vector<std::string> needed = engine::split(zone.zonesToUnlock, zone.zonesToUnlock.find('&') != std::string::npos ? '&' : '|');
        if (zone.available || !std::ranges::all_of(needed, [this](Name other) { return isZoneBought(other); })) continue;
        zone.available = true;
        if (Node* button = buttonOf(zone)) button->setOpacity(0);
        playTrack(part("main_scene|ui_zone"), "lock_" + name);
    }
}

// --- Buying

bool MemoriesMapWindow::trySelectZone(Name button) {
    const auto found = std::ranges::find(zones_, button, [](const auto& zone) { return zone.second.buttonId; });
    if (button.empty() || found == zones_.end()) return false;
    selectedZoneId_ = found->first;
    return true;
}

void MemoriesMapWindow::openZoneUnlockPopup() {
    if (!isAffordable(selectedZoneId_)) return windows().addOpenWndAction("WND_MEMORIES_MAP_KEY_SCREEN");
    if (Node* text = zoneText(); text && text->isVisible() && text->getOpacity() > 120) {
        text->stopAllActions();
        text->setOpacity(255);
        playTrack(text, "fade_out");
    }
    purchaseSelectedZone();
}

void MemoriesMapWindow::purchaseSelectedZone() {
    const std::string name = std::exchange(selectedZoneId_, {});
    if (zones_.contains(name) && isAffordable(name) && !isZoneBought(name)) {
        const HOTemplates& templates = zones_.at(name).templates;
        const int price = memories().getHOZonePrice(name);
        report(eMetricType::MEMORY_USE_KEYS, {{"template_id", name}, {"amount", -price}});
        inventory().addMemoryKeys(-price, eMemoryKeysOperationType::USE);
        memories().addPurchasedTemplates(templates);
        report(eMetricType::MEMORY_UNLOCK_NEW_TEMPLATE, {{"template_id", name}});
        MemoriesManager::saveNewUnlockedContent("ZONE", memories().getZoneNodeNameFromPurchasedTemplates(templates));

        notifyZoneUnlockTutorialAction();
        runUnlockZoneAnimation(name, true);
        checkAvailableZones();
        playTrack(part("main_scene|ui_zone"), "btn_fade_" + name);
    }
    updateUnlockZoneButtons();
}

void MemoriesMapWindow::runUnlockZoneAnimation(Name name, bool animate) {
    const sZoneInfo& zone = zones_.at(name);
    if (Node* cloud = animate && !zone.cloudsAnimId.empty() ? part("main_scene|clouds_anim|" + zone.cloudsAnimId) : nullptr) {
        cloud->stopAllActions();
        cloud->setVisible(false);
    }
    playTrack(part("main_scene|clouds_back_anim"), "action_" + name);
    if (!animate) return;

    // A frame shows where rounds can be played now.
    std::string frame = memories().getZoneNodeNameFromPurchasedTemplates(zone.templates);
    frame.insert(std::string_view("zone").size(), "_frame");
    setUnlockZoneButtonsLocked(true);
    setZoomControlsLocked(true);
    after(*this, std::max<double>(playTrack(part("main_scene|" + frame), "action"), tutorials().getFadeActionTime()), [this] {
        if (!isTutorialRunning(zoneTutorial)) {
            setZoomControlsLocked(false);
            setUnlockZoneButtonsLocked(false);
        }
        notifyZoneUnlockTutorialAction();
    });
}

// --- The zones' buttons

void MemoriesMapWindow::updateUnlockZoneButtons() {
    for (const auto& [name, zone] : zones_) setShown(buttonOf(zone), zone.available && mapState_ == ZOOMED_IN && !isZoneBought(name));
    updateZoneColor();
}

// As large, and with the borders, as the view has the normal picture.
void MemoriesMapWindow::updateZoneColor() {
    const engine::SpriteFrameCache& frames = engine::Stage::get().frames();
    engine::SpriteFrame *green = frames.find("scene_ui/buttons/b_green.png"), *grey = frames.find("scene_ui/buttons/b_grey.png");
    if (!green || !grey) return;
    for (const auto& [name, zone] : zones_) {
        auto* button = dynamic_cast<Button*>(buttonOf(zone));
        if (!button || isZoneBought(name)) continue;
        engine::Scale9Sprite &normal = *button->getLook(Button::Normal), &pressed = *button->getLook(Button::Pressed);
        const engine::Size size = normal.getContentSize();
        normal.setSpriteFrame(isAffordable(name) ? green : grey);
        pressed.copyPicture(normal);
        normal.setContentSize(size);
        pressed.setContentSize(size);
    }
}

void MemoriesMapWindow::updateUnlockZoneBtnLabels() {
    for (const auto& [name, zone] : zones_) setButtonNumber(buttonOf(zone), "lbl_cost", memories().getHOZonePrice(name));
}

void MemoriesMapWindow::setUnlockZoneButtonsLocked(bool locked) {
    for (const auto& [name, zone] : zones_) setTouchable(buttonOf(zone), !locked);
}

// --- The key button

void MemoriesMapWindow::setManualKeyNotification(bool active) {
    if (keyButton_) keyButton_->setNotificationActive(active);
}

void MemoriesMapWindow::updateKeyBtnNotification() {
    setManualKeyNotification(std::ranges::any_of(zones_, [this](const auto& zone) { return isAffordable(zone.first) && !isZoneBought(zone.first); }));
}

void MemoriesMapWindow::onInventorySystemAddMemoryKeys(int, int) {
    if (keyButton_ && mapState_ == ZOOMED_IN) keyButton_->setNotificationActiveInside();
}

// Towards the side on which the player has land.
void MemoriesMapWindow::centerMainScene() {
    const auto hasColumn = [](eHOTemplateID top) {
        return std::ranges::any_of(std::array{top, top + 4, top + 8, top + 12}, [](eHOTemplateID id) { return memories().isTemplatePurchased(id); });
    };
    Node* scene = part("main_scene");
    if (hasColumn(1) != hasColumn(4)) playTrack(scene, hasColumn(1) ? "anchor_left" : "anchor_right");
    else if (scene) scene->setAnchorPoint({0.5f, 0.5f});
}

// --- The tutorial of the first zone

// Not over a popup, whose buttons it would cover.
void MemoriesMapWindow::tryRunZoneUnlockTutorial() {
    const std::string zone = getStringValueFromWndParams("zone_for_purchase_tutorial");
    if (MemoriesManager::getNotReceivedLevel() != 0 || isTutorialRunning() || tutorials().isTutorialCompleted(zoneTutorial)) return;
    const bool isAlone = windows().getOpennedWindows().size() == 1 && !windows().isWindowActionRunning() && progress().getPendingHOResult() == HOR_NONE &&
                         MemoriesManager::isLastMemoriesHOSessionCompleted();
    if (isZoneBought(zone)) tutorials().setTutorialCompleted(zoneTutorial, true);
    else if (zones_.contains(zone) && isAffordable(zone) && isAlone && mapState_ == ZOOMED_OUT) tutorials().runTutorial(zoneTutorial);
}

void MemoriesMapWindow::notifyZoneUnlockTutorialAction() {
    if (isTutorialRunning(zoneTutorial)) tutorials().onPlayerAction();
}

// All but the one that it points at.
void MemoriesMapWindow::lockZoneButtonsForTutor(bool locked) {
    for (const auto& [name, zone] : zones_) setTouchable(buttonOf(zone), !locked || name == getStringValueFromWndParams("zone_for_purchase_tutorial"));
}
