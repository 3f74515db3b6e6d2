#include "Classes/Offers/Advertisment.h"

Advertisment& Advertisment::getInstance() {
    static Advertisment advertisment;
    return advertisment;
}

void Advertisment::initParams(const std::string&) {}
void Advertisment::init(const std::string&) {}
void Advertisment::initAdsystemListeners() {}
void Advertisment::SetLanguage(const std::string&) {}
adsystem::Communicator* Advertisment::getCommunicator() const { return nullptr; }
adsystem::Events* Advertisment::getEvents() const { return nullptr; }
