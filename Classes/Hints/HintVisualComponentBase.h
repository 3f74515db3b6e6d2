#pragma once

#include "engine/core/RefCounted.h"

#include <string>
#include <vector>

enum eHintComponentType {
    HINT_COMP_NONE, HINT_COMP_ZONE, HINT_COMP_HIGHLIGHT_ITEM, HINT_COMP_HIGHLIGHT_PHONE_BTN, HINT_COMP_CIRCLE_TAIL, HINT_COMP_ZOOM_OUT,
    HINT_COMP_TELEPORT_HIGHLIGHT, HINT_COMP_SCENE_ALIGNMENT, HINT_COMP_CLOSE_OPENED_CU, HINT_COMP_SCROLL_INVENTORY,
};

// One thing that a hint shows or does.
class HintVisualComponentBase : public engine::RefCounted {
public:
    eHintComponentType getType() const { return type_; }
    void setName(const std::string& name) { name_ = name; }
    const std::string& getName() const { return name_; }

protected:
    explicit HintVisualComponentBase(eHintComponentType type) : type_(type) {}

private:
    eHintComponentType type_;
    std::string name_;
};

using HintComponents = std::vector<engine::RefPtr<HintVisualComponentBase>>;
