#include "Classes/Gui/Windows/InfoWindow.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"
#include "Classes/Inventory/InventorySystem.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "engine/text/Label.h"

#include <algorithm>

using engine::Label;
using engine::Node;

namespace {

const BStringManager& texts() { return *BGameManager::getInstance()->getStringManager(); }

void fillCostRows(Node& energy) {
    int place = 0;
    for (const auto& [category, cost] : InventorySystem::getInstance().getEnergyInfoMapSorted()) {
        const std::string number = std::to_string(++place);
        Node* row = NodeHelper::getChild("new|node_" + number, &energy);
        if (auto* figure = NodeHelper::getChild<Label>("cost_" + number, row)) figure->setString(std::to_string(cost));
        auto* name = NodeHelper::getChild<Label>("lbl_" + number, row);
        if (!name) continue;
        const float left = NodeHelper::getNodeSidePosX(name, true);
        name->setDimensions({energy.getContentSize().width - left, 0});
        name->setHorizontalAlignment(engine::HorizontalAlign::Left);
        name->setAnchorPoint({0, 0.5f});
        name->setPositionX(left);
        name->setString(texts().getString(InfoWindow::getLabelByEnergyCategory(category)));
    }
}

void fillRefillLine(Label& line) {
    const InventorySystem& inventory = InventorySystem::getInstance();
    const int most = inventory.getMaxEnergyAmount(), amount = inventory.getEnergyRestoreAmount();
    const int secondsEach = amount < 1 ? 0 : inventory.getEnergyRestoreTime() / amount;
    const int hours = static_cast<int>(static_cast<double>(secondsEach) * most / 3600);
    const LanguageType language = texts().getLanguageType();
    const bool hoursFirst = language == LanguageType::GERMAN || language == LanguageType::JAPANESE || language == LanguageType::KOREAN;
    line.setString(BStringManager::fillText(line.getString(), {hoursFirst ? hours : most, hoursFirst ? most : hours}));
}

const WindowClass<InfoWindow> infoWindowClass{"WND_INFO"};

} // namespace

std::string InfoWindow::getLabelByEnergyCategory(std::string_view category) {
    // In the order of their texts.
    constexpr std::string_view categories[] = {"skip_mini_game", "view_comics", "start_mini_game", "pick_up_ho_item", "use_item", "location_interaction",
                                               "take_photo", "first_cu_enter", "ho_freeze", "take_item", "make_dialogue_choice"};
    const auto* found = std::ranges::find(categories, category);
    return found == std::end(categories) ? "" : "TT_INFO_ENERGY_NEW_" + std::to_string(found - categories + 1);
}

void InfoWindow::initCustomWidgets() {
    Node* background = findPart("background");
    auto* slider = NodeHelper::getChild<SliderWithMoveLimiter>("slider", background);
    auto* list = NodeHelper::getChild<VerticalContentReplacementScrollview>("scroll_panel", background);
    if (!slider || !list || scrollView_ == list) return;
    scrollView_ = list;
    list->setScrollBarEnabled(false);
    list->setSlider(slider);
    list->setListener(this);
    list->setShadingDistanceCoef(getFloatValueFromWndParams("shading_distance_coef"));
    list->setUpperShadow(background->getChildByName("upper_shadow"));
    list->setBottomShadow(background->getChildByName("bottom_shadow"));
    list->setupScrollWithPanelsSize();
    slider->setScrollView(list);

    Node* energy = NodeHelper::getChild("info_panel|111|energy", list);
    if (!energy) return;
    fillCostRows(*energy);
    if (auto* line = NodeHelper::getChild<Label>("lbl_energy_8", energy)) fillRefillLine(*line);
}

void InfoWindow::onStartOpening(const BValue&) {
    initCustomWidgets(); // a window that is made on request is never set up from a view
    if (!scrollView_) return;
    scrollView_->setAsScrollMaster(true); // the slider may have been it, and would stay where it is
    scrollView_->jumpToTop();
    scrollView_->updateAllVisibleContent();
}

void InfoWindow::onWidgetClickDown(engine::Widget* widget) {
    BaseWindow::onWidgetClickDown(widget);
    if (widget->getName() == "complete_btn" || widget->getName() == "btn_close") playSpecSound(SSG_GUI, "GUI_TAP");
}

void InfoWindow::onWidgetClickUp(engine::Widget* widget) {
    if (widget->getName() != "btn_close") return BaseWindow::onWidgetClickUp(widget);
    playWidgetReleaseSound(widget);
    closeInfoWindow(); // in place of the content's own "CLOSE", which leads nowhere
}

bool InfoWindow::handleBackButtonReleaseEvent() {
    closeInfoWindow();
    return true;
}
