#include "Classes/Director/Scenes/BaseScene.h"

#include "Classes/Offers/SOffersManager.h"
#include "Classes/Resources/TexturesReserver.h"
#include "Classes/Sessions/GameSessionFactory.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"

BaseScene::BaseScene() { claimInputStream(this, 10); }

void BaseScene::onSceneInit(const BValue&) {
    BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    if (!dynamic_cast<GameSessionFactory*>(views.getFactory())) views.setFactory(new GameSessionFactory, true);
}

void BaseScene::onSceneOpen(const BValue&) { TexturesReserver::removeUnusedTextures(); }

void BaseScene::update(float seconds) {
    HTScene::update(seconds);
    SOffersManager::getInstance().update(seconds);
}

void BaseScene::addCentred(engine::RefPtr<engine::Node> node, int localZ) {
    node->setAnchorPoint({0.5f, 0.5f});
    node->setPosition(getContentSize().toVec() / 2);
    addChild(std::move(node), localZ);
}
