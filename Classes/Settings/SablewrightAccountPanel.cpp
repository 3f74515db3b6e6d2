/*
 * Shows either the sign-in block or the account block, depending on whether the server side has an
 * account ready. updatePanel does the switching and is run at the start, on each account update
 * and some time after the login pages close. Name, email and picture address come from the
 * device's profile; the picture itself is downloaded and takes the placeholder's place.
 */
#include "Classes/Settings/SablewrightAccountPanel.h"

#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "Classes/Resources/SessionCreators.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/host/HttpClient.h"
#include "engine/render/Image.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"

using namespace offerServices;
using namespace gui;
using engine::Node;
using engine::TouchPhase;

namespace {

// Must stand before the paths below, which are built from it: constants in one file are
// initialised from top to bottom.
const std::string details = "account|info_player|";
const std::string placeholderPath = details + "avatar|player_avatar", avatarPath = details + "avatar|player_avatar_setted";
constexpr const char* bonusPath = "sing_in|btn_sing_in|bonus";

const SessionNode<SablewrightAccountPanel> accountPanelNode{"SABLEWRIGHT_LOGIN_PANEL"};

} // namespace

SablewrightAccountPanel::SablewrightAccountPanel() { GameDirector::getInstance().addListener(this); }

void SablewrightAccountPanel::initPanel() {
    for (const char* path : {"sing_in|btn_sing_in", "sing_in|btn_faq", "account|btn_faq", "account|info_player|btn_go_to_id"})
        if (auto* button = NodeHelper::getChild<Widget>(path, this))
            button->setTouchCallback([this](Widget& touched, TouchPhase phase) { onWidgetClickedUp(touched, phase); });
    updatePanel();
}

void SablewrightAccountPanel::updatePanel() {
    const bool signedIn = server().isSablewrightIDInited();
    show(this, "sing_in", !signedIn);
    show(this, bonusPath, !staticFlag("SWID_reward"));
    show(this, "account", signedIn);
    // The rest fills in the account block, which is hidden without an account.
    if (!signedIn) return;

    BProfileManager& device = *BGameManager::getInstance()->getProfileManager();
    const std::string email = device.getString("email_swid", "");
    setText(this, details + "nickname_label", device.getString("nick_swid", ""));
    setText(this, details + "email_label", email);
    updateAvatar(device.getString("avatar_swid", ""));
    if (!email.empty()) show(this, "account|info_player");
}

void SablewrightAccountPanel::updateNotifications() { show(this, "sing_in|notification", isAccountOnOffer()); }

// A login is not through when its pages close, and mustn't be begun twice.
void SablewrightAccountPanel::onSWIDViewStateSwitched(bool opened) {
    constexpr int restTag = 12;
    if (opened) return;
    // Pages that close again during the wait start it afresh, so an older wait can't enable the
    // buttons too early.
    stopActionByTag(restTag);
    setSignInEnabled(false);
    show(this, bonusPath, false);
    runAction(engine::sequence(engine::delay(1.6), engine::call([this] {
        // updatePanel also brings the bonus back if the reward is still to be had.
        setSignInEnabled(true);
        updatePanel();
    })))->setTag(restTag);
}

void SablewrightAccountPanel::setSignInEnabled(bool enabled) {
    for (const char* path : {"sing_in|btn_sing_in", "sing_in|btn_faq"}) gui::setEnabled(this, path, enabled);
}

void SablewrightAccountPanel::onWidgetClickedUp(Widget& button, TouchPhase phase) {
    if (phase == TouchPhase::Began) playTapSound();
    if (phase != TouchPhase::Ended) return;
    // Keeps a quick second tap from opening the pages twice.
    button.setTouchEnabled(false);
    after(button, 0.3, [&button] { button.setTouchEnabled(true); });

    // Two buttons share this name, one in each block, and both lead here. After the two checks
    // only the sign-in button is left.
    if (button.getName() == "btn_faq") return server().showSablewrightFaq();
    if (button.getName() == "btn_go_to_id") return server().showSablewrightProfile();
    report(eMetricType::SWID_TAP, {{"screen_type", "GENERAL"}, {"screen_id", "sable_id_setings"}, {"button_id", "sign_in"}});
    server().showSablewrightIdView();
}

// --- The player's picture

void SablewrightAccountPanel::updateAvatar(const std::string& url) {
    // While the placeholder is there, every update asks again, so a failed download gets another
    // try. Once a picture has replaced it, only a new address is worth a request.
    const bool due = NodeHelper::getChild(placeholderPath, this) || (url != lastAvatarUrl_ && NodeHelper::getChild(avatarPath, this));
    if (!due || url.empty()) return;
    lastAvatarUrl_ = url;
    engine::Stage::get().http().get(url, "get_avatar_id", [panel = engine::WeakPtr(this), url](const engine::HttpResponse& response) {
        // The panel may be gone by the time the answer comes, or may have asked for another
        // picture since; a late answer must not replace the newer one.
        if (panel && panel->lastAvatarUrl_ == url) panel->onAvatarRequestHandeled(response);
    });
}

void SablewrightAccountPanel::onAvatarRequestHandeled(const engine::HttpResponse& response) {
    Node* shown = NodeHelper::getChild(placeholderPath, this);
    if (!shown) shown = NodeHelper::getChild(avatarPath, this);
    // A failed request or an unreadable picture ends in a null texture, and what was shown before
    // stays.
    const auto image = shown && response.code == 200 ? engine::Image::decode(response.body) : nullptr;
    const auto texture = image ? engine::Texture::create(*image) : nullptr;
    if (!texture) return;

    const auto avatar = engine::Sprite::createWithTexture(texture);
    avatar->setPosition(shown->getPosition());
    avatar->setScale(0.35f);
    // Added under the name that avatarPath ends in, so the next picture finds this one and
    // replaces it.
    shown->getParent()->addChild(avatar, 0, "player_avatar_setted");
    // Comes last, because the position and the parent are taken from the old node.
    shown->removeFromParent();
}
