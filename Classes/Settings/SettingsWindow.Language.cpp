#include "Classes/Settings/SettingsWindow.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/Views.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "engine/ui/Layout.h"

using namespace gui;
using engine::Node;
using engine::TouchPhase;
using engine::Widget;

std::span<const std::string> SettingsWindow::getAllowedLanguages() {
    static const std::string codes[] = {"es", "ru", "it", "de", "en", "fr", "jp", "kr"};
    return codes;
}

std::string SettingsWindow::getCurrentLanguage(bool upperCase) {
    const BStringManager* strings = BGameManager::getInstance()->getStringManager();
    const std::string code = strings ? BStringManager::getLanguageCodeFromLanguageType(strings->getLanguageType()) : "";
    return upperCase ? NodeHelper::idFromName(code) : code;
}

std::string SettingsWindow::getLanguageName(const std::string& code) { return translated("TT_LANG_REPLACE_" + NodeHelper::idFromName(code)); }

std::string SettingsWindow::getTouchedLanguageId(const std::string& rowName) {
    for (const std::string& code : getAllowedLanguages())
        if (rowName == "lng_" + code) return code;
    return {};
}

Widget* SettingsWindow::languageRow(const std::string& code) const {
    return NodeHelper::getChild<Widget>("lang_container|lng_" + code, findPart(languagePanel_.name));
}

Node* SettingsWindow::languagePopup() const {
    Node* beside = findPart("popup");
    return beside ? beside : NodeHelper::getChild("popup", findPart(languagePanel_.name));
}

// The whole row takes the finger; its button only shows it.
void SettingsWindow::wireLanguageRows() {
    for (const std::string& code : getAllowedLanguages()) {
        Widget* row = languageRow(code);
        if (!row) continue;
        if (auto* layout = dynamic_cast<engine::Layout*>(row)) layout->setBackgroundOpacity(0);
        row->setTouchEnabled(true);
        row->setPropagatingTouches(false);
        row->setTouchCallback([this](Widget& touched, TouchPhase phase) { onButtonTouched(touched, phase); });
        setTouchable(row, "btn_" + code, false);
    }
}

void SettingsWindow::onButtonTouched(Widget& row, TouchPhase phase) {
    if (phase == TouchPhase::Began) {
        const std::string code = getTouchedLanguageId(row.getName());
        highlightedLanguage_ = code == getCurrentLanguage(false) ? nullptr : NodeHelper::getChild<Widget>("btn_" + code, &row);
        if (!highlightedLanguage_) return;
        playTapSound();
        return highlightedLanguage_->setHighlighted(true);
    }
    Widget* button = phase == TouchPhase::Moved ? nullptr : std::exchange(highlightedLanguage_, nullptr).get();
    if (!button) return;
    button->setHighlighted(false);
    if (phase == TouchPhase::Ended) onWidgetClickUp(button);
}

void SettingsWindow::chooseLanguage(const std::string& code, bool fromTouch) {
    Widget* row = languageRow(code);
    if (!row) return;
    if (!fromTouch) setEnabled(row, "btn_" + code, false);
    if (code == pendingLanguage_) return;
    pendingLanguage_ = code;

    Node* popup = languagePopup();
    if (!popup) return;
    popup->setVisible(true);
    show(popup, "background");
    show(popup, "background|request_label");
    setText(popup, "background|request_label", BStringManager::fillText(translated("TT_LANG_REPLACE_POP_UP"), {getLanguageName(code)}));
}

void SettingsWindow::closeLangPopup(bool confirm) {
    if (Node* popup = languagePopup()) popup->setVisible(false);
    const LanguageType chosen = BStringManager::getLanguageTypeFromLanguageCode(std::exchange(pendingLanguage_, getCurrentLanguage(false)));
    if (confirm) GameDirector::getInstance().onGameLanguageChanged(BStringManager::getStringFromLanguageType(chosen));
}
