/*
 * Lays out a filter field and its button in a row of eight columns and passes what happens there
 * to one listener. Typing and setFilterString both lead to onTextChanged, which refits the field
 * before the listener hears the text; the button and Enter both lead to apply, which reads the
 * field at that moment.
 */
#include "corvel/toolkit/FilterPanel.h"

#include "corvel/game/BCommonHelper.h"

engine::RefPtr<FilterPanel> FilterPanel::create(const engine::Size& size) {
    const auto panel = engine::RefPtr<FilterPanel>::adopt(new FilterPanel);
    panel->setAnchorPoint({0.5f, 0.5f});
    panel->setContentSize(size);
    // The panel is its own delegate, so its widgets report back to its own overrides.
    return panel->init("FilterPanel", panel.get()) ? panel : nullptr;
}

void FilterPanel::onInit() {
    setGridSize(8, 1);
    redrawBase(true, {0.1f, 0.1f, 0.1f}, {}, true);

    HTEdTextEdit* field = createTextEdit("TextEdit", "Helvetica", 20);
    setElementPos(field, {0, 0});
    field->setPositionX(getContentSize().width * 0.01f);
    field->setAnchorPoint({0, 0.5f});
    field->setPlaceholder("Enter Filter String");
    field->setFilter(HTEdTextEdit::EF_UPPER_ALPHABETIC_DIGIT);
    field->setDebugColor({});
    field->setMaxLength(40);
    field->setMaxLengthEnabled(true);
    field->updateDebugDraw();

    engine::Text* button = createButton("FILTER", 20);
    setElementPos(button, {7, 0});
    button->setString("[F]");
    button->setColor({255, 255, 0});
    // The field may fill seven of the eight columns, 0.875 of the width, and the button the last
    // one: 700 and 100 on a panel 800 wide.
    adjustText();
    adjustButton();
}

void FilterPanel::shrinkToFit(Node* widget, float widthShare, float heightShare) {
    if (!widget) return;
    const engine::Size room(getContentSize().width * widthShare, getContentSize().height * heightShare);
    widget->setScale(BCommonHelper::getAdjustScaleToSizeProportionally(widget->getContentSize(), room, true));
}

void FilterPanel::setFilterString(const std::string& text) {
    HTEdTextEdit* field = getTextEdit();
    if (!field) return;
    field->setString(text);
    field->updateDebugDraw();
    onTextChanged(text);
}

void FilterPanel::onTextChanged(const std::string& text) {
    adjustText();
    if (filterListener_) filterListener_->onFilterPanelUpdateText(this, text);
}

void FilterPanel::apply() {
    if (filterListener_ && getTextEdit()) filterListener_->onFilterPanelApply(this, getTextEdit()->getString());
}
