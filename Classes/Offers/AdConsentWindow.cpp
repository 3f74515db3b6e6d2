#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Offers/Advertisment.h"
#include "Classes/Gui/Views.h"

#include <climits>

// Opens in place of a video while the player hasn't agreed to ads, and leads to the SDK's own question.
class AdConsentWindow : public BaseWindow, private AdvertismentListener {
public:
    using BaseWindow::BaseWindow;

    void onStartOpening(const BValue&) override {
        Advertisment::getInstance().addAdvertismentListener(this);
        setLocalZ(INT_MAX); // over the window that has asked for the video
        for (const char* button : {"btn_no", "btn_yes"}) gui::show(getContent(), button);
    }

    void onStartClosing(const BValue&) override { Advertisment::getInstance().delAdvertismentListener(this); }

    void onWidgetClickUp(engine::Widget* widget) override {
        if (widget->getName() == "btn_no") closeThisWindow();
        if (widget->getName() == "btn_yes") GameDirector::getInstance().showGDPROptionPopup();
    }

private:
    ~AdConsentWindow() override { Advertisment::getInstance().delAdvertismentListener(this); }

    void OnGDPRConsentPopupClosed() override {
        if (GameDirector::getInstance().checkGDPRState()) closeThisWindow();
    }
};

const WindowClass<AdConsentWindow> adConsentWindowClass{"WND_AD_CONSENT"};
