#include "Classes/Gui/Views.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Director/TimeHelper.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/text/Label.h"

using engine::Node;
using engine::Widget;

namespace gui {

double playTrack(Node* node, const std::string& track) {
    const auto* action = node ? dynamic_cast<engine::FiniteTimeAction*>(BGameManager::getInstance()->getBGDManager()->playActionTrack(node, track)) : nullptr;
    return action ? action->getDuration() : 0;
}

void playTrackOrEnd(Node* node, const std::string& track, engine::NodeExtListener& listener) {
    if (node && !BGameManager::getInstance()->getBGDManager()->playActionTrack(node, track)) listener.onNodeExtActionTrackCompleted(node, track);
}

void stopTrack(Node* node, const std::string& track) {
    if (node) BGameManager::getInstance()->getBGDManager()->stopActionTrack(node, track);
}

void show(Node* root, std::string_view path, bool shown) {
    if (Node* node = NodeHelper::getChild(path, root)) node->setVisible(shown);
}

void setText(Node* root, std::string_view path, const std::string& text) {
    if (auto* label = NodeHelper::getChild<engine::Label>(path, root); label && label->getString() != text) label->setString(text);
}

void setEnabled(Node* root, std::string_view path, bool enabled) {
    if (auto* widget = NodeHelper::getChild<Widget>(path, root)) widget->setEnabled(enabled);
}

void setTouchable(Node* root, std::string_view path, bool touchable) {
    if (auto* widget = NodeHelper::getChild<Widget>(path, root)) widget->setTouchEnabled(touchable);
}

void remove(Node* root, std::string_view path) {
    if (Node* node = NodeHelper::getChild(path, root)) node->removeFromParent();
}

void playTapSound() {
    static AudioProvider& speaker = *new AudioProvider(AudioManager::getInstance());
    speaker.playSpecSound(SSG_GUI, "GUI_TAP");
}

void playButtonSound(const Widget& widget) {
    if (widget.getName().starts_with("btn_")) playTapSound();
}

void onTap(Node* root, std::string_view path, std::function<void()> action) {
    auto* widget = NodeHelper::getChild<Widget>(path, root);
    if (!widget) return;
    widget->setClickCallback([action = std::move(action)](Widget&) { action(); });
    widget->setTouchCallback([](Widget&, engine::TouchPhase phase) {
        if (phase == engine::TouchPhase::Began) playTapSound();
    });
}

void after(Node& node, double seconds, std::function<void()> action, int tag) {
    node.runAction(engine::sequence(engine::delay(seconds), engine::call(std::move(action))))->setTag(tag);
}

const std::string& translated(std::string_view key) { return BGameManager::getInstance()->getStringManager()->getString(key); }
std::string filled(std::string_view text, int number) { return BStringManager::fillText(text, {number}); }

// A view's skins are of the kind it is loaded by, or, where it is loaded whole, of either.
Node* buildPart(const std::string& viewID, const std::string& name, Node* parent) {
    const sBGDNodeInfo* info = nullptr;
    for (const std::string& skin : {ViewsLoader::getInstance().getUIViewSkin(viewID), GuiManager::getUISkinAdaptive()})
        if (!info) info = BGameManager::getInstance()->getBGDManager()->getNodeInfo(viewID, name, skin);
    const auto part = info && parent ? SceneHelper::createNodeWithInfo(*info, parent) : nullptr;
    if (part) part->setVisible(true);
    return part.get();
}

void centreIn(Node& node, const Node& frame) {
    node.setAnchorPoint({0.5f, 0.5f});
    node.setPosition(frame.getContentSize().toVec() / 2);
}

void showCountdown(Node* root, uint64_t seconds) {
    const bool days = seconds >= 24 * 60 * 60;
    show(root, "timer_day", days);
    show(root, "timer", !days);
    setText(root, days ? "timer_day|lbl_time" : "timer|lbl_time",
            TimeHelper::getTimeStr(static_cast<int>(seconds), days ? TimeHelper::TF_DAYS : TimeHelper::TF_HOURS));
}

// The end is timed on the window: the popup may be exchanged meanwhile.
void scaleIn(BaseWindow& window, Node* popup, float scale) {
    window.setVisible(true);
    if (popup) {
        popup->setScale(0);
        popup->runAction(engine::eased(engine::Ease::PowerIn, engine::scaleTo(window.getOpenTime(), scale)));
    }
    after(window, window.getOpenTime(), [&window] { window.openActionFinish(); });
}

void scaleOut(BaseWindow& window, Node* popup, float scale) {
    if (popup) popup->runAction(engine::eased(engine::Ease::PowerIn, engine::scaleTo(window.getOpenTime(), 0)));
    after(window, window.getOpenTime(), [&window, scale, popup = engine::WeakPtr(popup)] {
        if (popup) popup->setScale(scale);
        window.closeActionFinish();
    });
}

engine::RefPtr<engine::IntervalAction> curvedFlight(double seconds, const engine::Vec2& from, const engine::Vec2& to, const engine::Vec2& scale,
                                                   float easingRate) {
    const engine::Vec2 bend(std::lerp(from.x, to.x, 0.5f), std::lerp(from.y, to.y, 0.75f));
    return engine::eased({engine::Ease::PowerInOut, easingRate}, engine::spawn(engine::bezierTo(seconds, from, bend, to), engine::scaleTo(seconds, scale.x, scale.y)));
}

} // namespace gui
