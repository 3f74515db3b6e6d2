#pragma once

#include "Classes/Gui/BaseWindow.h"

#include <memory>
#include <optional>

// The game's one question with two answers. It shows the view of whoever asked last, who hears of the answer.
// What is asked while the dialog closes waits until the question before it has had its end.
class QuestionDialogWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    void setView(eQuestionDialogView view);
    // The last one's, once it has closed.
    eQuestionDialogView getView() const { return question_.view; }
    void setListener(QuestionWindowListener* listener);
    void setUserData(const BValue& userData) { latestQuestion().userData = userData; }
    // Empty for an unknown one.
    static std::string getViewFromEnum(eQuestionDialogView view);

    void onSetupStartState() override;
    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;
    void onFinishClosing() override;
    bool handleBackButtonReleaseEvent() override;

private:
    struct Question {
        eQuestionDialogView view = QDV_DEFAULT;
        std::weak_ptr<QuestionWindowListener> listener;
        BValue userData;
    };

    Question& latestQuestion();
    void applyCurrentView();
    void createShadowUnderlay();
    void updateLabels();

    Question question_;
    std::optional<Question> nextQuestion_;
    std::optional<eQuestionDialogView> builtView_;
    eButtonType pressedButton_ = BT_NONE;
};
