#pragma once

#include "corvel/toolkit/HTEdPanel.h"

class FilterPanel;

class FilterPanelListener {
public:
    virtual ~FilterPanelListener() = default;
    virtual void onFilterPanelUpdateText(FilterPanel* panel, const std::string& text) = 0;
    // By the button or by Enter.
    virtual void onFilterPanelApply(FilterPanel* panel, const std::string& text) = 0;
};

// One row: a field for a filter of capitals and digits, and a button that applies it.
class FilterPanel : public HTEdPanel, private HTEdDelegate {
public:
    static engine::RefPtr<FilterPanel> create(const engine::Size& size);

    void setFilterPanelListener(FilterPanelListener* listener) { filterListener_ = listener; }
    // The listener hears of it as of typing.
    void setFilterString(const std::string& text);
    HTEdTextEdit* getTextEdit() const { return HTEdPanel::getTextEdit("TextEdit"); }

private:
    using ID = HTEdPanel::ID;

    void onInit() override;
    void adjustText() { shrinkToFit(getTextEdit(), 0.875f, 0.94f); }
    void adjustButton() { shrinkToFit(getButton("FILTER"), 0.125f, 0.97f); }
    void shrinkToFit(engine::Node* widget, float widthShare, float heightShare);
    void onTextChanged(const std::string& text);
    void apply();

    void onButtonClick(ID, ID, engine::Text*) override { apply(); }
    void onEditDetachedByEnter(ID, ID, HTEdTextEdit*) override { apply(); }
    void onEditUpdateText(ID, ID, HTEdTextEdit*, const std::string& text) override { onTextChanged(text); }

    FilterPanelListener* filterListener_ = nullptr;
};
