#include "Classes/Offers/Advertisment.h"

#include "Classes/Offers/AdSdkRelay.h"
#include "Classes/Offers/AdsManager.h"
#include "adsystem/AdSystem.h"
#include "adsystem/Advertisers.h"
#include "adsystem/Events.h"
#include "adsystem/Parameters.h"
#include "corvel/files/AppSettings.h"

using adsystem::Parameters;

Advertisment::Advertisment() = default;
Advertisment::~Advertisment() = default;

Advertisment& Advertisment::getInstance() {
    static Advertisment& advertisment = *new Advertisment;
    return advertisment;
}

std::string Advertisment::getAppID() { return appSetting("ads_app_id"); }
std::string Advertisment::getAppSecret() { return appSetting("ads_app_secret"); }

// The SDK doesn't say what its bare numbers mean.
void Advertisment::initParams(const std::string& language) {
    if (parameters_) return;
    parameters_ = std::make_unique<Parameters>();
    parameters_->Set(0x20000, 3);
    parameters_->Set(Parameters::ApplicationId, getAppID());
    parameters_->Set(Parameters::ApplicationSecret, getAppSecret());
    parameters_->Set(Parameters::Language, language);
    parameters_->Set(Parameters::SupportedLanguages, "en ru es it fr de ko jp zh-Hans");
    parameters_->Set(0x10800, 1);
    parameters_->Set(0x500, 17);
    parameters_->Set(0x200, 8192);
    parameters_->Set(0x100, 17);
    parameters_->Set(Parameters::AttributionToken, appSetting("attribution_token"));
}

void Advertisment::init(const std::string& language) {
    if (communicator_) return;
    initParams(language);
    relay_ = std::make_unique<AdSdkRelay>(listeners_);
    adsystem::Privacy::AddListener(*relay_);
    communicator_ = std::make_unique<adsystem::Communicator>(relay_.get(), *parameters_);
    advertisers_ = std::make_unique<adsystem::Advertisers>(*communicator_, *parameters_);
    interstitial_ = std::make_unique<adsystem::SablewrightInterstitial>(*communicator_, relay_.get(), *parameters_);
    events_ = std::make_unique<adsystem::Events>(*communicator_, *parameters_);
    video_ = std::make_unique<adsystem::Video>(*communicator_, relay_.get(), *parameters_);
    communicator_->Start();
}

void Advertisment::initAdsystemListeners() { AdsManager::getInstance(); }

void Advertisment::shutDown() {
    listeners_.clear();
    events_ = nullptr;
    advertisers_ = nullptr;
    interstitial_ = nullptr;
    communicator_ = nullptr;
    video_ = nullptr;
    parameters_ = nullptr;
    relay_ = nullptr;
}

void Advertisment::setPlayerID(const std::string& playerID) {
    if (communicator_ && !playerID.empty()) adsystem::AdSystem::SetPlayerId(playerID);
}

void Advertisment::SetLanguage(const std::string& language) {
    if (communicator_) communicator_->SetLanguage(language);
}

bool Advertisment::ShowNewSablewrightInterstitial() { return interstitial_ && interstitial_->ShowCustom(); }
bool Advertisment::ShowOldSablewrightInterstitial() { return interstitial_ && interstitial_->Show(); }
