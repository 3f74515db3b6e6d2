#include "Classes/Nodes/CUFrame.h"

#include "Classes/Gui/NodeHelper.h"
#include "Classes/Resources/ViewsLoader.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/ui/Button.h"

using engine::Size;
using engine::Vec2;

void CloseupFrame::onNodeSetup() {
    const auto view = ViewsLoader::getInstance().createView("CU_FRAME_BTN", "DEFAULT");
    if (auto* button = NodeHelper::getChild<engine::Button>("btn_close", view.get())) {
        BCommonHelper::changeParentNode(button, this);
        button->setVisible(true);
        button->setTouchCallback([this](engine::Widget&, engine::TouchPhase phase) {
            if (phase == engine::TouchPhase::Ended) onCloseButtonReleased();
        });
        closeButton_ = button;
    }
    setAnchorPoint({});
    alignCloseButton();
}

void CloseupFrame::alignCloseButton() {
    if (!closeButton_) return;
    closeButton_->setAnchorPoint({0.5f, 0.5f});
    closeButton_->setPosition(getContentSize().toVec() - closeButtonInset(closeButton_->getContentSize()));
}

void CloseupFrame::alignSize() {
    constexpr float borderByScreenWidth = 0.0027057144f;
    if (!getParent()) return;
    const float border = BCommonHelper::absoluteSize({borderByScreenWidth, 0}, false).width;
    setContentSize(Size(getParent()->getBoundingBox().size.toVec() + Vec2(border, border)));
    setAnchorPoint({});
    setPosition(-border / 2, -border / 2);
}

Vec2 CloseupFrame::getCloseBtnWorldPos() const { return closeButton_ ? convertToWorldSpace(closeButton_->getBoundingBox().center()) : Vec2(); }

void CUFrame::onCloseButtonReleased() {
    if (listener_) listener_->onCUCloseBtnClicked();
}

void CURoundFrame::onCloseButtonReleased() {
    if (listener_) listener_->onCURoundCloseBtnClicked();
}
