#include "Classes/Phone/Map/MapLegend.h"

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Phone/PhoneViews.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/ui/Widget.h"

using namespace engine;
using namespace phone;

void MapLegend::setup(Node& mapUI) {
    mapUI.setVisible(true);
    legend_ = child(&mapUI, "map_legend");
    panel_ = child(legend_, "legend_panel");
    if (!panel_) return;
    closedPosition_ = panel_->getPosition();
    if (auto* button = child<Widget>(legend_, "btn_info"))
        button->setTouchCallback([this](Widget& sender, TouchPhase phase) { onBtnInfoTouchEvent(sender, phase); });
    for (Widget* widget : {child<Widget>(panel_, "legend_panel_widget"), child<Widget>(&mapUI, "level_btn_panel_widget")})
        if (widget) widget->setClickCallback([this](Widget&) { close(); });
    switchBtnInfoState(NORMAL);
    alignLegendNodes();
}

// In a row, as long as the language makes it.
void MapLegend::alignLegendNodes() {
    const float margin = ofScreenHeight(1 / 38.4f), gap = 2 * margin;
    const std::pair<const char*, float> row[] = {{"icon_location", margin}, {"label_location", gap}, {"icon_objective", margin}, {"label_objective", gap}};
    float x = gap;
    for (const auto& [name, space] : row) {
        Node* node = child(panel_, name);
        if (!node) return;
        node->setPositionX(x);
        x += node->getContentSize().width + space;
    }
    for (Node* node : {panel_, child(panel_, "legend_panel_widget")})
        if (node) node->setContentSize({x, node->getContentSize().height});
}

void MapLegend::switchBtnInfoState(eBtnInfoState look) {
    show(legend_, "btn_info_normal", look == NORMAL);
    show(legend_, "btn_info_pressed", look != NORMAL);
    show(legend_, "btn_info_pressed|light", look == LIGHT);
    show(legend_, "btn_info_pressed|dark", look == DARK);
}

void MapLegend::onBtnInfoTouchEvent(const Widget& button, TouchPhase phase) {
    if (state_ == State::Moving) return;
    const bool open = state_ == State::Open;
    if (phase == TouchPhase::Ended) {
        audio_.playSpecSound(SSG_GUI, "PHONE_TAP");
        return slide(!open);
    }
    const bool pressed = phase != TouchPhase::Cancelled && button.isHighlighted();
    switchBtnInfoState(open ? (pressed ? DARK : LIGHT) : pressed ? LIGHT : NORMAL);
}

void MapLegend::slide(bool open) {
    constexpr float time = 0.25f;
    state_ = State::Moving;
    switchBtnInfoState(open ? LIGHT : NORMAL);
    const Vec2 target = closedPosition_ - Vec2(open ? panel_->getContentSize().width : 0, 0);
    panel_->runAction(sequence(eased(Ease::PowerInOut, moveTo(time, target)), call([=, this] { state_ = open ? State::Open : State::Closed; })));
    runAnew(child(legend_, "btn_info_pressed|btn_info_pressed_s"), 0, eased(Ease::PowerInOut, fadeTo(time, open ? 255 : 0)));
}

void MapLegend::close() {
    if (state_ == State::Open) slide(false);
}

void MapLegend::closeWithoutAnim() {
    if (std::exchange(state_, State::Closed) == State::Closed) return;
    panel_->stopAllActions();
    panel_->setPosition(closedPosition_);
    switchBtnInfoState(NORMAL);
}
