/*
 * Writes an amount into a badge and swaps in the zero label when there is nothing to count. attach
 * has to find the labels first; without them show still answers the text.
 */
#include "Classes/Hud/Buttons/CountBadge.h"

#include "Classes/Gui/NodeHelper.h"
#include "engine/text/Label.h"

void CountBadge::attach(engine::Node* holder) {
    count_ = NodeHelper::getChild<engine::Label>("lbl_hint_count", holder);
    zero_ = NodeHelper::getChild("lbl_hint_zero", holder);
}

// The cast holds because attach looks this node up as a Label.
engine::Label* CountBadge::getLabel() const { return static_cast<engine::Label*>(count_.get()); }

std::string CountBadge::textOf(int count) {
    constexpr int cap = 99;
    // 99 stays "99", and 100 becomes "99+".
    return count > cap ? std::to_string(cap) + "+" : std::to_string(count);
}

std::string CountBadge::show(int count) const {
    if (count_) getLabel()->setString(textOf(count));
    // With no zero label to take its place, the count stays visible and reads "0".
    if (count_ && zero_) {
        count_->setVisible(count > 0);
        zero_->setVisible(count <= 0);
    }
    return textOf(count);
}
