/*
 * Loads the pictures and fonts of the current offer's view ahead of its showing and holds them in
 * preloaded_. The view's description is walked as a tree: loadViewRes picks the nodes of a view,
 * recursivelyLoadNodeRes loads what a node needs, and the two call each other where one view
 * contains another.
 */
#include "Classes/Offers/SOffersManager.h"

#include "Classes/Resources/ViewsLoader.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/files/BTCacheWrapper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/render/Texture.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"

// While the stage is free the starter pack's view is taken, while an offer runs its own; in the
// waiting stage no view is chosen.
void SOffersManager::preloadCurrentOfferRes() {
    std::string viewID;
    if (stage_ == SOMS_FREE && offers_.contains("STARTER_PACK")) viewID = offers_.at("STARTER_PACK").viewID;
    if (stage_ == SOMS_RUNNING && isOfferRunning()) viewID = offer_->getViewID();
    std::set<std::string> openViews;
    loadViewRes(viewID, ViewsLoader::getInstance().getUIViewSkin(viewID), openViews);
}

void SOffersManager::loadViewRes(const std::string& viewID, const std::string& skin, std::set<std::string>& openViews) {
    const sBGDViewInfo* view = BGameManager::getInstance()->getBGDManager()->getViewInfo(viewID);
    // openViews holds the views entered on the way down. One that contains itself is stopped here,
    // where it would otherwise recurse without end.
    if (!view || !openViews.insert(viewID).second) return;
    const sBGDNodeInfo& root = view->nodeInfo;
    // The skin's nodes take the place of the root's children; a skin the view doesn't have falls
    // back to those children.
    for (const auto& [name, child] : (root.skins.contains(skin) ? root.skins.at(skin) : root.children).nodes) recursivelyLoadNodeRes(child, openViews);
    // Only the present path counts, so the same view may be entered again elsewhere, perhaps with
    // another skin.
    openViews.erase(viewID);
}

void SOffersManager::recursivelyLoadNodeRes(const sBGDNodeInfo& node, std::set<std::string>& openViews) {
    BGameManager& game = *BGameManager::getInstance();
    if (node.typeId == NT_BGD_VIEW) {
        loadViewRes(node.creation.at("view_id").getString(), node.creation.at("skin_id").getString(), openViews);
    } else if (node.typeId == NT_BM_LABEL) {
        // A label holds its font's pictures.
        if (const sLabelConfig* config = game.getStringManager()->getLabelConfig(node.creation.at("lc_id").getString())) {
            const std::string path = BStringManager::getFontPath(config->fontId);
            if (!preloaded_.contains(path)) preloaded_[path] = engine::Label::create("", engine::BitmapFont{.file = path});
        }
    } else if (node.typeId == NT_SPRITE) {
        const BValue& texture = node.creation.at("Texture");
        const std::string& path = game.getResourceManager()->getResPath(texture.at("res_id").getString());
        if (!path.empty() && !preloaded_.contains(path)) {
            // A frame id means that the picture is part of a pack. The pack's file must be loaded
            // before its texture is asked for.
            const bool isPack = !texture.at("frame_id").checkType(BValue::NONE);
            if (isPack) BTCacheWrapper::getInstance()->loadTexturePackFile(path);
            preloaded_[path] = isPack ? BTCacheWrapper::getInstance()->getTextureForPack(path) : engine::Stage::get().textures().addImage(path);
        }
    }
    // Done for every type of node, as a picture or a label can have children too.
    for (const auto& [name, child] : node.children.nodes) recursivelyLoadNodeRes(child, openViews);
}
