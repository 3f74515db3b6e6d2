#pragma once

#include "corvel/view/adapters/CreationResource.h"
#include "corvel/view/adapters/Insets.h"
#include "corvel/view/adapters/NANode.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Widget.h"

// What the adapters of widgets share.

// Looks that their widget decides on by itself: its adapter neither shows nor stores them.
inline const ParamIdsByType ownLook{{NT_UI_WIDGET, {3, 4, 5}}};
inline const ParamIdsByType ownSize{{NT_NODE, {NP_CS_WIDTH, NP_CS_HEIGHT}}};

// The picture that an entry of a creation value names; none where there is no such resource.
engine::Picture getCreationPicture(const BValue& creation, const char* entry);

// Widgets take no fingers until their description says so.
inline engine::RefPtr<engine::Node> untouched(engine::RefPtr<engine::Widget> widget) {
    if (widget) widget->setTouchEnabled(false);
    return widget;
}
