#include "Classes/Nodes/QVTextEdit.h"

#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/core/Text.h"

using engine::Node;

engine::RefPtr<QVTextEdit> QVTextEdit::create(const std::string& placeholder, const std::string& font, float fontSize) {
    const auto field = engine::make<QVTextEdit>();
    field->setFont(font, fontSize);
    field->setPlaceholder(placeholder);
    return field;
}

void QVTextEdit::setCursorNode(Node* cursor) {
    if (!cursor) return;
    BCommonHelper::changeParentNode(cursor, this);
    cursor_ = cursor;
    updateCursor();
}

void QVTextEdit::setBackgroundNode(Node* background) {
    if (!background) return;
    BCommonHelper::changeParentNode(background, this);
    background_ = background;
    background->setPosition(0, getPlaceholder().empty() ? 0 : getAnchorInPoints().y);
    background->setAnchorPoint(getAnchorPoint());
    updateBackground();
}

void QVTextEdit::reset() {
    setString({});
    updateBackground();
}

void QVTextEdit::onTextEvent(engine::TextFieldEvent event) {
    HTEdTextEdit::onTextEvent(event);
    updateCursor();
    updateBackground();
}

void QVTextEdit::updateCursor() {
    if (!cursor_) return;
    BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    const bool writable = isEditing() && std::ssize(engine::utf32FromUtf8(getString())) < getMaxLength();
    views.stopActionTrack(cursor_.get(), "show");
    views.stopActionTrack(cursor_.get(), "hide");
    views.playActionTrack(cursor_.get(), writable ? "show" : "hide");
    if (writable) updateCursorPosition();
}

void QVTextEdit::updateCursorPosition() {
    const bool blank = getString().empty() && getPlaceholder().empty();
    cursor_->setAnchorPoint({blank ? 0.5f : 0, getAnchorPoint().y});
    cursor_->setPosition(getString().empty() ? 0 : getContentSize().width, blank ? 0 : getAnchorInPoints().y);
}

void QVTextEdit::updateBackground() {
    constexpr float fadeTime = 0.1f;
    constexpr int fadeTag = 1;
    if (!background_ || (!isEditing() && !getString().empty())) return;
    background_->stopAllActionsByTag(fadeTag);
    background_->runAction(engine::fadeTo(fadeTime, isEditing() ? 0 : 255))->setTag(fadeTag);
}
