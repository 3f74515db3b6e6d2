#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/DelayedLink.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Offers/Advertisment.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "Classes/Resources/ViewsLoader.h"
#include "adsystem/Communicator.h"
#include "corvel/game/BSystem.h"

#include <climits>

using namespace offerServices;
using namespace gui;
using engine::Widget;

// What the support needs to know of player and device, ready to be copied; the way to the support, and to the account's deletion.
class SupportWindow : public BaseWindow, public MSGTouchesLockProvider {
public:
    using BaseWindow::BaseWindow;

    void onStartOpening(const BValue&) override {
        engine::Node* body = findPart("background");
        setText(body, "device_id_bg|text", server().getDeviceID());
        setText(body, "player_id_bg|text", server().getPlayerID());
        setText(body, "lbl_version", translated("TT_SUPPORT_LABEL_VERSION") + server().getGameVersion(true));
    }

    void onStartClosing(const BValue&) override { hideCopyIdPopup(); }

    void onWidgetClickDown(Widget* widget) override {
        BaseWindow::onWidgetClickDown(widget);
        if (widget->getName() == "complete_btn" || widget->getName() == "btn_close") playTapSound();
    }

    void onWidgetClickUp(Widget* widget) override {
        BaseWindow::onWidgetClickUp(widget);
        const std::string name = widget->getName();
        if (name == "btn_close") closeSupportWindow();
        if (name == "btn_copy_id") copy(generateTextToCopy(), "TT_SUPPORT_POPUP_COPY_DEVICE_ID");
        if (name == "btn_copy_player_id") copy(server().getPlayerID(), "TT_SUPPORT_POPUP_COPY_PLAYER_ID");
        if (name == "complete_btn") hideCopyIdPopup();
        if (name == "btn_delete_account") openAccountDeletionWindow();
        if (name == "btn_contact") {
            openLinkAfter(0.2, *this, server().getSupportUrl());
            report(eMetricType::CONTACTUS_BUTTON_TAP);
        }
    }

    bool handleBackButtonReleaseEvent() override {
        closeSupportWindow();
        return true;
    }

private:
    static constexpr const char* popupName = "copy_id_popup";

    void closeSupportWindow() { openWndWithCloseWindowsTogetherAction({getID()}, "WND_SETTINGS"); }
    void openAccountDeletionWindow() { openWndWithCloseWindowsTogetherAction({getID()}, "WND_ACCOUNT_DELETION"); }

    static std::string generateTextToCopy() {
        ServerCommunicator& link = server();
        std::string text = "Quillmarsh, " + link.getDeviceID() + ", " + link.getPlayerID() + ", ";
        if (const adsystem::Communicator* ads = Advertisment::getInstance().getCommunicator()) text += "ADSYSTEM ID " + ads->GetDeviceID() + ", ";
        text += "VERSION " + link.getGameVersion(true) + ", ";
        text += link.getPlatform() + " " + link.getOSVersion() + ", " + link.getDeviceModel() + ", ";
        text += "ENERGY " + std::to_string(inventory().getEnergy()) + ", ";
        return text + GameDirector::getInstance().getPlayerChapterString();
    }

    void copy(const std::string& text, std::string_view confirmationKey) {
        BSystem::getInstance()->copyToClipboard(text);
        showCopyIdPopup(translated(confirmationKey));
    }

    void showCopyIdPopup(const std::string& text) {
        hideCopyIdPopup();
        const auto popup = ViewsLoader::getInstance().createView("WND_COPY_ID", "");
        if (!popup) return;
        registerWidget(NodeHelper::getChild<Widget>("copy_id_pop_up|complete_btn", popup.get()));
        setText(popup.get(), "copy_id_pop_up|text_copy_id_lbl", text);
        centreIn(*popup, *this);
        addChild(popup, INT_MAX - 1, popupName);
    }

    void hideCopyIdPopup() { gui::remove(this, popupName); }
};

const WindowClass<SupportWindow> supportWindowClass{"WND_SUPPORT"};
