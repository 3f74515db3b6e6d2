#include "tools/walker/Sight.h"

#include "Classes/Cutscenes/CSPlayer.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Nodes/Story/QVCharSceneAvatar.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "engine/core/Text.h"
#include "engine/scene/Stage.h"
#include "engine/ui/ScrollView.h"

using engine::Node;
using engine::Vec2;

namespace walker::sight {

namespace {

// The topmost that takes touches, or else the topmost.
void search(Node& node, std::span<const std::string> names, Node*& best) {
    for (const auto& child : node.getChildren()) {
        if (!child->isVisible()) continue;
        const bool fits = child->getName() == names.front();
        if (fits && names.size() == 1 && (!best || takesTouches(*child) || !takesTouches(*best))) best = child.get();
        search(*child, fits && names.size() > 1 ? names.subspan(1) : names, best);
    }
}

bool isCovered(Node& node, const Vec2& place) {
    const GameContainer* container = innermost();
    return container && std::ranges::any_of(container->getCatcherNodesNames(), [&](const std::string& name) {
        QVCatcherNode* other = container->getCatcherNode(name);
        return other && other != &node && other->isTouchEnabled() && other->isSwallowTouches() && other->checkTouchWorldPos(place) &&
               (other->getParent() != node.getParent() || other->getLocalZ() >= node.getLocalZ());
    });
}

CSPlayer* findComic(Node* node) {
    if (!node || !node->isVisible()) return nullptr;
    if (typeid(*node) == typeid(CSPlayer)) return static_cast<CSPlayer*>(node);
    for (const auto& child : node->getChildren())
        if (CSPlayer* found = findComic(child.get())) return found;
    return nullptr;
}

std::string listed(const std::vector<std::string>& names) {
    std::string text;
    for (const std::string& name : names) text += " " + name;
    return names.empty() ? " none" : text;
}

} // namespace

GameSession* session() { return GameSession::getCurrent(); }
MainSessionGui* hud() { return GuiManager::getInstance().getMainSessionGui(); }
GameContainer* innermost() { return session() ? session()->getLastContainer() : nullptr; }
bool isInCloseup() { return session() && session()->isCloseupOpened(); }

CSPlayer* comic() { return findComic(engine::Stage::get().runningScene()); }
DialogElementsContainer* dialogs() { return session() ? session()->getDialogElementsContainer() : nullptr; }
DialogNode* dialog() { return dialogs() ? dialogs()->getDialogNode() : nullptr; }
BlackBarNode* blackBar() { return hud() ? hud()->getBlackBar() : nullptr; }

std::string lesson() {
    const TutorialBase* lesson = TutorialsSystem::getInstance().getRunningTutorial();
    std::string words = lesson ? lesson->getID() + " " + std::to_string(lesson->getCurrentStep()) : "";
    return lesson && lesson->getTutorialLayer() ? words + wordsOn(*lesson->getTutorialLayer()) : words;
}

bool isInPlainView() {
    return !sceneID().empty() && session()->getSessionLogic()->getSceneType() == ST_LOCATION && !isInCloseup() && locks().empty() && GuiManager::getInstance().getOpennedWindows().empty() && !hud()->isPhoneGuiOpened() &&
           hud()->getCurrentlyRunningTransitionID().empty() && !MemoriesManager::getInstance().isCurrentlyInMemories();
}

std::string sceneID() {
    const SessionLogic* logic = session() ? session()->getSessionLogic() : nullptr;
    return logic ? logic->getSessionSceneID() : "";
}

Node* find(std::string_view name, Node* root) {
    if (name.starts_with("CHAR_")) {
        const auto* room = session() ? dynamic_cast<LCSessionLogic*>(session()->getSessionLogic()) : nullptr;
        return room ? room->getCharAvatarNode(std::string(name)) : nullptr;
    }
    if (!root && isInCloseup())
        if (Node* inside = find(name, innermost()->getContainerNode())) return inside;
    std::vector<std::string> names;
    for (const auto& part : engine::split(name, '/')) names.emplace_back(part);
    Node* best = nullptr;
    if (Node* top = root ? root : engine::Stage::get().runningScene(); top && !names.empty()) search(*top, names, best);
    return best;
}

std::string wordsOn(const Node& node) {
    if (!node.isVisible()) return {};
    const auto* label = dynamic_cast<const engine::LabelProtocol*>(&node);
    std::string words = label && !label->getString().empty() ? " " + label->getString() : "";
    for (const auto& child : node.getChildren()) words += wordsOn(*child);
    return words;
}

bool isControl(Node& node) {
    const auto* widget = dynamic_cast<engine::Widget*>(&node);
    return dynamic_cast<QVCatcherNode*>(&node) || dynamic_cast<QVCharSceneAvatar*>(&node) || (widget && widget->isTouchEnabled());
}

bool takesTouches(Node& node) {
    if (!node.isVisibleWithAncestors()) return false;
    if (const auto* catcher = dynamic_cast<QVCatcherNode*>(&node)) return catcher->isTouchEnabled();
    if (const auto* avatar = dynamic_cast<QVCharSceneAvatar*>(&node)) return avatar->isTouchEnabled();
    // A list may have no ground to see.
    if (const auto* widget = dynamic_cast<engine::Widget*>(&node))
        return widget->isEnabled() && (widget->getOpacity() == 255 || dynamic_cast<const engine::ScrollView*>(widget));
    return true;
}

Vec2 middleOf(const Node& node) { return node.convertToWorldSpace(node.getContentSize().toVec() * 0.5f); }

bool isOnScreen(const Vec2& place) {
    const engine::Size& screen = engine::Stage::get().screen().getDesignSize();
    return place.x >= 0 && place.y >= 0 && place.x <= screen.width && place.y <= screen.height;
}

Vec2 placeToTouch(Node& node) {
    auto* catcher = dynamic_cast<QVCatcherNode*>(&node);
    const engine::Size& size = node.getContentSize();
    for (const float y : {0.5f, 0.3f, 0.7f, 0.1f, 0.9f})
        for (const float x : {0.5f, 0.3f, 0.7f, 0.1f, 0.9f}) {
            const Vec2 place = node.convertToWorldSpace({size.width * x, size.height * y});
            if (!isOnScreen(place)) continue;
            if (dynamic_cast<engine::Widget*>(&node) || ((!catcher || catcher->checkTouchWorldPos(place)) && !isCovered(node, place))) return place;
        }
    return middleOf(node);
}

bool isSceneOpen() {
    const bool isOnMap = GuiManager::getInstance().isWindowOpen("WND_MEMORIES_MAP"); // which has no scene behind it
    return hud() && (isOnMap || (session() && GameDirector::getInstance().isGameSceneReadyToOpenNewScene()));
}

std::vector<std::string> locks() {
    if (!isSceneOpen()) return {"(a scene opens)"};
    std::vector<std::string> names = hud()->getLockHolders();
    if (hud()->isMainGuiSwitchingViewState()) names.push_back("(the HUD switches)");
    if (hud()->getSessionSceneCurtain()) names.push_back("(a curtain hangs)");
    if (GuiManager::getInstance().isWindowActionRunning()) names.push_back("(a window moves)");
    if (!session()) return names;
    for (const std::string& name : innermost()->getTouchLocker().getLockNames()) names.push_back(name);
    if (session()->isCloseupClosing()) names.push_back("(a close-up closes)");
    if (const auto* parallaxer = session()->getSessionParallaxer(); parallaxer && parallaxer->isCustomSceneScrollActive()) names.push_back("(the scene scrolls)");
    return names;
}

std::string describe() {
    std::vector<std::string> touchable, shut, windows, items;
    for (const BaseWindow* window : GuiManager::getInstance().getOpennedWindows()) windows.push_back(window->getWindowID());
    if (sceneID().empty()) return "  no scene is open\n  locks:" + listed(locks()) + "\n  windows:" + listed(windows) + "\n";
    for (const std::string& name : innermost()->getCatcherNodesNames()) {
        QVCatcherNode* catcher = innermost()->getCatcherNode(name);
        const auto* exit = dynamic_cast<QVSceneTeleport*>(catcher);
        if (catcher && catcher->isTouchEnabled()) (exit && !exit->isTeleportEnabled() ? shut : touchable).push_back(name);
    }
    if (auto* room = dynamic_cast<LCSessionLogic*>(session()->getSessionLogic()))
        for (const std::string& character : room->getCharactersSANames()) touchable.push_back(character);
    for (const auto& [id, info] : DataManager::getInstance().getItemInfosMap())
        if (InventorySystem::getInstance().getItemCount(id) > 0) items.push_back(id);
    return "  in " + sceneID() + " " + session()->getSessionLogic()->getSessionSceneModeID() +
           (isInCloseup() ? ", close-up " + innermost()->getContainerNode()->getName() : "") + "\n  locks:" + listed(locks()) +
           "\n  touchable:" + listed(touchable) + "\n  shut exits:" + listed(shut) + "\n  windows:" + listed(windows) + "\n  items:" + listed(items) + "\n";
}

} // namespace walker::sight
