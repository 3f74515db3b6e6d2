/*
 * A node that makes tool widgets, finds them again by type and id, and gathers their events for
 * one delegate. Subclasses build their widgets in onInit, which init calls last, when id, delegate
 * and base are ready. The layout policy and the grid size are shared by the methods that place
 * widgets and are read at the moment of placing, so they have to be set before it. The listener
 * bases are private, so it is the panel itself that signs up with its widgets.
 */
#pragma once

#include "corvel/toolkit/HTEdDADSelectorView.h"
#include "corvel/toolkit/HTEdDelegate.h"
#include "corvel/toolkit/HTEdDropBox.h"
#include "corvel/toolkit/HTEdTextEdit.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"

#include <typeindex>

// LP_ABSOLUTE takes a position as it stands, LP_GRID as a column and a row. Under LP_ABSOLUTE
// getPosFromGrid finds no cell and gives 0, 0.
enum eHTEdLayoutPolicy : int { LP_ABSOLUTE, LP_GRID };

// A panel of the developer tools. It makes its widgets by name, places them on a grid, and tells one delegate of all that they report.
// What is touched on it doesn't reach what lies below. Font sizes are those for a design width of 1200.
class HTEdPanel : public engine::Node,
                  private HTEdTextEditListener,
                  private HTEdSelectorViewListener,
                  private HTEdDADSelectorViewListener,
                  private HTEdDropBoxListener {
public:
    using ID = const std::string&;

    // Null if init fails. The delegate may be null; events are then dropped.
    static engine::RefPtr<HTEdPanel> create(ID id, HTEdDelegate* delegate, const engine::Size& size);
    using Node::init;
    // Once it has its size.
    virtual bool init(ID id, HTEdDelegate* delegate);
    // The delegate gets it as the second argument with each event, which tells apart panels whose
    // widgets have the same names.
    const std::string& getPanelID() const { return panelId_; }

    // Clamped, the fill lets a little shine through.
    virtual void redrawBase(bool, engine::Color4F fill, const engine::Color4F& outline, bool clamp);
    // Null until init. What is drawn here lasts until the next redrawBase, which clears the node.
    engine::DrawNode* getDrawNode() const { return drawNode_; }
    // Read when a touch begins, so a change counts from the next touch on. Off, the panel refuses
    // touches and leaves them to what lies below.
    void setIsLockTouches(bool lock) { lockTouches_ = lock; }
    // Needs the listener that init makes. Off, the panel still claims its touches but no longer
    // keeps them from what lies below.
    void setSwallowTouches(bool swallow) { touchListener_->setSwallowing(swallow); }

    // --- Placing. On the grid a position is a column and a row, from the bottom left.
    void setGridSize(const engine::Size& size);
    // Widgets already placed keep their positions; the new counts serve the next placing.
    void setGridSize(int columns, int rows);
    engine::Size getGridSize() const;
    // Moves nothing by itself; later placing follows it.
    void setLayoutPolicy(eHTEdLayoutPolicy policy) { layoutPolicy_ = policy; }
    bool checkLayoutPolicy(eHTEdLayoutPolicy policy) const { return layoutPolicy_ == policy; }
    void setElementPos(engine::Node* element, const engine::Vec2& position);
    // The cell's middle; 0, 0 where there is no such cell.
    engine::Vec2 getPosFromGrid(const engine::Vec2& cell) const { return middleOf(cell).value_or(engine::Vec2()); }
    engine::Vec2 getPosFromGrid(float x, float y) const { return getPosFromGrid({x, y}); }

    // --- Widgets. Each replaces the one of its kind and id. Texts show their id; pictures are frames of a loaded pack.
    engine::Label* createLabel(ID id, float fontSize, engine::Node* parent = nullptr);
    // A given parent holds the widget in place of the panel, yet the panel still finds it by id
    // and reports its clicks.
    engine::Text* createButton(ID id, float fontSize, engine::Node* parent = nullptr);
    // Null if the button can't be made. Its clicks go to onVisButtonClick, apart from those of
    // text buttons.
    engine::Button* createVisButton(ID id, const engine::Size& size, const std::string& frame, engine::Node* parent = nullptr);
    // Null if either frame name is empty.
    engine::CheckBox* createCheckBox(ID id, const std::string& backgroundFrame, const std::string& checkFrame);
    engine::ScrollView* createScrollView(ID id, const engine::Size& size);
    HTEdSelectorView* createSelectorView(ID id, const engine::Size& size);
    HTEdDADSelectorView* createDADSelectorView(ID id, const engine::Size& size);
    HTEdDropBox* createDropBox(ID id, const std::string& fontName, float fontSize, const engine::Size& size);
    HTEdTextEdit* createTextEdit(ID id, const std::string& fontName, float fontSize);
    // A plain HTEdPanel, whose onInit makes nothing, so the caller fills it through the returned
    // pointer.
    HTEdPanel* createPanel(ID id, const engine::Size& size);

    // The getters give null for an unknown id and for a widget that went with its parent. The kind
    // has to match exactly: a view from createDADSelectorView isn't found by getSelectorView.
    engine::Label* getLabel(ID id) const { return get<engine::Label>(id); }
    engine::Text* getButton(ID id) const { return get<engine::Text>(id); }
    engine::Button* getVisButton(ID id) const { return get<engine::Button>(id); }
    engine::CheckBox* getCheckBox(ID id) const { return get<engine::CheckBox>(id); }
    engine::ScrollView* getScrollView(ID id) const { return get<engine::ScrollView>(id); }
    HTEdSelectorView* getSelectorView(ID id) const { return get<HTEdSelectorView>(id); }
    HTEdDADSelectorView* getDADSelectorView(ID id) const { return get<HTEdDADSelectorView>(id); }
    HTEdDropBox* getDropBox(ID id) const { return get<HTEdDropBox>(id); }
    HTEdTextEdit* getTextEdit(ID id) const { return get<HTEdTextEdit>(id); }
    HTEdPanel* getPanel(ID id) const { return get<HTEdPanel>(id); }

    // An id without a widget does nothing, since clear passes over null. Pointers kept from an
    // earlier create or get may dangle afterwards.
    void clearLabel(ID id) { clear(getLabel(id)); }
    void clearButton(ID id) { clear(getButton(id)); }
    void clearVisButton(ID id) { clear(getVisButton(id)); }
    void clearCheckBox(ID id) { clear(getCheckBox(id)); }
    void clearScrollView(ID id) { clear(getScrollView(id)); }
    void clearSelectorView(ID id) { clear(getSelectorView(id)); }
    void clearDADSelectorView(ID id) { clear(getDADSelectorView(id)); }
    void clearDropBox(ID id) { clear(getDropBox(id)); }
    void clearTextEdit(ID id) { clear(getTextEdit(id)); }
    void clearPanel(ID id) { clear(getPanel(id)); }
    // Text buttons alone; those from createVisButton stay.
    void clearAllButtons();

    // These look the widget up by id and hand it to setElementPos, so the position is a point or a
    // cell by the policy of the moment.
    void setLabelPos(ID id, const engine::Vec2& position) { setElementPos(getLabel(id), position); }
    void setButtonPos(ID id, const engine::Vec2& position) { setElementPos(getButton(id), position); }
    void setVisButtonPos(ID id, const engine::Vec2& position) { setElementPos(getVisButton(id), position); }
    void setCheckBoxPos(ID id, const engine::Vec2& position) { setElementPos(getCheckBox(id), position); }
    void setScrollViewPos(ID id, const engine::Vec2& position) { setElementPos(getScrollView(id), position); }
    void setSelectorViewPos(ID id, const engine::Vec2& position) { setElementPos(getSelectorView(id), position); }
    void setDADSelectorViewPos(ID id, const engine::Vec2& position) { setElementPos(getDADSelectorView(id), position); }
    void setDropBoxPos(ID id, const engine::Vec2& position) { setElementPos(getDropBox(id), position); }
    void setTextEditPos(ID id, const engine::Vec2& position) { setElementPos(getTextEdit(id), position); }
    void setPanelPos(ID id, const engine::Vec2& position) { setElementPos(getPanel(id), position); }

protected:
    // Where a tool builds its widgets.
    virtual void onInit() {}
    // True claims the touch. An override that still wants the bounds check and lockTouches_ has to
    // call this version.
    virtual bool onTouchBegan(engine::Touch& touch, engine::Event& event);
    virtual void onTouchMoved(engine::Touch& touch, engine::Event& event) {}
    virtual void onTouchEnded(engine::Touch& touch, engine::Event& event) {}
    virtual void onTouchCancelled(engine::Touch& touch, engine::Event& event) {}

private:
    using Position = const engine::Vec2&;

    // The cast holds because add files a widget under the type it was created as. The weak pointer
    // gives null once the widget is gone.
    template <class Widget> Widget* get(ID id) const {
        const auto found = elements_.find({typeid(Widget), id});
        return found == elements_.end() ? nullptr : static_cast<Widget*>(found->second.get());
    }
    // add, addList and forward have their bodies in HTEdPanel.cpp, so new uses of them belong
    // there too.
    template <class Widget> Widget* add(ID id, const engine::RefPtr<Widget>& widget, engine::Node* parent = nullptr);
    template <class List> List* addList(ID id, const engine::Size& size);
    void clear(engine::Node* element);
    std::optional<engine::Vec2> middleOf(const engine::Vec2& cell) const;

    // Parameters are deduced from the delegate's method, Arguments from the call. Where the method
    // takes a const std::string& and the call deduces std::string, one shared pack wouldn't
    // compile.
    template <class Widget, class... Parameters, class... Arguments>
    void forward(void (HTEdDelegate::*heard)(ID, ID, Widget*, Parameters...), Widget* widget, const Arguments&... arguments);
    void listenToButton(engine::Widget& button);
    void onButtonTouch(engine::Widget& button, engine::TouchPhase phase);

    void onHTEdTextEditTouch(HTEdTextEdit* field) override;
    void onHTEdTextEditUpdateText(HTEdTextEdit* field, const std::string& text) override;
    void onHTEdTextEditAttached(HTEdTextEdit* field) override;
    void onHTEdTextEditDetached(HTEdTextEdit* field) override;
    void onHTEdTextEditDetachedByEnter(HTEdTextEdit* field) override;
    void onHTEdSelectorViewSelect(HTEdSelectorView* view, ID entry) override;
    void onHTEdSelectorViewDoubleSelect(HTEdSelectorView* view, ID entry) override;
    void onHTEdSelectorViewDeselect(HTEdSelectorView* view, ID entry) override;
    void onHTEdDADSelectorViewDropElement(HTEdDADSelectorView* view, ID entry, Position position, ID zone) override;
    void onHTEdDADSelectorViewCreateDropElement(HTEdDADSelectorView* view, ID entry, engine::Text* copy, Position position, ID zone) override;
    void onHTEdDADSelectorViewDragDropElement(HTEdDADSelectorView* view, ID entry, engine::Text* copy, Position position, ID zone) override;
    void onHTEdDADSelectorViewDestroyDropElement(HTEdDADSelectorView* view, ID entry, engine::Text* copy, Position position, ID zone) override;
    void onHTEdDropBoxSelectElement(HTEdDropBox* box, const std::string& element) override;
    void onHTEdDropBoxBeforeOpened(HTEdDropBox* box) override;
    void onHTEdDropBoxOpened(HTEdDropBox* box) override;
    void onHTEdDropBoxClosed(HTEdDropBox* box) override;

    // Not owned. It has to stay valid for as long as the panel can still report something.
    HTEdDelegate* delegate_ = nullptr;
    std::string panelId_;
    engine::DrawNode* drawNode_ = nullptr; // a child
    engine::RefPtr<engine::TouchListener> touchListener_;
    // By kind and id. Some have other parents, and may go with them.
    std::map<std::pair<std::type_index, std::string>, engine::WeakPtr<engine::Node>> elements_;
    eHTEdLayoutPolicy layoutPolicy_ = LP_GRID;
    // On a panel of 600 by 400 this default grid has cells of 60 by 40.
    int columns_ = 10, rows_ = 10;
    bool lockTouches_ = true;
};
