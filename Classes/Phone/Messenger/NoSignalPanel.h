#pragma once

#include "Classes/Phone/PhoneViews.h"

// The note in a list that says there is no signal. It appears, and later flashes whenever the player tries again.
class NoSignalPanel {
public:
    // Null for none.
    void set(engine::Node* node, bool animated) {
        node_ = node;
        if (node) node->setVisible(true);
        if (animated) phone::playTrack(node, "first_show");
    }

    void indicate() {
        if (node_ && node_->getNumberOfRunningActions() == 0) phone::playTrack(node_.get(), "indicate");
    }

private:
    engine::WeakPtr<engine::Node> node_;
};
