#include "Classes/Director/GameDirectorListener.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Hud/Windows/PauseWindow.h"
#include "Classes/Nodes/QVTextEdit.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

using namespace offerServices;
using namespace gui;
using engine::Node;
using engine::Widget;

// Deletes the player on the server, in three pages. The deletion takes a typed word, and a token that the server sends meanwhile.
// The last page has no way out: there is no progress left to go back to.
class AccountDeletionWindow : public BaseWindow, public MSGTouchesLockProvider, private HTEdTextEditListener, private GameDirectorListener {
public:
    explicit AccountDeletionWindow(const sWindowInfo& info) : BaseWindow(info) { GameDirector::getInstance().addListener(this); }

    void onSetupStartState() override {
        BaseWindow::onSetupStartState();
        loadWindowParams();
        initTextEdit();
    }

    void onStartOpening(const BValue&) override { turnTo(page_ == Done ? Done : Explanation); }

    void onStartClosing(const BValue&) override {
        setGuiElementsVisible(true);
        closeKeyboard();
    }

    void onWidgetClickUp(Widget* widget) override {
        BaseWindow::onWidgetClickUp(widget);
        const std::string& name = widget->getName();
        if (awaitingAnswer_) return;
        if (name == "btn_proceed") proceed();
        if (name == "btn_delete") deleteAccount();
        if (name == "btn_cancel") closeAccountDeletionWindow();
        if (name == "btn_close") onBackBtnClicked();
    }

    bool handleBackButtonReleaseEvent() override {
        if (!awaitingAnswer_) onBackBtnClicked();
        return true;
    }

private:
    enum Page { Explanation = 1, Confirmation, Done };

    ~AccountDeletionWindow() override {
        if (textEdit_) textEdit_->delHTEdTextEditListener(this);
    }

    Node* pageNode(Page page) const { return findPart("page_" + std::to_string(page)); }

    void loadWindowParams() {
        fadeTime_ = getFloatValueFromWndParams("page_fade_duration");
        checkWord_ = getStringValueFromWndParams("check_word");
    }

    // It takes the place and the look of a label.
    void initTextEdit() {
        Node* container = NodeHelper::getChild("input_container", pageNode(Confirmation));
        auto* label = NodeHelper::getChild<engine::Label>("input_lbl", container);
        if (!label) return;
        const auto field = QVTextEdit::create("", label->getFontName(), std::trunc(label->getFontSize()));
        field->setAnchorPoint(label->getAnchorPoint());
        field->setPosition(label->getPosition());
        field->setColor(label->getColor());
        field->setCascadeOpacity(true);
        field->setMaxLengthEnabled(true);
        field->setMaxLength(static_cast<int>(checkWord_.size()));
        field->setTouchArea(container->getContentSize());
        field->setBorderVisible(false);
        field->setFilter(HTEdTextEdit::EF_UPPER_CASE);
        field->addHTEdTextEditListener(this);
        container->addChild(field, 0, "text_edit");
        field->setCursorNode(label->getChildByName("cursor"));
        field->setBackgroundNode(label->getChildByName("background"));
        label->removeFromParent();
        textEdit_ = field;
    }

    // --- The steps

    void proceed() {
        requestToken();
        turnTo(Confirmation);
        setGuiElementsVisible(false);
    }

    // The server takes only the newest.
    void requestToken() {
        token_.clear();
        server().requestPlayerDeactivation();
    }

    void onDeactivateTokenReceived(const std::string& token) override {
        token_ = token;
        updateDeleteBtnState();
    }

    void onHTEdTextEditUpdateText(HTEdTextEdit*, const std::string&) override { updateDeleteBtnState(); }

    void deleteAccount() {
        awaitingAnswer_ = true;
        closeKeyboard();
        updateDeleteBtnState();
        server().deactivatePlayer(token_, [window = engine::WeakPtr(this)](bool accepted) {
            if (window) window->onDeletionAnswered(accepted);
        });
    }

    void onDeletionAnswered(bool accepted) {
        awaitingAnswer_ = false;
        if (!accepted) return requestToken();
        turnTo(Done);
        if (auto* pause = isWindowOpen("WND_PAUSE") ? windows().getWindowAs<PauseWindow>("WND_PAUSE") : nullptr) pause->setMenuButtonsVisible(false, true);
    }

    void onBackBtnClicked() {
        if (page_ == Explanation) closeAccountDeletionWindow();
        if (page_ != Confirmation) return;
        turnTo(Explanation);
        setGuiElementsVisible(true);
        closeKeyboard();
    }

    void closeAccountDeletionWindow() { openWndWithCloseWindowsTogetherAction({getID()}, "WND_SUPPORT"); }

    void closeKeyboard() {
        if (textEdit_ && textEdit_->isKeyboardAttached()) textEdit_->detachKeyboard();
    }

    // --- The look

    void turnTo(Page page) {
        page_ = page;
        updateWindowState();
    }

    void updateWindowState() {
        for (const Page page : {Explanation, Confirmation, Done}) {
            Node* node = pageNode(page);
            if (!node) continue;
            node->stopAllActions();
            if (page == page_) {
                node->setOpacity(0);
                node->setVisible(true);
                node->runAction(engine::fadeIn(fadeTime_));
                continue;
            }
            node->runAction(engine::sequence(engine::fadeOut(fadeTime_), engine::hide(), engine::call([this, page] {
                if (page == Confirmation && textEdit_) textEdit_->reset();
            })));
        }
        lockMainGui();
        after(*this, fadeTime_, [this] { unlockMainGui(); });
        updateBackBtnState();
        updateDeleteBtnState();
    }

    void updateBackBtnState() {
        if (Node* button = findPart("btn_close")) button->setVisible(page_ != Done);
    }

    bool isWordEnteredCorrectly() const { return textEdit_ && textEdit_->getString() == checkWord_; }

    void updateDeleteBtnState() {
        setEnabled(pageNode(Confirmation), "btn_delete", page_ == Confirmation && isWordEnteredCorrectly() && !token_.empty() && !awaitingAnswer_);
    }

    // Those of the HUD that lead to other windows.
    void setGuiElementsVisible(bool visible) {
        if (std::exchange(hudElementsVisible_, visible) == visible || !hud()) return;
        // A memory has hidden it already.
        if (auto* energy = dynamic_cast<Widget*>(hud()->getEnergyBtnNode()); energy && (energyHidden_ || energy->isVisible())) {
            energyHidden_ = !visible;
            energy->setVisible(true);
            energy->setTouchEnabled(visible);
            BGameManager::getInstance()->getBGDManager()->stopActionTrack(energy, visible ? "hide_fast" : "show_fast");
            playTrack(energy, visible ? "show_fast" : "hide_fast");
        }
        hud()->setMailButtonEnabled(visible);
    }

    Page page_ = Explanation;
    engine::WeakPtr<QVTextEdit> textEdit_;
    std::string token_, checkWord_;
    float fadeTime_ = 0;
    bool hudElementsVisible_ = true, energyHidden_ = false, awaitingAnswer_ = false;
};

const WindowClass<AccountDeletionWindow> accountDeletionClass{"WND_ACCOUNT_DELETION"};
