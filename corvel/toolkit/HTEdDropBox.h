#pragma once

#include "engine/ui/Layout.h"

#include <map>

class HTEdDropBox;
namespace engine {
class ClippingRectangleNode;
class DrawNode;
class Label;
class ScrollView;
} // namespace engine

class HTEdDropBoxListener {
public:
    virtual ~HTEdDropBoxListener() = default;
    virtual void onHTEdDropBoxSelectElement(HTEdDropBox* box, const std::string& element) = 0;
    virtual void onHTEdDropBoxBeforeOpened(HTEdDropBox* box) {}
    virtual void onHTEdDropBoxOpened(HTEdDropBox* box) {}
    virtual void onHTEdDropBoxClosed(HTEdDropBox* box) {}
};

// The tools' drop-down list. The box shows its top element; a tap opens all of them over the scene, and the next tap closes them.
// The list is built at each opening, so changes show from the next one on.
class HTEdDropBox : public engine::Layout {
public:
    static engine::RefPtr<HTEdDropBox> create(const engine::Size& size, const std::string& fontName, int fontSize);
    bool init() override;

    void addHTEdDropBoxListener(HTEdDropBoxListener* listener) { boxListeners_.add(listener); }
    void delHTEdDropBoxListener(HTEdDropBoxListener* listener) { boxListeners_.remove(listener); }

    // --- Elements. The first that is added becomes the top one.
    void addElement(const std::string& element);
    // Appends.
    void setElementsList(const std::vector<std::string>& elements, bool unique, bool sort);
    void clearElements();
    const std::vector<std::string>& getAllElements() const { return elements_; }
    void setTopElement(const std::string& element, bool notify);
    const std::string& getTopElement() const { return topElement_; }

    // --- The look
    void setFontName(const std::string& name) { fontName_ = name; }
    void setFontSize(float size) { fontSize_ = size; }
    void setElementsColor(const engine::Color3& color);
    void setElementsColorMap(const std::map<std::string, engine::Color3>& colors);
    engine::Color3 getElementColor(const std::string& element) const;
    void setContentSize(const engine::Size& size) override;

    // --- The list
    void setIsTouchEnabled(bool enabled) { setTouchEnabled(enabled); }
    // Upwards.
    void setIsTopDropEnabled(bool enabled) { isTopDropEnabled_ = enabled; }
    // More are scrolled to; a negative count shows all.
    void setVisibleElementsCount(int count) { visibleElementsCount_ = count; }
    // As wide as its widest element, and kept inside the screen's right edge.
    void setExtendableEnable(bool enabled) { extendable_ = enabled; }
    void openDropBox();
    void closeDropBox();

    void onExit() override;

private:
    engine::RefPtr<engine::ScrollView> createList();
    engine::Vec2 cornerOfList(const engine::Size& size) const;
    void onDropElementTouch(const std::string& element);
    void drawBorder();

    engine::ListenerList<HTEdDropBoxListener> boxListeners_;
    engine::ClippingRectangleNode* clippingNode_ = nullptr; // these three are children
    engine::DrawNode* borderNode_ = nullptr;
    engine::Label* topLabel_ = nullptr;
    engine::RefPtr<engine::Layout> cover_; // over the whole scene while the list is open
    std::vector<std::string> elements_;
    std::string topElement_, fontName_ = "Helvetica";
    std::map<std::string, engine::Color3> elementsColorMap_;
    engine::Color3 elementsColor_;
    float fontSize_ = 16;
    int visibleElementsCount_ = -1;
    bool isTopDropEnabled_ = false, extendable_ = false;
};
