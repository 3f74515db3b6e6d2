#include "Classes/Hud/Buttons/ShardsButton.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Hud/Buttons/StoreShortcut.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Offers/StoreWindow.h"
#include "engine/text/Label.h"

ShardsButton::ShardsButton() : AudioProvider(AudioManager::getInstance()) { InventorySystem::getInstance().addInventorySystemListener(this); }

ShardsButton::~ShardsButton() { InventorySystem::getInstance().delInventorySystemListener(this); }

void ShardsButton::initShardsButton() {
    visual_.attach(*this);
    updateLabel();
    setTouchCallback([this](Widget&, engine::TouchPhase phase) {
        if (phase == engine::TouchPhase::Began) playSpecSound(SSG_GUI, "GUI_TAP");
        if (phase != engine::TouchPhase::Ended) return;
        if (StoreWindow* store = storeShortcut::findOpenStore()) store->scrollToShardsOffers();
        else if (storeShortcut::isMenuOpen() || InventorySystem::getInstance().getShards() == 0) storeShortcut::open("shards", {"WND_MEMORIES_MENU"});
    });
}

engine::Label* ShardsButton::getLabel() const { return dynamic_cast<engine::Label*>(visual_.find("lbl_energy")); }

void ShardsButton::updateLabel() {
    const int shards = InventorySystem::getInstance().getShards();
    setActive(shards > 0);
    stopCounting(getLabel());
    if (getLabel()) getLabel()->setString(std::to_string(shards));
}

void ShardsButton::onInventorySystemSetShards(int shards, int previous) {
    setActive(shards > 0);
    countPointsFromToForTime(getLabel(), previous, shards - previous, 0.5f);
}
