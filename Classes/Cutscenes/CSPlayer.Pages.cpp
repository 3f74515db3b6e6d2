/*
 * Builds the pages of a comic one at a time and puts each in the place of the one before. The
 * descriptions wait in pagesToCome_; showNextPage takes the next as soon as its resources are
 * there, and otherwise leaves the player in WaitingForPage until onResForPagePreloaded calls it
 * again. When no description is left, the player hides.
 */
#include "Classes/Cutscenes/CSPlayer.h"

#include "Classes/Cutscenes/CSResourcesPreloader.h"
#include "Classes/Cutscenes/Nodes/QVCSPage.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/BGDManagerHelper.h"
#include "engine/actions/Changes.h"
#include "engine/core/Log.h"

using engine::Node;
using engine::RefPtr;

void CSPlayer::preparePagesConstructInfo() {
    const sBGDViewInfo* view = BGameManager::getInstance()->getBGDManager()->getViewInfo(getName());
    if (!view) return;
    const auto& children = BGDManagerHelper::getChildrenInfo(view->nodeInfo, getSkinID()).nodes;
    // Asks for each number in turn, since sorted by name "page_10" would come before "page_2".
    // Gaps are passed over, but no number above the count of children is tried.
    for (size_t number = 1; number <= children.size(); ++number) {
        const auto page = children.find("page_" + std::to_string(number));
        if (page == children.end() || page->second.stringTypeId != "CSPage") continue;
        pagesToCome_.push_back(page->second);
        // One that was made with the view would lie under all the others.
        if (Node* early = getChildByName(page->first)) early->removeFromParent();
    }
    if (pagesToCome_.empty()) engine::logError("[CSPlayer] \"%s\" has no pages", getName().c_str());
}

// Gives the children in order of number, not of drawing. Among four children, "frame_1" and
// "frame_3" are both found; among two, "frame_3" would not be.
std::vector<Node*> CSPlayer::filteringNodeList(Node* node, const std::string& prefix) {
    std::vector<Node*> numbered;
    for (size_t number = 1; number <= node->getChildren().size(); ++number)
        if (Node* child = node->getChildByName(prefix + std::to_string(number))) numbered.push_back(child);
    return numbered;
}

CSPlayer::sPageRec CSPlayer::createNextPage() {
    sBGDNodeInfo info = std::move(pagesToCome_.front());
    // The description is used up even if the page fails, so the loop in showNextPage gets further
    // each time. The queue must not be empty.
    pagesToCome_.pop_front();

    BGDFactory& factory = *BGameManager::getInstance()->getBGDManager()->getFactory();
    const RefPtr<Node> node = factory.buildWithAll([&] { return factory.createNodeInstanceFromInfo(info, this); });

    sPageRec page{engine::refCast<QVCSPage>(node), {}};
    if (page.node) {
        factory.setupNodeInstanceFromInfo(node.get(), info, "");
        // Lets the fade-in of the page reach its frames.
        node->setCascadeOpacity(true);
        node->setLocalZ(1);
        node->setAnchorPoint({0.5f, 0.5f});
        node->setPosition(getContentSize().toVec() / 2);
        for (Node* frame : filteringNodeList(node.get(), "frame_")) {
            frame->setCascadeOpacity(true);
            frame->setVisible(false);
            const std::vector<Node*> bubbles = filteringNodeList(frame, "bubble_");
            for (Node* bubble : bubbles) bubble->setVisible(false);
            page.frames.push_back({frame, {bubbles.begin(), bubbles.end()}});
        }
    }
    // A page that is returned has at least one frame, which is why showNextPage may use
    // getCurrentFrame without a check.
    if (!page.frames.empty()) return page;
    engine::logError("[CSPlayer] \"%s\" of \"%s\" has no frames", info.name.c_str(), getName().c_str());
    if (node) node->removeFromParent();
    return {};
}

bool CSPlayer::isResForPageLoaded(const std::string& page) { return !preloader_ || preloader_->preloadCSResForPage(page); }

void CSPlayer::onResForPagePreloaded(const std::string&) {
    // Resources that arrive while another page is still showing change nothing; showNextPage asks
    // for them later.
    if (state_ == State::WaitingForPage) showNextPage();
}

void CSPlayer::showNextPage() {
    const RefPtr<CSPlayer> alive(this);
    state_ = State::WaitingForPage;
    sPageRec next;
    while (!next.node) {
        if (pagesToCome_.empty()) return runPageHideAnimation();
        if (!isResForPageLoaded(pagesToCome_.front().name)) return;
        next = createNextPage();
    }

    // Has to be read before dropPage clears page_.
    const bool isFirst = !page_.node;
    // Only now that the new page is ready does the old one go, so it stays on the screen during
    // the wait.
    dropPage();
    page_ = std::move(next);
    page_.node->setVisible(true);
    state_ = State::ShowingFrame;
    if (isFirst) {
        playerListeners_.each([this](CSPlayerListener& listener) {
            listener.onCSStartShowFirstPage(getName());
            // The first call may have taken the listener off the list.
            if (playerListeners_.contains(&listener)) listener.onCSStartShowFirstPageForMonitoring(getName());
        });
    } else {
        // The button is still the old page's; the new page chooses its own when its first frame
        // has been shown.
        restActiveButton();
        page_.node->setOpacity(0);
        page_.node->runAction(engine::fadeIn(fadeTime));
    }
    // A listener may have changed the state, by hiding the player for instance, and then no frame
    // is started.
    if (state_ == State::ShowingFrame) showFrame(*getCurrentFrame());
}

void CSPlayer::dropPage() {
    if (page_.node) page_.node->removeFromParent();
    page_ = {};
}
