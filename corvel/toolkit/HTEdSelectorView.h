#pragma once

#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

#include <map>

class HTEdSelectorView;
namespace engine {
class DrawNode;
}

class HTEdSelectorViewListener {
public:
    virtual ~HTEdSelectorViewListener() = default;
    virtual void onHTEdSelectorViewSelect(HTEdSelectorView* view, const std::string& id) = 0;
    virtual void onHTEdSelectorViewDoubleSelect(HTEdSelectorView* view, const std::string& id) = 0;
    virtual void onHTEdSelectorViewDeselect(HTEdSelectorView* view, const std::string& id) = 0;
};

// The tools' list: short texts, each its own id, of which a tap selects one or several. Ids needn't be unique.
class HTEdSelectorView : public engine::ScrollView {
public:
    using Element = engine::Text;
    using Elements = std::vector<Element*>;

    bool init() override;
    void setHTEdSelectorViewListener(HTEdSelectorViewListener* listener) { selectorListener_ = listener; }

    // --- Elements. Of two with one id the first is deleted, and the last is found.
    Element* addElement(const std::string& id, bool update);
    // Ends the single selection, whichever element that is.
    void delElement(const std::string& id);
    void clearElements();
    Element* getElement(const std::string& id) const;
    bool isElementExists(const std::string& id) const { return getElement(id); }
    const Elements& getFullElementsVec() const { return fullElements_; }
    std::vector<std::string> getElementsIDs() const { return idsOf(fullElements_); }
    // Those before the element and those after it; ids are appended.
    void fillSplittedSubVec(const Element* element, Elements& before, Elements& after) const;
    void fillSplittedSubVec(const Element* element, std::vector<std::string>& before, std::vector<std::string>& after) const;

    // --- Layout, from the bottom up unless told otherwise
    void setElementsFontSize(float size);
    float getElementsFontSize() const { return elementsFontSize_; }
    void setElementsOffsetX(float offset);
    void setIsFillFromTop(bool fromTop);
    void updateElementsPos();

    // --- Colours
    engine::Color3 getElementColor(const Element* element) const;
    void setElementColor(const engine::Color3& color);
    void setCustomElementColor(Element* element, const engine::Color3& color);
    void setElementSelColor(const engine::Color3& color);
    const engine::Color3& getElementSelColor() const { return elementSelColor_; }

    // --- What a tap does
    void setIsSwallowTouches(bool swallow);
    void setTouchSelectEnabled(bool enabled) { touchSelectEnabled_ = enabled; }
    void setMultiSelect(bool multi);
    void setIsSingleDeselectEnabled(bool enabled) { singleDeselectEnabled_ = enabled; }
    void setIsDoubleSelectEnabled(bool enabled) { doubleSelectEnabled_ = enabled; }

    // --- The selection
    // As by a tap.
    void selectElement(Element* element);
    void selectElement(const std::string& id, bool notify);
    // Of several selected, the listener always hears.
    void deselectElement(const std::string& id, bool notify);
    void clearSelection();
    Element* getSelectedElement() const { return selectedElement_; }
    std::string getSelectedElementID() const { return selectedElement_ ? selectedElement_->getName() : ""; }
    std::vector<std::string> getMultiSelectedElementsIds() const { return idsOf(multiSelected_); }
    bool isElementSelected(const Element* element) const;
    bool isElementSelected(const std::string& id) const;
    void updateElementSelection();

protected:
    virtual void onElementTouch(Element& element, engine::TouchPhase phase);

private:
    static std::vector<std::string> idsOf(const Elements& elements);
    void tell(void (HTEdSelectorViewListener::*heard)(HTEdSelectorView*, const std::string&), std::string id);

    HTEdSelectorViewListener* selectorListener_ = nullptr;
    Elements fullElements_, multiSelected_; // children
    Element* selectedElement_ = nullptr;
    engine::DrawNode* highlightNode_ = nullptr;
    std::map<const Element*, engine::Color3> customColors_;
    engine::Color3 elementColor_, elementSelColor_{255, 255, 0};
    float elementsFontSize_ = 0, elementsOffsetX_ = 0;
    bool multiSelect_ = false, touchSelectEnabled_ = true, singleDeselectEnabled_ = false, doubleSelectEnabled_ = false, fillFromTop_ = false;
};
