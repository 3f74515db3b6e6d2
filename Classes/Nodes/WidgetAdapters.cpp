#include "corvel/view/adapters/WidgetAdapters.h"

#include "Classes/Gui/Widgets/NotRestrictedScrollView.h"
#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"
#include "Classes/Nodes/GameAdapters.h"
#include "corvel/view/adapters/NAUIScrollView.h"

using engine::RefPtr;

namespace {

class NANotRestrictedScrollView : public NAUIScrollView {
public:
    eNodeType getTypeID() const override { return NT_CUSTOM; }
    int getIntTypeID() const override { return NT_NOT_RESTRICTED_SCROLL_VIEW; }
    std::string getStringTypeID() const override { return "NotRestrictedScrollView"; }

private:
    RefPtr<engine::ScrollView> createScrollView() override { return NotRestrictedScrollView::create(); }
};
const GameNodeAdapter<NANotRestrictedScrollView> notRestrictedScrollViewAdapter;

// The slider may correct what it is given.
NParam<SliderWithMoveLimiter> sliderPercent() {
    NParam<SliderWithMoveLimiter> row = param("percent", 0, &SliderWithMoveLimiter::setOffsetPercent, &SliderWithMoveLimiter::getOriginalPercent);
    row.refresh = {{NT_SLIDER_WITH_MOVE_LIMITER, {0}}};
    return row;
}

const NTypeInfo limitedSliderInfo{
    .type = NT_SLIDER_WITH_MOVE_LIMITER, .name = "SliderWithMoveLimiter", .schema = {NT_SLIDER_WITH_MOVE_LIMITER, NT_UI_WIDGET, NT_NODE},
    .edit = {0}, .save = {0}, .crossTarget = {0}, .defaults = heldAt(0.5f),
};
const std::vector<NParam<SliderWithMoveLimiter>> limitedSliderParams{sliderPercent()};

class NASliderWithMoveLimiter : public NAGameNode<SliderWithMoveLimiter> {
public:
    NASliderWithMoveLimiter() : NAGameNode(limitedSliderInfo, limitedSliderParams) {}

private:
    CreationSchema createCreationSchemaInternal() override {
        return {picturesOf("SlideBall", true), picturesOf("Background", false), picturesOf("ProgressBar", false), NANode::startSize(5, 10).front()};
    }
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const auto slider = SliderWithMoveLimiter::create();
        slider->setZoomScale(0);
        slider->setPicture(engine::Slider::Ball, getCreationPicture(creation, "SlideBall"));
        slider->setPicture(engine::Slider::Bar, getCreationPicture(creation, "Background"));
        slider->setPicture(engine::Slider::Progress, getCreationPicture(creation, "ProgressBar"));
        return untouched(slider);
    }
};
const GameNodeAdapter<NASliderWithMoveLimiter> limitedSliderAdapter;

} // namespace
