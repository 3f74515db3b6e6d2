#pragma once

#include "Classes/Hints/HighlightElementComp.h"

// Circles an item in the inventory bar.
class HighlightInvItemComp : public HighlightElementComp {
public:
    static engine::RefPtr<HighlightInvItemComp> create(const std::string& itemID = {});
    static std::string nameFor(const std::string& itemID) { return itemID + "_HINT"; }

    void setHighlightingItenID(const std::string& itemID);
    Ptr doVisualPreparation() override;

private:
    HighlightInvItemComp() : HighlightElementComp(HINT_COMP_HIGHLIGHT_ITEM) {}

    engine::Vec2 getElementWorldPos() const override;
    void onStartExecuting() override;

    std::string itemID_;
    bool held_ = false;
};
