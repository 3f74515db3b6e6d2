#pragma once

#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Phone/Conversation.h"
#include "Classes/Phone/PhoneViews.h"

namespace engine {
class LoadingBar;
}

enum class eVariantsSelectorState { HIDDEN, SHOWING, SHOWN, HIDING };
enum class eVariantsSelectorTextFieldFillType { PLACEHOLDER, DISABLED };

class InputMsgVariantsSelectorListener {
public:
    virtual ~InputMsgVariantsSelectorListener() = default;
    // It is paid for.
    virtual void onVariantSelected(int variant) {}
    virtual void onVariantNotPaid() {}
    virtual void onVariantSelectorChangeState(eVariantsSelectorState state) {}
    virtual void onTextFieldTouched() {}
    virtual void onVariantSelectionCanceled() {}
    virtual void onVariantSelectionStarted(int variant) {}
};

// The foot of a conversation: a text field, which gives way to a button for each possible reply. A button is held until it is full.
class InputMsgVariantsSelector : public BaseGuiLayer {
public:
    explicit InputMsgVariantsSelector(const std::string& id) : BaseGuiLayer(id) {}

    void setInputMsgVariantsSelectorListenerListener(InputMsgVariantsSelectorListener* listener) { selectorListener_ = listener; }
    // Each button has its variant's id as tag, and its text's as custom id.
    void fillVariants(const std::map<int, sInputMsgVariant>& variants);
    void showVariantsBtns(float seconds);
    // The selector itself sinks back after the delay.
    void hideVariantsBtns(float seconds, float delay);
    // Hidden at once, and nobody hears of it.
    void reset();

    eVariantsSelectorState getState() const { return state_; }
    // How far it rises to make room for the buttons.
    float getSelectorMoveShift() const;
    void setTextFieldFillType(eVariantsSelectorTextFieldFillType look);

private:
    struct sVariantBtnInfo {
        enum State { IDLE, PRESSING, RELEASING, FILLED };
        engine::Widget* widget;
        engine::LoadingBar* bar;
        State state = IDLE;
        float fill = 0; // percent

        void set(State newState, float percent);
    };

    bool onNodeSkipped(const Path&, sBGDNodeInfo& info, const std::string&) override { return templates_.keep(info); }
    void onSetupCompleted() override;
    void update(float seconds) override;

    void setState(eVariantsSelectorState state);
    void fadeTextField(float seconds, uint8_t opacity);
    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;

    phone::Templates templates_{*this};
    InputMsgVariantsSelectorListener* selectorListener_ = nullptr;
    eVariantsSelectorState state_ = eVariantsSelectorState::HIDDEN;
    std::map<int, sVariantBtnInfo> buttons_;
    float buttonsHeight_ = 0;
    engine::Vec2 startPosition_;
};
