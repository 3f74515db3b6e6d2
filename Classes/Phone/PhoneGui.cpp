#include "Classes/Phone/PhoneGui.h"

#include "Classes/Gui/GuiClasses.h"

const GuiLayerClass<PhoneGui> phoneGuiClass{"UI_PHONE"};

void PhoneGui::openScreenWithParamsExternal(ePhoneGuiScreenType, const BValue&) {}
void PhoneGui::showPhoneGui() {}
void PhoneGui::hidePhoneGui() {}
bool PhoneGui::isPhoneOpen() const { return false; }
ePhoneGuiScreenType PhoneGui::getCurrentScreenType() const { return PGST_MAP; }
bool PhoneGui::isExistUnreadNotifications() const { return false; }

void PhoneGui::lockPhoneGuiLayer() {}
void PhoneGui::unlockPhoneGuiLayer() {}
float PhoneGui::getPhoneFrameScale() const { return 1; }

engine::Node* PhoneGui::getMapLocationNode(const std::string&) const { return nullptr; }
void PhoneGui::scrollMapByOffset(const engine::Vec2&, float) {}
float PhoneGui::getCommonMapScale() const { return 1; }
void PhoneGui::switchMapState(int, bool) {}
void PhoneGui::customSwitchMapState(int, float) {}
void PhoneGui::setMapSwitchingLock(bool) {}
void PhoneGui::setFastMapOpening(bool) {}

void PhoneGui::lockChatsScrollInteraction(bool) {}
void PhoneGui::scrollChatsScrollToTop(float) {}

engine::Vec2 PhoneGui::getBtnCameraWorldPos() const { return {}; }
void PhoneGui::sendEventToCurrentScreen(const std::string&, const BValue&) {}
