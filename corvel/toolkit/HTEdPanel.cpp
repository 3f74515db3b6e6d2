/*
 * Draws a panel's base, claims the touches that begin on it, builds named widgets and passes their
 * events to one delegate. The create methods make a widget and hand it to add, which puts it under
 * its parent and files a weak pointer by type and id, after removing the widget that held that
 * place. Positions go through setElementPos, which reads them as points or as grid cells,
 * depending on the layout policy. Events come back through the private listener methods and
 * onButtonTouch into forward, which puts the widget's name and the panel's id in front.
 */
#include "corvel/toolkit/HTEdPanel.h"

#include "corvel/game/BCommonHelper.h"
#include "corvel/toolkit/HTEditHelper.h"
#include "engine/core/Log.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/DrawNode.h"
#include "engine/scene/Stage.h"

using engine::Picture;
using engine::RefPtr;
using engine::Size;
using engine::TouchPhase;
using engine::Vec2;

namespace {

constexpr engine::Color3 black{0, 0, 0};
constexpr float slack = 0.01f; // whole numbers come as floats, and may have fallen just short

// Adds the slack before the cast cuts off the fraction: 2.9999 becomes 3.0099 and gives 3, while
// 2.5 still gives 2.
int wholeNumber(float number) { return static_cast<int>(number + slack); }

} // namespace

RefPtr<HTEdPanel> HTEdPanel::create(ID id, HTEdDelegate* delegate, const Size& size) {
    const auto panel = RefPtr<HTEdPanel>::adopt(new HTEdPanel);
    // The size goes in before init: the base is drawn from it there, and an onInit that places
    // widgets on the grid divides it into cells.
    panel->setContentSize(size);
    return panel->init(id, delegate) ? panel : nullptr;
}

bool HTEdPanel::init(ID id, HTEdDelegate* delegate) {
    if (!Node::init()) return false;
    touchListener_ = engine::TouchListener::create();
    touchListener_->setSwallowing(true);
    // The lambdas call virtual methods, so a subclass handles touches by overriding them, without
    // a listener of its own.
    touchListener_->onBegan = [this](engine::Touch& touch, engine::Event& event) { return onTouchBegan(touch, event); };
    touchListener_->onMoved = [this](engine::Touch& touch, engine::Event& event) { onTouchMoved(touch, event); };
    touchListener_->onEnded = [this](engine::Touch& touch, engine::Event& event) { onTouchEnded(touch, event); };
    touchListener_->onCancelled = [this](engine::Touch& touch, engine::Event& event) { onTouchCancelled(touch, event); };
    engine::Stage::get().events().add(touchListener_, *this);

    const auto base = engine::DrawNode::create(2);
    addChild(base);
    drawNode_ = base.get();
    redrawBase(true, engine::Color4(HTEditHelper::grey), engine::Color4(black), true);
    // Id and delegate are set before onInit: createPanel hands delegate_ on to panels made there,
    // and forward sends panelId_ with each event.
    panelId_ = id;
    delegate_ = delegate;
    onInit();
    return true;
}

void HTEdPanel::redrawBase(bool, engine::Color4F fill, const engine::Color4F& outline, bool clamp) {
    if (!drawNode_) return;
    // The fill is the method's own copy, so the caller's colour stays as it is. An alpha of 1
    // comes down to 0.85; one of 0.5 is kept.
    if (clamp) fill.a = std::min(fill.a, 0.85f);
    // The base is drawn for the present content size, so a panel that is resized later needs this
    // call again.
    drawNode_->clear();
    drawNode_->drawSolidRect({}, getContentSize().toVec(), fill);
    drawNode_->drawRect({}, getContentSize().toVec(), outline);
}

bool HTEdPanel::onTouchBegan(engine::Touch& touch, engine::Event&) {
    // The location is turned into the panel's own space first, so the check holds wherever the
    // panel stands. With lockTouches_ off the touch is refused even inside the rectangle.
    return lockTouches_ && engine::Rect({}, getContentSize()).contains(convertToNodeSpace(touch.location));
}

// --- Placing

void HTEdPanel::setGridSize(const Size& size) { setGridSize(wholeNumber(size.width), wholeNumber(size.height)); }

void HTEdPanel::setGridSize(int columns, int rows) {
    // Counts aren't checked here. With a count of 0 middleOf finds no valid cell and returns
    // before it would divide by it.
    columns_ = columns;
    rows_ = rows;
}

// Each count comes out a hundredth short, 10 as 9.99, so a plain cast to int gives 9. The
// setGridSize that takes a Size adds the slack back and reads 10.
Size HTEdPanel::getGridSize() const { return {static_cast<float>(columns_) - slack, static_cast<float>(rows_) - slack}; }

// A cell's middle lies half a cell past its start: on a panel 200 wide with 10 columns, column 3
// gives 3.5 * 200 / 10 = 70. The result is empty under LP_ABSOLUTE and for an index that reaches
// its count, so the last of 10 columns is 9.
std::optional<Vec2> HTEdPanel::middleOf(const Vec2& cell) const {
    const int column = wholeNumber(cell.x), row = wholeNumber(cell.y);
    if (layoutPolicy_ != LP_GRID || column < 0 || column >= columns_ || row < 0 || row >= rows_) return std::nullopt;
    const auto middle = [](int index, int count, float length) { return (static_cast<float>(index) + 0.5f) * length / static_cast<float>(count); };
    return Vec2(middle(column, columns_, getContentSize().width), middle(row, rows_, getContentSize().height));
}

// The cell is measured on this panel even if the element has another parent. If there is no such
// cell, the element stays where it was and the position is logged. Null is passed over, which lets
// the methods that place by id take an id without a widget.
void HTEdPanel::setElementPos(Node* element, const Vec2& position) {
    if (!element) return;
    if (layoutPolicy_ == LP_ABSOLUTE) return element->setPosition(position);
    if (const auto middle = middleOf(position)) return element->setPosition(*middle);
    engine::log("[HTEdPanel::setElementPos]: wrong grid pos [%d, %d]", wholeNumber(position.x), wholeNumber(position.y));
}

// --- Widgets

template <class Widget> Widget* HTEdPanel::add(ID id, const RefPtr<Widget>& widget, Node* parent) {
    // Named before clear runs, as id may refer to the old widget's own name and be gone with it.
    // From then on the name is read from the new widget.
    if (widget) widget->setName(id);
    // The old widget goes even when no new one could be made.
    clear(get<Widget>(id));
    if (!widget) return nullptr;
    // The key holds the template's type, the same that get looks up, so a label and a button may
    // share an id. The map doesn't keep the widget alive; its parent does.
    elements_[{typeid(Widget), widget->getName()}] = widget.get();
    (parent ? parent : this)->addChild(widget);
    return widget.get();
}

template <class List> List* HTEdPanel::addList(ID id, const Size& size) {
    const auto list = engine::make<List>();
    list->setContentSize(size);
    list->setInnerContainerSize(size);
    // Anchored in its middle, the list sits centred on the position it is given, such as the
    // middle of a cell.
    list->setAnchorPoint({0.5f, 0.5f});
    list->setBackground(engine::Layout::Background::Solid);
    list->setBackgroundOpacity(70);
    list->setScrollBarEnabled(false);
    return add(id, list);
}

void HTEdPanel::clear(Node* element) {
    if (!element) return;
    // The entry is erased while the element still exists, since removeFromParent may destroy it.
    // Entries whose widget went with its parent are swept out on the way.
    std::erase_if(elements_, [element](const auto& entry) { return !entry.second || entry.second == element; });
    element->removeFromParent();
}

void HTEdPanel::clearAllButtons() {
    // Walks a copy, because clear erases from elements_ and would invalidate the loop's iterator.
    // The copy holds weak pointers too: a button that went along with an earlier one comes out
    // null, and clear passes over it.
    for (const auto& [key, element] : std::map(elements_))
        if (key.first == typeid(engine::Text)) clear(element.get());
}

engine::Label* HTEdPanel::createLabel(ID id, float fontSize, Node* parent) {
    return add(id, engine::Label::create(id, engine::SystemFont{"Helvetica", HTEditHelper::scaledFontSize(fontSize)}), parent);
}

engine::Text* HTEdPanel::createButton(ID id, float fontSize, Node* parent) {
    const auto button = engine::Text::create(id, "Arial", HTEditHelper::scaledFontSize(fontSize));
    listenToButton(*button);
    return add(id, button, parent);
}

engine::Button* HTEdPanel::createVisButton(ID id, const Size& size, const std::string& frame, Node* parent) {
    const auto button = engine::Button::create(Picture::frame(frame), Picture::frame(frame));
    // listenToButton needs a real button. As add isn't reached, an earlier button with this id
    // stays.
    if (!button) return nullptr;
    listenToButton(*button);
    BCommonHelper::adjustNodeToSize(button.get(), size);
    return add(id, button, parent);
}

engine::CheckBox* HTEdPanel::createCheckBox(ID id, const std::string& backgroundFrame, const std::string& checkFrame) {
    if (backgroundFrame.empty() || checkFrame.empty()) return nullptr;
    engine::CheckBox* box = add(id, engine::CheckBox::create(Picture::frame(backgroundFrame), Picture::frame(checkFrame)));
    if (box) box->setSelectionCallback([this](engine::CheckBox& changed, bool selected) { forward(&HTEdDelegate::onCheckBoxClick, &changed, selected); });
    return box;
}

engine::ScrollView* HTEdPanel::createScrollView(ID id, const Size& size) { return addList<engine::ScrollView>(id, size); }

HTEdSelectorView* HTEdPanel::createSelectorView(ID id, const Size& size) {
    auto* view = addList<HTEdSelectorView>(id, size);
    view->setHTEdSelectorViewListener(this);
    return view;
}

HTEdDADSelectorView* HTEdPanel::createDADSelectorView(ID id, const Size& size) {
    auto* view = addList<HTEdDADSelectorView>(id, size);
    view->setHTEdSelectorViewListener(this);
    // Selections come through the first listener, drags and drops through this one.
    view->setHTEdDADSelectorViewListener(this);
    return view;
}

HTEdDropBox* HTEdPanel::createDropBox(ID id, const std::string& fontName, float fontSize, const Size& size) {
    // The drop box takes a whole font size, so the scaled one loses its fraction.
    const auto box = HTEdDropBox::create(size, fontName, static_cast<int>(HTEditHelper::scaledFontSize(fontSize)));
    box->addHTEdDropBoxListener(this);
    return add(id, box);
}

HTEdTextEdit* HTEdPanel::createTextEdit(ID id, const std::string& fontName, float fontSize) {
    const auto field = HTEdTextEdit::create("enter", fontName, std::trunc(HTEditHelper::scaledFontSize(fontSize)));
    field->setAnchorPoint({0.5f, 0.5f});
    field->addHTEdTextEditListener(this);
    field->updateDebugDraw();
    return add(id, field);
}

HTEdPanel* HTEdPanel::createPanel(ID id, const Size& size) {
    // The new panel gets this panel's delegate, so its events go straight there under its own id
    // and don't pass through this panel.
    const auto panel = create(id, delegate_, size);
    panel->setAnchorPoint({0.5f, 0.5f});
    return add(id, panel);
}

// --- To the delegate, which may remove the widget or the panel

template <class Widget, class... Parameters, class... Arguments>
void HTEdPanel::forward(void (HTEdDelegate::*heard)(ID, ID, Widget*, Parameters...), Widget* widget, const Arguments&... arguments) {
    // The names are passed by reference out of the widget and the panel, so both have to last
    // until the call returns.
    const RefPtr<Node> panelAlive(this), widgetAlive(widget);
    if (delegate_) (delegate_->*heard)(widget->getName(), panelId_, widget, arguments...);
}

void HTEdPanel::listenToButton(engine::Widget& button) {
    button.setColor(black);
    button.setTouchEnabled(true);
    // A weak pointer, so a button that is still held somewhere after the panel has gone does
    // nothing.
    button.setTouchCallback([panel = engine::WeakPtr(this)](engine::Widget& touched, TouchPhase phase) {
        if (panel) panel->onButtonTouch(touched, phase);
    });
}

void HTEdPanel::onButtonTouch(engine::Widget& button, TouchPhase phase) {
    // Whatever isn't Began counts as a release below, so a move would bring the button back up too
    // early.
    if (phase == TouchPhase::Moved) return;
    const bool down = phase == TouchPhase::Began;
    auto* visual = dynamic_cast<engine::Button*>(&button);
    button.setOpacity(down ? 150 : 255);
    if (visual) {
        // A button of 100 by 40 shifts by 3, -1.2 when pressed and by -3, 1.2 afterwards. The two
        // cancel out as long as its bounding box has the same size both times.
        const Size size = button.getBoundingBox().size;
        button.setPosition(button.getPosition() + Vec2(size.width, -size.height) * (down ? 0.03f : -0.03f));
    }
    // Cancelled restores the look without a click. On Ended the look is restored first, so the
    // delegate finds the button in its resting place.
    if (phase != TouchPhase::Ended) return;
    // listenToButton is given Button and Text widgets, so what isn't a Button here is a Text.
    if (visual) forward(&HTEdDelegate::onVisButtonClick, visual);
    else forward(&HTEdDelegate::onButtonClick, static_cast<engine::Text*>(&button));
}

// The handlers from here on add nothing of their own: what the widget reports is passed on
// unchanged.
void HTEdPanel::onHTEdTextEditTouch(HTEdTextEdit* field) { forward(&HTEdDelegate::onEditClick, field); }
void HTEdPanel::onHTEdTextEditUpdateText(HTEdTextEdit* field, const std::string& text) { forward(&HTEdDelegate::onEditUpdateText, field, text); }
void HTEdPanel::onHTEdTextEditAttached(HTEdTextEdit* field) { forward(&HTEdDelegate::onEditAttached, field); }
void HTEdPanel::onHTEdTextEditDetached(HTEdTextEdit* field) { forward(&HTEdDelegate::onEditDetached, field); }
void HTEdPanel::onHTEdTextEditDetachedByEnter(HTEdTextEdit* field) { forward(&HTEdDelegate::onEditDetachedByEnter, field); }

// Selections in a drag-and-drop view arrive here as well, since createDADSelectorView sets this
// listener too.
void HTEdPanel::onHTEdSelectorViewSelect(HTEdSelectorView* view, ID entry) { forward(&HTEdDelegate::onSelectorViewSelect, view, entry); }
void HTEdPanel::onHTEdSelectorViewDoubleSelect(HTEdSelectorView* view, ID entry) { forward(&HTEdDelegate::onSelectorViewDoubleSelect, view, entry); }
void HTEdPanel::onHTEdSelectorViewDeselect(HTEdSelectorView* view, ID entry) { forward(&HTEdDelegate::onSelectorViewDeselect, view, entry); }

void HTEdPanel::onHTEdDADSelectorViewDropElement(HTEdDADSelectorView* view, ID entry, Position position, ID zone) {
    forward(&HTEdDelegate::onDADSelectorViewDropElement, view, entry, position, zone);
}

// forward keeps the view alive during the call, but takes no reference to the copy.
void HTEdPanel::onHTEdDADSelectorViewCreateDropElement(HTEdDADSelectorView* view, ID entry, engine::Text* copy, Position position, ID zone) {
    forward(&HTEdDelegate::onDADSelectorViewCreateDropElement, view, entry, copy, position, zone);
}

void HTEdPanel::onHTEdDADSelectorViewDragDropElement(HTEdDADSelectorView* view, ID entry, engine::Text* copy, Position position, ID zone) {
    forward(&HTEdDelegate::onDADSelectorViewDragDropElement, view, entry, copy, position, zone);
}

void HTEdPanel::onHTEdDADSelectorViewDestroyDropElement(HTEdDADSelectorView* view, ID entry, engine::Text* copy, Position position, ID zone) {
    forward(&HTEdDelegate::onDADSelectorViewDestroyDropElement, view, entry, copy, position, zone);
}

void HTEdPanel::onHTEdDropBoxSelectElement(HTEdDropBox* box, const std::string& element) { forward(&HTEdDelegate::onDropBoxSelectElement, box, element); }
void HTEdPanel::onHTEdDropBoxBeforeOpened(HTEdDropBox* box) { forward(&HTEdDelegate::onDropBoxBeforeOpened, box); }
void HTEdPanel::onHTEdDropBoxOpened(HTEdDropBox* box) { forward(&HTEdDelegate::onDropBoxOpened, box); }
void HTEdPanel::onHTEdDropBoxClosed(HTEdDropBox* box) { forward(&HTEdDelegate::onDropBoxClosed, box); }
