#pragma once

#include "engine/core/RefCounted.h"

#include <string>

namespace engine {
class Label;
class Node;
} // namespace engine

// The amount in the corner of a button: "lbl_hint_count", and "lbl_hint_zero" in its place while there is nothing.
class CountBadge {
public:
    // The node that holds the two; may be null.
    void attach(engine::Node* holder);
    engine::Label* getLabel() const;

    // "99+" above that.
    static std::string textOf(int count);
    // Answers the text.
    std::string show(int count) const;

private:
    engine::WeakPtr<engine::Node> count_, zero_;
};
