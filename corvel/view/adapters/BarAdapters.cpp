/*
 * Describes loading bars and sliders by tables. For both, editing and saving use different rows
 * for the same insets: the edit lists name the distances from the edges, the save lists the
 * rectangle with x, y, width and height. The ids in the lists are row numbers, so rows and lists
 * have to change together. Each adapter then builds its node from the pictures named in the
 * creation data.
 */
#include "corvel/view/adapters/WidgetAdapters.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/Slider.h"

using engine::LoadingBar;
using engine::RefPtr;
using engine::Scale9Sprite;
using engine::Slider;

namespace {

// --- Loading bars

Scale9Sprite* barOf(LoadingBar& bar) { return &bar.getSprite(); }

// Rows 1 to 4 are the edge insets and are only edited; rows 5 to 8 are the rectangle and are only
// saved. Switch 0, direction 9 and percent 10 are in both lists.
const NTypeInfo barInfo{
    .type = NT_UI_LOADING_BAR, .name = "UILoadingBar", .schema = {NT_UI_LOADING_BAR, NT_UI_WIDGET, NT_NODE},
    .edit = {2, 3, 4, 1, 0, 10, 9}, .save = {9, 10, 0, 5, 6, 7, 8}, .crossTarget = {9, 10, 0, 5, 6, 7, 8},
    .hiddenInEdit = ownLook, .defaults = heldAt(0.5f), .creation = {picturesOf("ImageBar", true)},
};
// Each edge names the other three edges: "inset_left" is row 3 and names 1, 2 and 4. Moving a row
// means changing these ids too.
const std::vector<NParam<LoadingBar>> barParams{
    param("s9_enable", true, &LoadingBar::setScale9Enabled, &LoadingBar::isScale9Enabled).refreshing(ownSize),
    insetParam("inset_top", Inset::Top, barOf, {{NT_UI_LOADING_BAR, {2, 3, 4}}}),
    insetParam("inset_bottom", Inset::Bottom, barOf, {{NT_UI_LOADING_BAR, {1, 3, 4}}}),
    insetParam("inset_left", Inset::Left, barOf, {{NT_UI_LOADING_BAR, {1, 2, 4}}}),
    insetParam("inset_right", Inset::Right, barOf, {{NT_UI_LOADING_BAR, {1, 2, 3}}}),
    insetParam("rcap_inset_x", Inset::X, barOf),
    insetParam("rcap_inset_y", Inset::Y, barOf),
    insetParam("rcap_inset_w", Inset::Width, barOf),
    insetParam("rcap_inset_h", Inset::Height, barOf),
    listParam("direction", LoadingBar::Direction::Left, &LoadingBar::setDirection, &LoadingBar::getDirection, {{"LEFT", 0}, {"RIGHT", 1}}),
    param("percent", 0.0f, &LoadingBar::setPercent, &LoadingBar::getPercent),
};

// --- Sliders

const NTypeInfo sliderInfo{
    .type = NT_UI_SLIDER, .name = "UISlider", .schema = {NT_UI_SLIDER, NT_UI_WIDGET, NT_NODE},
    .edit = {1, 0, 3, 2, 9, 8, 11, 10, 16, 19, 18, 17},
    .save = {4, 5, 6, 7, 12, 13, 14, 15, 16, 17, 18, 19}, .crossTarget = {4, 5, 6, 7, 12, 13, 14, 15, 16, 17, 18, 19},
    .hiddenInEdit = ownLook, .defaults = heldAt(0.5f),
};
// Built once by a lambda, because the inset rows are added by calls. The ids follow the order of
// adding: 0 to 7 for the background, 8 to 15 for the progress bar, then 16 to 19 for the rest.
// sliderInfo counts on one row for each name given to addInsets.
const std::vector<NParam<Slider>> sliderParams = [] {
    std::vector<NParam<Slider>> params;
    addInsets<Slider::Bar>(params, NT_UI_SLIDER,
        {"back_il", "back_ir", "back_it", "back_ib", "rback_crx", "rback_cry", "rback_crw", "rback_crh"});
    addInsets<Slider::Progress>(params, NT_UI_SLIDER,
        {"prog_bar_il", "prog_bar_ir", "prog_bar_it", "prog_bar_ib", "rprog_bar_crx", "rprog_bar_cry", "rprog_bar_crw", "rprog_bar_crh"});
    params.push_back(param("s9_enable", true, &Slider::setScale9Enabled, &Slider::isScale9Enabled));
    // Views give the maximum after it: until then there must be room.
    params.push_back({"percent", PK_INT, 0,
                      [](Slider& w, const BValue& v) {
                          // Raises the maximum only where needed. With a maximum of 100, a percent
                          // of 150 first lifts it to 150, while 40 leaves it alone.
                          w.setMaxPercent(std::max(w.getMaxPercent(), v.getInt()));
                          w.setPercent(v.getInt());
                          return true;
                      },
                      [](Slider& w) { return BValue(w.getPercent()); }});
    // Row 18, after percent in the save list, so the final maximum comes once the percent is in
    // place.
    params.push_back(param("max_percent", 100, &Slider::setMaxPercent, &Slider::getMaxPercent));
    params.push_back(param("zoom_scale", 0.0f, &Slider::setZoomScale, &Slider::getZoomScale));
    return params;
}();

} // namespace

class NAUILoadingBar : public NTableAdapter<LoadingBar> {
public:
    static NAdapter* create() { return createAdapter<NAUILoadingBar>(); }
    NAUILoadingBar() : NTableAdapter(barInfo, barParams) {}

private:
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        // The name must be the one that barInfo gives its picture in the creation schema.
        return untouched(LoadingBar::create(getCreationPicture(creation, "ImageBar")));
    }
};

class NAUISlider : public NTableAdapter<Slider> {
public:
    static NAdapter* create() { return createAdapter<NAUISlider>(); }
    NAUISlider() : NTableAdapter(sliderInfo, sliderParams) {}

private:
    CreationSchema createCreationSchemaInternal() override {
        // Made in code, unlike the schema in barInfo, because the fields for the starting size are
        // appended to the pictures.
        CreationSchema schema{picturesOf("SlideBall", true), picturesOf("Background", false), picturesOf("ProgressBar", false)};
        for (auto& size : NANode::startSize(5, 10)) schema.push_back(std::move(size));
        return schema;
    }
    // Without a ball there is no slider to show.
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const auto slider = Slider::create();
        // Agrees with the default of "zoom_scale", so a new slider starts out as its table says.
        slider->setZoomScale(0);
        // With an empty ball name the background and the progress picture are not set either, and
        // the slider is returned bare, not as null.
        if (const engine::Picture ball = getCreationPicture(creation, "SlideBall"); !ball.name.empty()) {
            slider->setPicture(Slider::Ball, ball);
            slider->setPicture(Slider::Bar, getCreationPicture(creation, "Background"));
            slider->setPicture(Slider::Progress, getCreationPicture(creation, "ProgressBar"));
        }
        return untouched(slider);
    }
};

// These come after the tables, which are initialised first because they stand higher in the same
// file.
static const BGDBuiltInAdapter loadingBar(&NAUILoadingBar::create), slider(&NAUISlider::create);
