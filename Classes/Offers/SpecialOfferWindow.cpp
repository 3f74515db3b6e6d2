#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/Views.h"
#include "Classes/Offers/PackGrant.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Offers/SpecialOfferPanel.h"
#include "engine/actions/Changes.h"
#include "engine/core/Log.h"
#include "engine/ui/Layout.h"

// Presents the special offer. Opened for want of energy, it hands over to the window that says so when the player declines.
class SpecialOfferWindow : public BaseWindow, private SOffersManagerListener, private PackGrantListener {
public:
    explicit SpecialOfferWindow(const sWindowInfo& info) : BaseWindow(info) {
        SOffersManager::getInstance().addSOffersManagerListener(this);
        PackGrant::getInstance().addListener(this);
    }

    void onSetupStartState() override {
        frame_ = getChildByName("container"); // the view's own, wherever it lies among the layers
        BaseWindow::onSetupStartState();
        if (!frame_) frame_ = getContainer();
        auto* back = dynamic_cast<engine::Layout*>(getChildByName("back"));
        if (!back) return;
        back->setTouchEnabled(true);
        back->setClickCallback([this](engine::Widget&) { closeSOfferWindow(); });
    }

    void onStartOpening(const BValue& params) override {
        refusedCost_ = params.at("WND_NO_ENERGY");
        delay_ = params.at("delay").checkType(BValue::FLOAT) ? params.at("delay").getFloat() : 0;
        const SOfferObject* offer = SOffersManager::getInstance().getUpdatableOffer();
        offerGone_ = !offer;
        if (!offer) return engine::log("SpecialOfferWindow::onStartOpening Error. No Special Offer available now.");

        const BValue& name = params.at("window_node_name");
        engine::Node* panel = panel_.build(*offer, name.checkType(BValue::STRING) ? name.getString() : "window", frame_.get());
        if (!panel) return;
        frame_->setContentSize(panel->getContentSize());
        gui::centreIn(*panel, *frame_);
        gui::onTap(panel, "frame|btn_close", [this] { closeSOfferWindow(); });
        // They sound as the window's description says.
        for (const char* button : {"btn_action", "frame|btn_close"}) registerWidget(NodeHelper::getChild<engine::Widget>(button, panel));
    }

    // It darkens at once; the offer comes after the delay.
    void runOpenAction() override {
        setVisible(true);
        if (frame_) frame_->setScale(0);
        if (engine::Node* back = getChildByName("back")) back->runAction(engine::fadeIn(getOpenTime()));
        gui::after(*this, delay_, [this] { gui::scaleIn(*this, frame_.get(), getWindowScale()); });
    }

    void runCloseAction() override {
        if (engine::Node* back = getChildByName("back")) back->runAction(engine::fadeOut(getOpenTime()));
        gui::scaleOut(*this, frame_.get(), getWindowScale());
    }

    void onFinishClosing() override { panel_.cleanup(); }

    bool handleBackButtonReleaseEvent() override {
        closeSOfferWindow();
        return true;
    }

private:
    void closeSOfferWindow() {
        if (refusedCost_.checkType(BValue::INT)) openWndsSimultaneouslyWithCloseTogetherAction({getID()}, {{"WND_NO_ENERGY", refusedCost_}});
        else closeThisWindow();
    }

    // A window that is still opening can't be closed yet.
    void onOfferGone() {
        offerGone_ = true;
        closeThisWindow();
    }

    void onWindowOpened(const std::string& windowID) override {
        if (windowID == getID() && offerGone_) closeThisWindow();
    }

    void onSOffersManagerObjectExpired(SOfferObject*) override { onOfferGone(); }
    void onPackCredited(const std::string&) override { onOfferGone(); }

    engine::WeakPtr<engine::Node> frame_;
    SpecialOfferPanel panel_;
    BValue refusedCost_;
    float delay_ = 0;
    bool offerGone_ = false;
};

const WindowClass<SpecialOfferWindow> specialOfferWindowClass{"WND_SPECIAL_OFFER"};
