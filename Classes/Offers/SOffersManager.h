#pragma once

#include "Classes/Offers/SOfferObject.h"
#include "Classes/Offers/SOffersManagerListener.h"
#include "corvel/value/BValue.h"
#include "engine/core/ListenerList.h"

#include <set>

enum class eCurrencyType;
struct sBGDNodeInfo;

// In seconds, but for the days of the cycle.
struct sSOffersSettings {
    float nextOfferTimer = 0, generalTimer = 0, rePurchaseTimer = 0, cycleDays = 0;
};

// Special offers: packs that the player may take for a while, one after the other. Times are the server's.
class SOffersManager : private SOfferObjectListener {
public:
    static SOffersManager& getInstance();
    void addSOffersManagerListener(SOffersManagerListener* listener) { listeners_.add(listener); }
    void delSOffersManagerListener(SOffersManagerListener* listener) { listeners_.remove(listener); }

    // --- What there is. The server's "soffers" add to what came before.
    void parseOffersInfo(const BValue& offers);
    std::vector<std::string> getOffersId() const;
    const std::map<std::string, sSOfferInfo>& getOffersInfoMap() const { return offers_; }
    const sSOffersSettings& getOffersSettings() const { return settings_; }
    // Empty where there is none.
    std::string getStarterPackOfferID() const;
    bool isLastConversionOfferEnabled() const;
    void modifyResourcesBySpecialOffer(const std::string& offerID, int& amount, eCurrencyType currency) const;
    static eSOfferDiscountType getDiscountTypeFromStr(std::string_view name);
    static std::string getStrFromDiscountType(eSOfferDiscountType type);
    // The key of its badge's text.
    static std::string getDiscountStrForDiscountType(eSOfferDiscountType type);

    // --- How things stand
    eSOffersManagerStage getStage() const { return stage_; }
    bool checkManagerStage(eSOffersManagerStage stage) const { return stage_ == stage; }
    // The current one, or null.
    SOfferObject* getUpdatableOffer() const { return offer_.get(); }
    bool isOfferRunning() const { return offer_ && offer_->isRunning(); }
    const std::string& getWaitingOfferID() const { return waitingOfferID_; }
    int getWaitingOfferDay() const;
    int getSkippedOffersCount() const { return skippedOffers_; }

    // --- Starting and ending. Too soon after the last one, an offer waits in place of starting.
    bool runOfferManually(std::string offerID);
    void procWaitingOffer();
    // Any pack; an offer's has the offer's id.
    void onPackTaken(const std::string& packID);
    void update(float seconds);
    void synchronizeServerTime();

    // --- It pops up once in a run of the game, and once a day
    bool isNeedToShowOffer() const;
    void notifyOfferShown();
    void notifyFocusGained();

    // Until the next restoring there is no offer.
    void clearSOfferInfo();
    void restoreOffersState();
    void restoreOffersStateFromCmd(const BValue::Map& state);
    // The pictures and fonts of the offer that will show next stay loaded from now on.
    void preloadCurrentOfferRes();

private:
    // Keeps the next offer from starting.
    struct IdleLock {
        int64_t start = 0; // 0 for none
        float seconds = 0;
    };

    template <class... Parameters, class... Arguments> void tell(void (SOffersManagerListener::*event)(Parameters...), Arguments... arguments) {
        listeners_.each([&](SOffersManagerListener& listener) { (listener.*event)(arguments...); });
    }
    engine::RefPtr<SOfferObject> createNewOffer(const std::string& offerID);
    void setManagerStage(eSOffersManagerStage stage);
    void letWait(const std::string& offerID);
    bool isIdleLocked() const;
    engine::RefPtr<SOfferObject> stopOffer();
    void completeOffer();
    void expireOffer();
    void forgiveSkips();
    void saveOfferShowDate();
    void saveOffersState();
    void restoreRunningOffer(const BValue& state);
    void loadViewRes(const std::string& viewID, const std::string& skin, std::set<std::string>& openViews);
    void recursivelyLoadNodeRes(const sBGDNodeInfo& node, std::set<std::string>& openViews);

    void onSOfferObjectCalcTimeChanged(SOfferObject* offer, double elapsed, double left) override;
    void onSOfferObjectStateChanged(SOfferObject* offer, eSOfferState state) override;
    void onSOfferObjectExpired(SOfferObject* offer) override;
    void onSOfferObjectNeedToSave(SOfferObject*) override { saveOffersState(); }

    std::map<std::string, sSOfferInfo> offers_;
    sSOffersSettings settings_;
    engine::ListenerList<SOffersManagerListener> listeners_;
    eSOffersManagerStage stage_ = SOMS_FREE;
    engine::RefPtr<SOfferObject> offer_;
    std::string waitingOfferID_;
    IdleLock idleLock_;
    int skippedOffers_ = 0;
    std::map<std::string, engine::RefPtr<engine::RefCounted>> preloaded_; // by path
};
