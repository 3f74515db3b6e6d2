#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/UIAdaptiveView.h"
#include "Classes/Resources/SessionCreators.h"

// What lies over a comic and keeps to its page, or to the screen where that is narrower. The child "page_ref" is as large as a page.
class CSAdaptiveUI : public UIAdaptiveView {
public:
    engine::Size getAdaptiveSize() const override {
        const engine::Node* reference = getChildByName("page_ref");
        if (!reference) return {};
        const engine::Size page = reference->getContentSize() * reference->getScale();
        if (!GameDirector::getInstance().getAdaptiveScreenRatio()) return page;
        const engine::Size screen = GameDirector::getInstance().getSizeForAdaptiveUI();
        return page.width < screen.width ? page : screen;
    }
};

const SessionView<CSAdaptiveUI> csAdaptiveUI{ViewKey::RootCustomID, "CS_ADAPTIVE_UI"};
