#include "Classes/Sessions/GameSessionFactory.h"

#include "Classes/Audio/SoundAction.h"
#include "Classes/Cutscenes/CSPlayer.h"
#include "Classes/Cutscenes/Sound/CSAudioFunc.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Nodes/CUFrame.h"
#include "Classes/Resources/SessionCreators.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/files/BTCacheWrapper.h"
#include "corvel/particles/BMagicParticle.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/adapters/NANode.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/scene/Stage.h"

#include <optional>
#include <utility>

using namespace sessions;
using engine::Node;
using engine::RefPtr;

namespace {

template <class Frame> RefPtr<Node> createCUFrame(const sBGDNodeInfo& info) {
    const auto frame = engine::make<Frame>();
    const BValue& texture = info.creation.at("Texture");
    if (const sResourceInfo* pack = BGameManager::getInstance()->getResourceManager()->getResInfo(texture.at("res_id").getString())) {
        BTCacheWrapper::getInstance()->loadTexturePackFile(pack->path);
        if (engine::SpriteFrame* picture = engine::Stage::get().frames().find(texture.at("frame_id").getString())) frame->setSpriteFrame(picture);
    }
    frame->setScale9Enabled(true);
    return frame;
}

const SessionNodeCreator squareFrame{"CU_FRAME", createCUFrame<CUFrame>};
const SessionNodeCreator roundFrame{"CU_ROUND_FRAME", createCUFrame<CURoundFrame>};
const SessionView<UIAdaptiveView> plainAdaptiveView{ViewKey::RootCustomID, "UI_ADAPTIVE_VIEW"};

// Effects are made for the size that content is drawn for, and grow from their middle.
void fitParticles(BMagicParticle& particles) {
    if (particles.getAnchorPoint() != middle) {
        const engine::Vec2 center = particles.getBoundingBox().center();
        particles.setAnchorPoint(middle);
        particles.setPosition(center);
    }
    particles.setScale(particles.getScale() * SceneHelper::getContentScaleFactor());
}

} // namespace

void GameSessionFactory::setGameSession(GameSession* session) { session_ = session; }

void GameSessionFactory::onSceneOpen() {
    if (session_) session_->onSceneOpen();
}

void GameSessionFactory::onSceneClosed(const std::string& nextSceneID) {
    if (session_) session_->onSceneClosed(nextSceneID);
}

void GameSessionFactory::onBeforeLostFocus() {
    if (session_) session_->onBeforeLostFocus();
}

void GameSessionFactory::onLostFocus() {
    if (session_) session_->onLostFocus();
}

void GameSessionFactory::onGainFocus() {
    if (session_) session_->onGainFocus();
}

void GameSessionFactory::onAfterGainFocus() {
    if (session_) session_->onAfterGainFocus();
}

// --- Making

BGDFactory::NodePtr GameSessionFactory::bgdFactoryCreateViewHook(sBGDViewInfo& info, const std::string& skin) {
    NodePtr view = SessionViewCreator::create(info);
    noteAdaptiveView(view.get());
    return view ? view : GuiManager::getInstance().bgdFactoryCreateViewHook(info, skin);
}

BGDFactory::NodePtr GameSessionFactory::bgdFactoryCreateNodeHook(const Path& path, sBGDNodeInfo& info, const std::string& skin) {
    NodePtr node = createGameNode(info);
    if (!node) node = GuiManager::getInstance().bgdFactoryCreateNodeHook(path, info, skin, session_.get());
    if (!node && session_) node = session_->onBGDFactoryCreateNodeHook(path, info, skin);
    return node;
}

BGDFactory::NodePtr GameSessionFactory::createGameNode(sBGDNodeInfo& info) {
    if (info.customId.empty()) return nullptr;
    if (GameSession::isSessionID(info.customId)) return createSession();
    if (GameCloseup::isCloseupID(info.customId)) return createCloseup();
    NodePtr node = SessionNodeCreator::create(info);
    noteAdaptiveView(node.get());
    return node;
}

BGDFactory::NodePtr GameSessionFactory::createSession() {
    const auto session = sessionCreationEnabled_ && !session_ ? engine::make<GameSession>() : nullptr;
    if (!session) return nullptr;
    session_ = session;
    if (SessionLogic* logic = std::exchange(logic_, nullptr)) {
        logic->setGameSession(session.get());
        session->pushSaveTag(logic->getSessionSaveKey());
    }
    return session;
}

BGDFactory::NodePtr GameSessionFactory::createCloseup() {
    const auto closeup = engine::make<GameCloseup>();
    if (closeup && session_) session_->onFactoryCreateCU(*closeup);
    return closeup;
}

void GameSessionFactory::noteAdaptiveView(Node* node) {
    if (!adaptiveView_) adaptiveView_ = dynamic_cast<UIAdaptiveView*>(node);
}

// --- Following the build

bool GameSessionFactory::bgdFactorySetupNodeConstructInfo(Node* node, sBGDNodeConstructInfo& info) {
    if (node->getCustomID() == "LANGUAGE_CONTAINER") languageContainer_ = node;
    const bool handled = GuiManager::getInstance().bgdFactorySetupNodeConstructInfo(node, info);
    if (!handled) noteAdaptiveView(node);
    return handled;
}

bool GameSessionFactory::bgdFactoryNodeSkipped(const Path& path, sBGDNodeInfo& info, const std::string& skin) {
    if (info.customId == "LANG_CONTAINER_ELEMENT") {
        saveLanguageDependentNodeInfoIfNeeded(info);
        return false;
    }
    if (session_ && !session_->onBGDFactoryNodeSkipped(path, info)) return false;
    return GuiManager::getInstance().bgdFactoryNodeSkipped(path, info, skin);
}

void GameSessionFactory::bgdFactoryNodeConstructed(Node* node) {
    if (node->getCustomID() == "LANGUAGE_CONTAINER") {
        languageContainer_ = nullptr;
        if (auto element = std::exchange(languageElement_, std::nullopt)) extractLanguageDependentNode(std::move(*element), *node);
    }
    if (adaptiveView_.get() == node) adaptiveView_ = nullptr;

    if (GuiManager& gui = GuiManager::getInstance(); gui.isGuiLayerCreating()) {
        gui.bgdFactoryNodeConstructed(node);
    } else {
        if (session_) session_->onBGDFactoryNodeConstructed(*node);
        if (adaptiveView_) adaptiveView_->bgdFactoryNodeConstructed(node);
    }
    if (auto* particles = dynamic_cast<BMagicParticle*>(node)) fitParticles(*particles);
}

void GameSessionFactory::bgdFactoryActionConstructed(const std::string&, Node*, engine::Action* action) {
    SessionLogic* logic = session_ ? session_->getSessionLogic() : nullptr;
    if (auto* sound = dynamic_cast<SoundActionFunc*>(action); sound && logic) sound->setSoundActionListener({logic, session_.get()});

    auto* cue = dynamic_cast<CSAudioFunc*>(action);
    if (!cue) return;
    const GameScene* scene = GameDirector::getInstance().getGameScene();
    CSPlayer* player = scene ? scene->getCSPlayer() : nullptr;
    if (const auto* room = dynamic_cast<LCSessionLogic*>(logic); room && !player) player = room->getCSPlayer();
    if (player) cue->setCSAudioListener({player, player});
}

// --- Signs in several languages: a container describes "sign_en", "sign_fr" and so on, and the one that fits takes its place as "sign"

void GameSessionFactory::saveLanguageDependentNodeInfoIfNeeded(const sBGDNodeInfo& info) {
    const BStringManager* strings = BGameManager::getInstance()->getStringManager();
    if (!languageContainer_ || !strings) return;
    if (info.name.ends_with("_" + BStringManager::getLanguageCodeFromLanguageType(strings->getLanguageType()))) languageElement_ = info;
}

void GameSessionFactory::extractLanguageDependentNode(sBGDNodeInfo info, Node& container) {
    info.params[NT_NODE][NP_CREATE] = true;
    const NodePtr element = SceneHelper::createNodeWithInfo(info, &container);
    if (!element) return;
    element->setName(info.name.substr(0, info.name.rfind('_')));
    if (!container.getParent()) return;
    SceneHelper::changeParentNodeWithPositionRecalc(element.get(), container.getParent());
    container.removeFromParent();
}
