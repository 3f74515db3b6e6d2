#include "Classes/Sessions/SceneTransformationUseView.h"

#include "Classes/Director/Scenes/BaseScene.h"
#include "Classes/Resources/SessionCreators.h"
#include "corvel/game/BGameManager.h"
#include "corvel/scenes/BSceneManager.h"

namespace {

const SessionView<SceneTransformationUseView> sceneTransformedView{ViewKey::RootCustomID, "USE_SCENE_TRANSFORM_VIEW"};

BScene* currentScene() { return BGameManager::getInstance()->getSceneManager()->getCurrentScene(); }

} // namespace

engine::Node* SceneTransformationUseView::getParent() { return currentScene(); }

const engine::Node* SceneTransformationUseView::getParent() const { return currentScene(); }

void SceneTransformationUseView::visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) {
    const auto* scene = dynamic_cast<const BaseScene*>(currentScene());
    UIAdaptiveView::visit(renderer, scene ? scene->getModeViewTransform() : parentTransform);
}
