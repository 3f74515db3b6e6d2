#pragma once

#include <memory>

class BValue;

enum eButtonType : int { BT_NONE, BT_YES, BT_NO };
enum eQuestionDialogView : int { QDV_DEFAULT, QDV_RATE_US, QDV_MG_SKIP_CONFIRM, QDV_PAUSE_BUTTONS, QDV_AD_DISABLE, QDV_SIGN_OUT };

// Hears the answer to a yes-or-no question that it has asked.
class QuestionWindowListener {
public:
    QuestionWindowListener() = default;
    QuestionWindowListener(const QuestionWindowListener&) = delete;
    QuestionWindowListener& operator=(const QuestionWindowListener&) = delete;
    virtual ~QuestionWindowListener() = default;

    virtual void onQuestionDialogButtonPressed(eButtonType button, eQuestionDialogView view, const BValue& userData) {}
    virtual void onQuestionDialogFinishClosing(eButtonType button, eQuestionDialogView view, const BValue& userData) {}

    // For the dialog to keep: who asks may be gone before the player answers.
    std::weak_ptr<QuestionWindowListener> weakQuestionListener() const { return self_; }

private:
    std::shared_ptr<QuestionWindowListener> self_{this, [](QuestionWindowListener*) {}};
};
