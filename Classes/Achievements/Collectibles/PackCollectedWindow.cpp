#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "engine/core/Text.h"
#include "engine/ui/Widget.h"

// Tells that a pack of collections is complete, or asks the player to track a collection. Its view has a page for each pack, named in
// small letters, and "try_track"; it is opened with the "pack_id".
class PackCollectedWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    void onStartOpening(const BValue& params) override {
        if (!params.isStringMap()) return;
        const std::string page = params.at("pack_id").checkType(BValue::STRING) ? engine::lowerCase(params.at("pack_id").getString()) : "";
        for (const auto& child : getPartsParent()->getChildren()) {
            child->setVisible(child->getName() == page);
            if (child->isVisible()) shownPackID_ = page;
        }
    }

    void onWindowOpened(const std::string& windowID) override {
        if (windowID != getID() || !shownPackID_.empty()) return;
        CollectiblesManager::getInstance().finalizeCurrentCollectedPack(); // there is nothing to say about it
        scheduleOnce("CLOSE_ONCE", 0.1, [this](float) { closeThisWindow(); });
    }

    void onStartClosing(const BValue&) override { shownPackID_.clear(); }

    void onWidgetClickDown(engine::Widget* widget) override {
        if (widget->getName() == "btn_yes" || widget->getName() == "btn_finish") playSpecSound(SSG_GUI, "GUI_TAP");
    }

    void onWidgetClickUp(engine::Widget* widget) override {
        if (widget->getName() == "btn_finish") return closeThisWindow();
        if (widget->getName() != "btn_yes") return;
        if (shownPackID_ != "try_track") CollectiblesManager::getInstance().finalizeCurrentCollectedPack();
        const BValue::Map pause{{"show_labels_near_buttons", false}, {"highlighted_windows_buttons", BValue::Vector{"WND_COLLECTIBLES"}}};
        openWndsSimultaneouslyWithCloseTogetherAction({getID(), "WND_ACHIEVEMENTS"}, {{"WND_PAUSE", pause}, {"WND_COLLECTIBLES", BValue()}});
    }

private:
    std::string shownPackID_; // empty where there is no such page
};

const WindowClass<PackCollectedWindow> packCollectedWindowClass{"WND_PACK_COLLECTED"};
