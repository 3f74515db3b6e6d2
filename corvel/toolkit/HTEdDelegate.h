/*
 * Declares the calls through which the widgets of a panel report to the tool that owns their
 * meaning. The bodies are empty, so a delegate overrides just those it needs. Ids come as
 * references, and a delegate that wants to keep one must copy the string.
 */
#pragma once

#include <string>

// Names are enough for the pointers and references below; an override that uses a widget must
// include that widget's header.
class HTEdDADSelectorView;
class HTEdDropBox;
class HTEdSelectorView;
class HTEdTextEdit;
namespace engine {
class Button;
class CheckBox;
class Text;
struct Vec2;
} // namespace engine

// Hears from the widgets of a tool panel. Each call names the widget and the panel first.
class HTEdDelegate {
public:
    using ID = const std::string&;

    virtual ~HTEdDelegate() = default;

    // Mark overrides as such: with a slip in the signature, the empty body here would be called
    // instead, without a word.
    virtual void onButtonClick(ID id, ID panel, engine::Text* button) {}
    virtual void onVisButtonClick(ID id, ID panel, engine::Button* button) {}
    virtual void onCheckBoxClick(ID id, ID panel, engine::CheckBox* box, bool selected) {}

    virtual void onEditClick(ID id, ID panel, HTEdTextEdit* field) {}
    virtual void onEditUpdateText(ID id, ID panel, HTEdTextEdit* field, const std::string& text) {}
    virtual void onEditAttached(ID id, ID panel, HTEdTextEdit* field) {}
    virtual void onEditDetached(ID id, ID panel, HTEdTextEdit* field) {}
    // FilterPanel takes this one as the sign to apply its filter.
    virtual void onEditDetachedByEnter(ID id, ID panel, HTEdTextEdit* field) {}

    virtual void onSelectorViewSelect(ID id, ID panel, HTEdSelectorView* view, ID entry) {}
    virtual void onSelectorViewDoubleSelect(ID id, ID panel, HTEdSelectorView* view, ID entry) {}
    virtual void onSelectorViewDeselect(ID id, ID panel, HTEdSelectorView* view, ID entry) {}

    // HTEdDADSelectorView reports a drop to its listener only over a zone; its destroy report also
    // comes with an empty zone, when the drag ends elsewhere.
    virtual void onDADSelectorViewDropElement(ID id, ID panel, HTEdDADSelectorView* view, ID entry, const engine::Vec2& position, ID zone) {}
    virtual void onDADSelectorViewCreateDropElement(ID id, ID panel, HTEdDADSelectorView* view, ID entry, engine::Text* dropObject,
                                                    const engine::Vec2& position, ID zone) {}
    virtual void onDADSelectorViewDragDropElement(ID id, ID panel, HTEdDADSelectorView* view, ID entry, engine::Text* dropObject,
                                                  const engine::Vec2& position, ID zone) {}
    virtual void onDADSelectorViewDestroyDropElement(ID id, ID panel, HTEdDADSelectorView* view, ID entry, engine::Text* dropObject,
                                                     const engine::Vec2& position, ID zone) {}

    // In HTEdDropBox a pick is reported before the closing, and picking the element that is
    // already on top reports the closing alone.
    virtual void onDropBoxSelectElement(ID id, ID panel, HTEdDropBox* box, const std::string& element) {}
    virtual void onDropBoxBeforeOpened(ID id, ID panel, HTEdDropBox* box) {}
    virtual void onDropBoxOpened(ID id, ID panel, HTEdDropBox* box) {}
    virtual void onDropBoxClosed(ID id, ID panel, HTEdDropBox* box) {}
};
