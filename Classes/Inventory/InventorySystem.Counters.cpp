// What hints, shards, time boosters, tickets and experience are used for.
#include "Classes/Inventory/InventorySystem.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <rapidjson/document.h>

#include <algorithm>
#include <cfloat>

namespace {

// Spends hints, shards and time boosters, restores tickets as time passes, and adds experience
// together with the level rewards it brings. A spending method first checks the balance and opens
// the matching window if it falls short; otherwise it changes the balance and tells the listeners.
// A used hint also starts a reload that blocks the next one, counted down by a timer of the
// scheduler. The name below is the key under which that timer is both started and stopped.
constexpr std::string_view hintReloadTimer = "DecrementHintReloadRemainTime";

// Works on a copy of the saved value, which setValueToTag() puts back at the end. The memory's
// list is written whole: the acts already purchased, then the new one.
void recordPurchasedAct(const std::string& memoryID, const std::string& actID) {
    PlayerProfile& profile = PlayerProfile::getInstance();
    BValue purchased = profile.getValueFromTag("MEMORIES", "PURCH_ACTS", BValue::Null);
    purchased.reset(BValue::MAP, false);
    std::vector<std::string> acts = MemoriesManager::getPurchasedActs(memoryID);
    acts.push_back(actID);
    purchased.getValueMap()[memoryID] = BValue::Vector(acts.begin(), acts.end());
    profile.setValueToTag("MEMORIES", "PURCH_ACTS", purchased);
}

} // namespace

// --- Hints

bool InventorySystem::useHint() {
    // An exact comparison with 0 works because the countdown sets the time to 0 itself when it
    // ends. During a reload the call fails quietly, without a window.
    if (hintReloadRemainTime_ != 0) return false;
    const MemoriesManager& memories = MemoriesManager::getInstance();
    const bool free = hintTutorialEnabled_ || (memories.isCurrentlyInMemories() && !memories.isCurrentlyInMemoriesHO());
    // A free hint never reaches useSingleHint(), so the amount is neither checked nor lowered. The
    // reload below starts in either case.
    if (!free && !useSingleHint()) return false;
    hintReloadStart();

    BValue::Map params = memories.getDefaultMetricParams();
    params["amount"] = -1;
    MetricEventsManager::getInstance().reportEvent(eMetricType::MEMORY_HO_USE_HINT, params);
    return true;
}

// Pays one hint without looking at the reload or starting it.
bool InventorySystem::useSingleHint() {
    if (hintsAmount_ <= 0) {
        showNotEnoughCurrencyNotify(eCurrencyType::HINTS);
        return false;
    }
    setHintsAmount(hintsAmount_ - 1, eHintsOperationType::USE_HINT);
    return true;
}

// The remaining time is set before anyone is told, so a second useHint() is refused from here on.
void InventorySystem::hintReloadStart() {
    hintReloadRemainTime_ = hintReloadTime_;
    tell(&InventorySystemListener::onInventorySystemHintReloadStart);
    tell(&InventorySystemListener::onInventorySystemHintReloadRemainPercent, 100.0f);
    engine::Stage::get().scheduler().schedule(this, hintReloadTimer, [this](float seconds) { decrementHintReloadRemainTime(seconds); }, {.interval = 0.03});
}

void InventorySystem::decrementHintReloadRemainTime(float seconds) {
    hintReloadRemainTime_ -= seconds;
    // With 3 of 10 seconds left the listeners hear 30 percent. A rest as small as FLT_EPSILON
    // counts as finished.
    if (hintReloadRemainTime_ > FLT_EPSILON)
        return tell(&InventorySystemListener::onInventorySystemHintReloadRemainPercent, hintReloadRemainTime_ * 100 / hintReloadTime_);
    // Set to exactly 0, not left slightly negative, as useHint() compares with 0. It also comes
    // before the last message, so a listener that hears 0 percent can use a hint at once.
    hintReloadRemainTime_ = 0;
    hintReloadStop();
    tell(&InventorySystemListener::onInventorySystemHintReloadRemainPercent, 0.0f);
}

// Passing the whole remaining time as elapsed leaves 0 and takes the normal way out, which stops
// the timer and reports 0 percent. With no reload running nothing is told.
void InventorySystem::finishHintReload() {
    if (hintReloadRemainTime_ > 0) decrementHintReloadRemainTime(hintReloadRemainTime_);
}

void InventorySystem::setHintTutorialEnabled(bool enabled) {
    hintTutorialEnabled_ = enabled;
    // A running reload would make useHint() refuse the hint the tutorial asks for. Switching the
    // tutorial off leaves a reload running.
    if (enabled) finishHintReload();
}

void InventorySystem::hintReloadStop() { engine::Stage::get().scheduler().unschedule(this, hintReloadTimer); }

// --- Shards

bool InventorySystem::purchaseMemoryAct(const std::string& memoryID, const std::string& actID, bool free) {
    const MemoriesManager& memories = MemoriesManager::getInstance();
    const int price = free ? 0 : memories.getMemActCost(memoryID, actID);
    // A price of -1 means no purchase and needs its own test, since even 0 shards are not less
    // than -1.
    if (price == -1 || shards_.amount < price) {
        showNotEnoughCurrencyNotify(eCurrencyType::SHARDS);
        return false;
    }
    recordPurchasedAct(memoryID, actID);
    tell(&InventorySystemListener::onInventorySystemPurchaseMemoryAct, memoryID, actID);
    setShards(shards_.amount - price, eShardsOperationType::PURCHASE_MEMORY_ACT, memoryID, actID);

    BValue::Map params = {{"memory_id", memories.getPurchaseMemoryStrForMetric(memoryID)}, {"act_id", memories.getPurchaseActStrForMetric(memoryID, actID)}};
    MetricEventsManager::getInstance().reportEvent(eMetricType::UNLOCK_MEMORY_ACT, params);
    // Added after the first event, so the unlocking is reported without an amount. A price of 30
    // is reported as -30.
    params["amount"] = -price;
    MetricEventsManager::getInstance().reportEvent(eMetricType::USE_MEMORY_SHARD, params);
    return true;
}

bool InventorySystem::isEnoughShardsForMemoryAct() const {
    // An act that costs exactly the shards at hand is affordable.
    const auto affordable = [shards = getShards()](const sMemoriesActInfo& act) { return act.cost <= shards; };
    for (const auto& [id, memory] : MemoriesManager::getInstance().getMemoriesInfoMap())
        if (memory.trigger.isReached() && std::ranges::any_of(memory.acts, affordable)) return true;
    return false;
}

// --- Time boosters

bool InventorySystem::useTimeBooster(bool free) {
    if (timeBoosters_.amount <= 0 && !free) {
        showNotEnoughCurrencyNotify(eCurrencyType::TIME_BOOSTERS);
        return false;
    }
    // A free use leaves the amount alone, and the listeners then hear the unchanged number.
    if (!free) addTimeBooster(-1, eTimeBoosterOperationType::USE_IN_HO);
    tell(&InventorySystemListener::onInventorySystemTimeBoosterUsed, timeBoosters_.amount);

    // Who has found out alone needs no tutorial.
    const std::string tutorial = "MEMORIES_HO_TIME_BOOST";
    TutorialsSystem& tutorials = TutorialsSystem::getInstance();
    // A tutorial that is running right now is left to finish by itself.
    if (!tutorials.isTutorialCompleted(tutorial) && tutorials.getRunningTutorialID() != tutorial) tutorials.setTutorialCompleted(tutorial, true);
    return true;
}

void InventorySystem::reloadTimeBoostImmediately() { tell(&InventorySystemListener::onInventorySystemTimeBoosterReloaded); }

// --- Tickets

void InventorySystem::updateTicketsInfo(const rapidjson::Value& tickets) {
    if (!tickets.IsObject()) return;
    // All three numbers are replaced together, whereas something that is no object changes none of
    // them.
    ticketsInfo_ = {.maxFreeTickets = dataHelper::parseIntFromJsonObject(tickets, "max_free_tickets"),
                    .ticketRestoreTime = dataHelper::parseIntFromJsonObject(tickets, "restore_time"),
                    .hoEnterPrice = dataHelper::parseIntFromJsonObject(tickets, "ho_enter_price")};
}

void InventorySystem::setMemoryTicketsRestoreTime(int64_t time) {
    lastTicketRestoreTime_ = time;
    PlayerProfile::getInstance().setStringToTag("PLAYER", "LAST_TICKET_RESTORE_TIME", std::to_string(time));
}

void InventorySystem::checkTicketsRestoreTime() {
    if (!PlayerProfile::getInstance().isProgressLoaded()) return;
    // Until the inventory is loaded it seems empty, and would be given a ticket at every start.
    const int missing = inventoryDataLoaded_ ? ticketsInfo_.maxFreeTickets - memoryTickets_.amount : 0;
    const int64_t now = GameDirector::getInstance().getCurrentTime();
    // With a saved time of 5000, a clock at 1000 and a period of 600 the wait would be 4600;
    // pulled back to 1000 it is 600. A clock reading of 0 does not pull the saved time back.
    if (missing > 0 && now != 0 && lastTicketRestoreTime_ > now) setMemoryTicketsRestoreTime(now); // the clock was ahead
    if (missing > 0 && getTicketRestoreTimeLeft() == 0) {
        const int period = ticketsInfo_.ticketRestoreTime;
        // Whole periods since the last restore: from 1000 to 2900 with a period of 600 gives 3.
        // With no saved time, or a period below 1, one ticket is due, which also avoids a division
        // by zero.
        const int64_t due = lastTicketRestoreTime_ == 0 || period < 1 ? 1 : (now - lastTicketRestoreTime_) / period;
        // Counting starts again from now, so the 100 left over in that example are dropped.
        setMemoryTicketsRestoreTime(now);
        // The smaller number is taken in 64 bits before the cast, because after a long absence the
        // due count may not fit an int. With 2 missing and 3 due, 2 are added.
        addMemoryTickets(static_cast<int>(std::min<int64_t>(missing, due)), eMemoryTicketOperationType::RESTORE_FOR_TIME);
    }
    tell(&InventorySystemListener::onInventorySystemUpdateTicketRestoreRemainTime);
}

int64_t InventorySystem::getTicketRestoreTimeLeft() const {
    return std::max<int64_t>(0, lastTicketRestoreTime_ + ticketsInfo_.ticketRestoreTime - GameDirector::getInstance().getCurrentTime());
}

// --- Experience

void InventorySystem::addExpByPoint(int amount) {
    MemoriesProgress& progress = MemoriesManager::getInstance().getMemoriesProgress();
    const int before = progress.getCurrentLevel();
    // The level has to be read before this call, as the loop below needs the old one.
    modifyExp(amount, eProgressExperienceOperationType::RECEIVED_FROM_POINT);
    // The rewards of the last level come with its popup, and so do all that follow a level whose popup still waits.
    const int reached = progress.getCurrentLevel();
    // Rising from 3 to 6 looks at 4 and 5 and leaves 6 to the popup. A gain of a single level
    // never enters the loop.
    for (int level = before + 1; level < reached; ++level)
        if (level == MemoriesManager::getNotReceivedLevel()) progress.giveRewardsForLevelUpCheat(level);
}

void InventorySystem::showNotReceivedLevelUpPopup(int level) { tell(&InventorySystemListener::onInventorySystemMemoriesLevelChanged, level); }

// --- Running out

std::string InventorySystem::getNotEnoughWindowForCurrencyType(eCurrencyType currency) {
    switch (currency) {
    case eCurrencyType::ENERGY: return "WND_NO_ENERGY";
    case eCurrencyType::HINTS: return "WND_NO_HINT";
    case eCurrencyType::SHARDS: return "WND_NO_SHARDS";
    case eCurrencyType::TICKETS: return "WND_NO_TICKETS";
    case eCurrencyType::TIME_BOOSTERS: return "WND_NO_TIME_BOOSTER";
    // An empty name tells showNotEnoughCurrencyNotify() that there is no window to open.
    default: return {};
    }
}

void InventorySystem::showNotEnoughCurrencyNotify(eCurrencyType currency) {
    const std::string window = getNotEnoughWindowForCurrencyType(currency);
    if (window.empty()) return;
    BValue::Map params;
    if (MemoriesManager::getInstance().isCurrentlyInMemoriesHO()) params["hide_blackout"] = true;
    GuiManager::getInstance().addOpenWindowsSimultaneouslyAction({{window, params}});
}
