/*
 * Builds view roots through the view manager and keeps the stored view size equal to the node's
 * content size, whichever setter is called.
 */
#include "corvel/view/BGDView.h"

#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"

using engine::Size;

engine::RefPtr<BGDView> BGDView::create(const std::string& viewId, const std::string& skin) {
    auto view = engine::refCast<BGDView>(BGameManager::getInstance()->getBGDManager()->createView(viewId, skin, nullptr));
    if (!view || !view->init()) return nullptr;
    // The ids are set here after init(), so a view that fails to load never reaches these setters.
    view->setViewID(viewId);
    view->setSkinID(skin);
    return view;
}

void BGDView::setContentSize(const Size& size) {
    viewSize_ = size;
    Node::setContentSize(size);
}

void BGDView::setViewSize(const Size& size) {
    viewSize_ = size;
    setContentSize(size);
}

void BGDView::setRelativeViewSize(const Size& size) { setViewSize(BCommonHelper::absoluteSize(size, isUseResEars())); }

Size BGDView::getRelativeViewSize() const { return BCommonHelper::percentSize(viewSize_, isUseResEars()); }

void NModuleSetup::initWithType(eNodeType type) {
    NAdapter* adapter = BGameManager::getInstance()->getBGDManager()->getAdapter(type, -1);
    // Null when no adapter is found for the type, so users of getAdapterSchema() must check.
    schema_ = adapter ? adapter->getAdapterSchema() : nullptr;
}
