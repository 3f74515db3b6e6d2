/*
 * Shows the rules page, scrolls it to a requested section and ties it to the tutorial of the
 * modifiers. The widgets are set up on the first opening, when each section's place is turned into
 * a scroll percentage and its labels into rich text. Later scrolling, by code or by the player, is
 * measured against those percentages. While the tutorial runs, the controls are locked and the
 * page moves by itself; onTutorialRemoved unlocks them.
 */
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/RichText/WideRichText.h"
#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "engine/text/Label.h"

using namespace memoryWindows;

namespace {

const std::string modifiersSection = MemoriesManager::getStringFromScrollToElement(STE_MODIFIERS);

// The rules of the memories, on one long page. It is opened with the section to "scroll_to", and "is_sm" by the slot machine.
// Whoever finds the way to the modifiers needs no tutorial of them.
class MemInfoWindow : public BaseWindow, public VerticalContentReplacementScrollviewListener, public TutorialsSystemListener {
public:
    explicit MemInfoWindow(const sWindowInfo& info) : BaseWindow(info) { tutorials().addTutorialSystemListener(this); }

private:
    void onStartOpening(const BValue& params) override {
        // Comes before the question whether the tutorial is running, so that a visit from the slot
        // machine is not treated as a lesson.
        if (params.at("is_sm").getBool()) tutorials().setTutorialCompleted(infoTutorial, true);
        // Tried again at each opening for as long as the parts have not been found.
        if (!page_) initCustomWidgets();
        const bool isTaught = isTutorialRunning(infoTutorial);
        scrollTo(isTaught ? "" : params.at("scroll_to").getString(), 0);
        if (!isTaught) return;
        setControlsTouchable(false);
        // The glide starts at 0.5 and takes 1 second, so the player's action is reported at 1.5,
        // just as the page arrives.
        after(*this, 0.5, [this] { scrollTo(modifiersSection, 1); });
        after(*this, 1.5, [] { tutorials().onPlayerAction(); });
    }

    void initCustomWidgets() {
        slider_ = dynamic_cast<SliderWithMoveLimiter*>(findPart("slider"));
        // The page is taken just when the slider was found, so a page_ that is set means that
        // slider_ is set as well.
        page_ = slider_ ? dynamic_cast<VerticalContentReplacementScrollview*>(findPart("scroll_panel")) : nullptr;
        if (!page_) return;
        page_->setScrollBarEnabled(false);
        page_->setSlider(slider_);
        page_->setListener(this);
        page_->setUpperShadow(findPart("upper_shadow"));
        page_->setBottomShadow(findPart("bottom_shadow"));
        page_->setupScrollWithPanelsSize();
        slider_->setScrollView(page_);

        Node* sections = NodeHelper::getChild("info_panel|111", page_);
        const float height = page_->getInnerContainerSize().height, range = height - page_->getContentSize().height;
        // A page no taller than its view has no way to scroll, and the percentages below would
        // divide by zero.
        if (!sections || range <= 0) return;
        for (const auto& section : sections->getChildren()) {
            const float top = page_->getInnerContainer()->convertToNodeSpace(sections->convertToWorldSpace({0, section->getBoundingBox().maxY()})).y;
            // Heights count from the bottom. With a page of 2000 and a view of 500 the range is
            // 1500, and a section whose top is at 1400 gets 600 / 1500, or 40 percent. One with
            // its top at 200 would get 120 and is held at 100, the end of the page.
            sectionPercents_[section->getName()] = std::clamp((height - top) / range * 100, 0.0f, 100.0f);
            // Goes over a copy of the list, because replacing a label adds and removes children of
            // the section.
            for (const auto& child : Children(section->getChildren()))
                if (auto* label = dynamic_cast<engine::Label*>(child.get())) replaceLabelByWideRichText(*label);
        }
    }

    void replaceLabelByWideRichText(engine::Label& label) {
        const auto text = WideRichText::create();
        text->setFontFace(label.getTrueTypeFont().file);
        text->setFontSize(label.getTrueTypeFont().size);
        text->setFontColor(WideRichText::stringWithColor3B(label.getColor()));
        text->setWrapMode(WideRichText::WRAP_PER_WORD);
        text->setAditionalKerning(getIntValueFromWndParams("kerning"));
        // The label's string is read as XML, so markup in it takes effect.
        text->initWithXML(label.getString());
        text->setSizeFromContent(false);
        text->setContentSize(label.getContentSize());
        text->setScale(label.getScale());
        text->setAnchorPoint(label.getAnchorPoint());
        text->setPosition(label.getPosition());
        text->setCascadeOpacity(true);
        label.getParent()->addChild(text, 10);
        // Last, since everything above is still read from the label, its parent included.
        label.removeFromParent();
    }

    // To the top, where there is no such section.
    void scrollTo(const std::string& section, float seconds) {
        if (!page_) return;
        const float percent = sectionPercents_.contains(section) ? sectionPercents_.at(section) : 0;
        page_->setAsScrollMaster(true);
        page_->scrollToPercentVertical(percent, seconds, true);
        if (seconds == 0) slider_->setOffsetPercent(percent);
    }

    void onScrollViewInnerContainerMoved(float innerHeight, float viewHeight, float y) override {
        // Just the player's own scrolling in an opened window may complete the tutorial, and just
        // once; the guided glide does not count.
        if (!checkState(WS_OPENED) || tutorials().isTutorialCompleted(infoTutorial) || isTutorialRunning(infoTutorial)) return;
        const float percent = VerticalContentReplacementScrollview::getSliderPercent(innerHeight, viewHeight, y);
        // With the modifiers at 40 percent, 39 does nothing and 40 completes the tutorial. A
        // position at the very top never counts, even if the section begins there.
        if (!sectionPercents_.contains(modifiersSection) || percent <= 0 || percent < sectionPercents_.at(modifiersSection)) return;
        tutorials().setTutorialCompleted(infoTutorial, true);
        if (hud()) hud()->unlockGuiElements();
    }

    void setControlsTouchable(bool touchable) {
        for (const char* name : {"scroll_panel", "slider", "blackout", "btn_close", "complete_btn"}) setTouchable(findPart(name), touchable);
    }

    void onTutorialRemoved(const std::string& id) override {
        if (id == infoTutorial) setControlsTouchable(true);
    }

    void onWidgetClickDown(engine::Widget* widget) override {
        BaseWindow::onWidgetClickDown(widget);
        if (widget->getName() == "complete_btn" || widget->getName() == "btn_close") playSpecSound(SSG_GUI, "GUI_TAP");
    }

    // During the tutorial the back button is swallowed, so the window cannot be left halfway.
    bool handleBackButtonReleaseEvent() override { return isTutorialRunning(infoTutorial) || BaseWindow::handleBackButtonReleaseEvent(); }

    VerticalContentReplacementScrollview* page_ = nullptr;
    SliderWithMoveLimiter* slider_ = nullptr;
    std::map<std::string, float> sectionPercents_; // at which each has its top at the top
};

const WindowClass<MemInfoWindow> memInfoClass{"WND_MEM_INFO"};

} // namespace
