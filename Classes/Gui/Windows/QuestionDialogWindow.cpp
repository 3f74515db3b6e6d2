/*
 * Runs a yes-or-no dialog whose view, listener and user data can be replaced while it is in use.
 * Setters write to the current question, or to a waiting one while the window closes. A click on
 * an answer stores the button, starts the close and tells the listener; once closed, the waiting
 * question moves up and the old listener hears of the end. Listeners are held weakly, so one that
 * is gone is passed over.
 */
#include "Classes/Gui/Windows/QuestionDialogWindow.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/IGuiManagerNotifier.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/ViewsLoader.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDManager.h"
#include "engine/scene/Protocols.h"
#include "engine/ui/Layout.h"

namespace {

eButtonType buttonOf(const engine::Widget& widget) {
    if (widget.getName() == "btn_yes") return BT_YES;
    return widget.getName() == "btn_no" ? BT_NO : BT_NONE;
}

const WindowClass<QuestionDialogWindow> questionDialogWindowClass{"WND_QUESTION_DIALOG"};

} // namespace

// The enum's value is the index into the table, so the ids must stand in the enum's order and a
// new view needs its id here.
std::string QuestionDialogWindow::getViewFromEnum(eQuestionDialogView view) {
    constexpr const char* ids[] = {"QW_DEFAULT", "QW_RATE_US", "QW_MG_SKIP_CONFIRM", "QW_PAUSE_BUTTONS", "QW_AD_DISABLE", "QW_SIGN_OUT"};
    return static_cast<size_t>(view) < std::size(ids) ? ids[view] : "";
}

// --- Asking

QuestionDialogWindow::Question& QuestionDialogWindow::latestQuestion() {
    // While the window closes, the first setter starts a blank question and later ones fill it in,
    // so nothing is inherited from the one that is ending.
    if (!checkState(WS_CLOSING)) return question_;
    return nextQuestion_ ? *nextQuestion_ : nextQuestion_.emplace(Question());
}

void QuestionDialogWindow::setView(eQuestionDialogView view) {
    latestQuestion().view = view;
    applyCurrentView();
}

void QuestionDialogWindow::setListener(QuestionWindowListener* listener) {
    latestQuestion().listener = listener ? listener->weakQuestionListener() : std::weak_ptr<QuestionWindowListener>();
}

void QuestionDialogWindow::applyCurrentView() {
    // builtView_ starts empty, so the first call goes on to build even QDV_DEFAULT.
    if (std::exchange(builtView_, question_.view) == question_.view) return updateLabels();
    removeAllChildren();
    const std::string viewID = getViewFromEnum(question_.view);
    if (viewID.empty() || !getNotifier()) return;
    BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    ViewsLoader::getInstance().loadCustomView(viewID);
    sBGDViewInfo* view = views.getViewInfo(viewID);
    if (!view) return;
    getNotifier()->notifyLayerStartBuildNode(this);
    views.getFactory()->setupNodeInstanceFromInfo(this, view->nodeInfo, ViewsLoader::getInstance().getUIViewSkin(viewID));
    getNotifier()->notifyLayerFinishBuildNode(this);
}

void QuestionDialogWindow::onSetupStartState() {
    BaseWindow::onSetupStartState();
    createShadowUnderlay();
    updateLabels();
}

void QuestionDialogWindow::createShadowUnderlay() {
    engine::Layout* shadow = question_.view == QDV_MG_SKIP_CONFIRM ? addShadow() : nullptr;
    if (shadow) shadow->setTouchEnabled(true); // the puzzle below isn't locked
}

void QuestionDialogWindow::updateLabels() {
    auto* cost = NodeHelper::getChild<engine::LabelProtocol>("background|down_lables|lbl_question3", this);
    if (question_.view != QDV_MG_SKIP_CONFIRM || !cost) return;
    // This is only the price on show: 0 in MEMORIES, elsewhere what the inventory names. Nothing
    // is charged here.
    const bool free = PlayerProfile::getInstance().getCurrentGamePart() == "MEMORIES";
    cost->setString(std::to_string(free ? 0 : InventorySystem::getInstance().getEnergyConsumptionByType(eEnergyOperationType::PAY_FOR_MINIGAME_SKIP)));
}

// --- Answering

void QuestionDialogWindow::onWidgetClickDown(engine::Widget* widget) {
    BaseWindow::onWidgetClickDown(widget);
    if (buttonOf(*widget) != BT_NONE) playSpecSound(SSG_GUI, "GUI_TAP");
}

void QuestionDialogWindow::onWidgetClickUp(engine::Widget* widget) {
    // The copy keeps the question that the click belongs to, even if the base class or the close
    // leads to another being set. The button is read now too, so the widget isn't touched after
    // the base call.
    const Question question = question_;
    const eButtonType button = buttonOf(*widget);
    BaseWindow::onWidgetClickUp(widget);
    if (!getNotifier()) return;
    if (button != BT_NONE) {
        pressedButton_ = button;
        closeThisWindow();
    }
    // A click on some other widget is reported as well, with BT_NONE, and leaves the dialog open.
    if (const auto listener = question.listener.lock()) listener->onQuestionDialogButtonPressed(button, question.view, question.userData);
}

bool QuestionDialogWindow::handleBackButtonReleaseEvent() {
    if (question_.view == QDV_RATE_US) PlayerProfile::getInstance().setBoolToTag("PLAYER", "RATE_US_SHOW_AGAIN", false);
    return BaseWindow::handleBackButtonReleaseEvent();
}

// The listener comes last: it may ask the next question.
void QuestionDialogWindow::onFinishClosing() {
    const eButtonType button = std::exchange(pressedButton_, BT_NONE);
    // With nothing waiting, only the view is carried over: getView() still answers and the layout
    // needn't be rebuilt, while the listener and user data are dropped.
    const Question answered = std::exchange(question_, std::exchange(nextQuestion_, std::nullopt).value_or(Question{.view = question_.view}));
    applyCurrentView();
    if (const auto listener = answered.listener.lock()) listener->onQuestionDialogFinishClosing(button, answered.view, answered.userData);
}
