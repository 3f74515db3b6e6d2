/*
 * Shows a window over the whole design area in which one of many strings is searched for, picked
 * and confirmed. Entry buttons and the window's own buttons report to the same onButtonClick and
 * are told apart by id alone. Clicking an entry only marks it and remembers it in chosenId_;
 * "Select" then hands it to the listeners, and both "Select" and "Close" end the window. Any
 * change of the search text rebuilds the list and drops the pick.
 */
#include "corvel/toolkit/HTEdWndSelect.h"

#include "corvel/toolkit/HTEdPanel.h"
#include "corvel/toolkit/HTEditHelper.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/DrawNode.h"
#include "engine/scene/Stage.h"

#include <algorithm>

using engine::RefPtr;
using engine::Size;

RefPtr<HTEdWndSelect> HTEdWndSelect::create(const std::vector<std::string>& entries, const std::string& title, const std::string& kind) {
    const auto window = RefPtr<HTEdWndSelect>::adopt(new HTEdWndSelect);
    // Size and texts must be set before init: the shade and the panel are measured by the one, and
    // buildPanel writes the others.
    window->setContentSize(HTEditHelper::designSize());
    window->setTexts(title, kind);
    window->init(entries);
    return window;
}

void HTEdWndSelect::setTexts(const std::string& title, const std::string& kind) {
    title_ = title;
    kindText_ = kind;
}

// Entries named like the window's own buttons are left out, as onButtonClick would take those
// buttons for entries. Duplicates are looked up in the list being filled, so "A", "Close", "A",
// "B" leaves "A", "B".
void HTEdWndSelect::init(const std::vector<std::string>& entries) {
    // An id is one button's only.
    for (const std::string& entry : entries)
        if (entry != "Select" && entry != "Close" && !isInElementsVec(entry)) entries_.push_back(entry);

    const auto shade = engine::DrawNode::create(2);
    shade->drawSolidRect({}, getContentSize().toVec(), {0, 0, 0, 0.7f});
    addChild(shade);
    const auto touches = engine::TouchListener::create();
    touches->setSwallowing(true);
    // Claiming each touch, together with swallowing, keeps it from what lies beneath the window.
    touches->onBegan = [](engine::Touch&, engine::Event&) { return true; };
    engine::Stage::get().events().add(touches, *this);

    buildPanel();
    // Needs the list, the highlight and the "Select" button, so it comes after buildPanel.
    updateListWithFilter("");
}

void HTEdWndSelect::buildPanel() {
    // A design size of 1400 by 1000 gives a panel of 400 by 800, placed at 500, 100 to be centred.
    const Size size(getContentSize().width / 3.5f, getContentSize().height * 0.8f);
    const auto panel = HTEdPanel::create("select", this, size);
    panel->setPosition((getContentSize().toVec() - size.toVec()) / 2);
    panel->setGridSize(5, 50);
    addChild(panel, 1);
    panel_ = panel.get();

    panel->createLabel(title_, 25);
    panel->setLabelPos(title_, {2, 48});
    // Only the shown text gets the kind added; the id stays "Select", which onButtonClick
    // compares.
    panel->createButton("Select", 30)->setString("Select " + kindText_);
    panel->setButtonPos("Select", {2, 2});
    panel->createButton("Close", 16);
    panel->setButtonPos("Close", {4, 1});

    HTEdTextEdit* search = panel->createTextEdit("search_filter", "Arial", 18);
    search->setFilter(HTEdTextEdit::EF_UPPER_CASE);
    search->setPlaceholder("Search Filter");
    search->setPlaceholderColor({255, 255, 255, 125});
    search->updateDebugDraw();
    panel->setElementPos(search, {2, 44});

    // Its order of 1 is below the buttons' 3, so the highlight is drawn behind their texts.
    const auto highlight = engine::DrawNode::create(2);
    panel->createScrollView("view", {size.width * 0.85f, size.height * 0.75f})->addChild(highlight, 1);
    panel->setScrollViewPos("view", {2, 23});
    highlight_ = highlight.get();
}

bool HTEdWndSelect::isInElementsVec(const std::string& id) const { return std::ranges::count(entries_, id) > 0; }

void HTEdWndSelect::updateListWithFilter(const std::string& filter) {
    engine::ScrollView* list = panel_->getScrollView("view");
    float height = 0;
    for (const std::string& entry : entries_) {
        // Buttons go even if their entry matches again, since positions depend on which others are
        // shown. On the first call there are none yet, so clearButton has to bear an unknown id.
        panel_->clearButton(entry);
        if (entry.find(filter) == std::string::npos) continue;
        engine::Text* button = panel_->createButton(entry, 17, list);
        button->setLocalZ(3);
        button->setColor({255, 255, 0});
        // Buttons are placed by their centres and stacked upwards from 0: two of height 20 sit at
        // 10 and 30, and the container becomes 40 high. An empty filter matches every entry.
        button->setPosition(button->getContentSize().toVec() / 2 + engine::Vec2(0, height));
        height += button->getContentSize().height;
    }
    list->setInnerContainerSize({list->getContentSize().width, height});
    // The picked button may be gone or moved, so the mark, the id and the green of "Select" are
    // taken back together.
    highlight_->clear();
    chosenId_.clear();
    panel_->getButton("Select")->setColor(HTEditHelper::grey);
}

void HTEdWndSelect::onButtonClick(ID id, ID, engine::Text* button) {
    // Listeners may drop their references, and removeFromParent may drop the last one; this keeps
    // the window until the return.
    const RefPtr<Node> alive(this);
    if (isInElementsVec(id)) return pick(*button);
    if (id == "Select" && chosenId_.empty()) return;
    // The pick is copied, so a listener that refilters the list, and so clears chosenId_, doesn't
    // change what the next one hears.
    selectListeners_.each([this, &id, chosen = chosenId_](HTEdWndSelectListener& listener) {
        if (id == "Select") listener.onHTEdWndSelectElementSelected(this, chosen);
        else listener.onHTEdWndSelectClosed(this);
    });
    removeFromParent();
}

void HTEdWndSelect::pick(const engine::Text& button) {
    const engine::Rect box = button.getBoundingBox();
    highlight_->clear();
    highlight_->drawSolidRect(box.origin, {box.maxX(), box.maxY()}, {1, 1, 0, 0.2f});
    highlight_->drawRect(box.origin, {box.maxX(), box.maxY()}, {1, 1, 0, 0.5f});
    chosenId_ = button.getName();
    panel_->getButton("Select")->setColor({0, 255, 0});
    // Told last, when the highlight, chosenId_ and the button's colour already agree.
    selectListeners_.each([&](HTEdWndSelectListener& listener) { listener.onHTEdWndSelectElementPicked(this, button.getName()); });
}
