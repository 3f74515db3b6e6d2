/*
 * Starts flights, owns them while they run and makes their nodes from the templates of its view.
 * Both runAnimation() forms play the sound, pack their arguments and hand a new flight to
 * runAnimationInternal(). The flight calls back for its nodes and once more when it ends, which
 * takes it off flights_.
 */
#include "Classes/Inventory/ResourceAnimator.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Inventory/ResourceAnimation.h"
#include "Classes/Resources/SessionCreators.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"

#include <algorithm>

namespace {

// Must stay above the registration, which reads it while the globals of this file are built from
// top to bottom.
const std::string animatorViewID = "ENERGY_ANIMATOR_LAYER";
const SessionView<ResourceAnimator> resourceAnimatorView{ViewKey::ViewID, animatorViewID};

} // namespace

ResourceAnimator::ResourceAnimator() : AudioProvider(AudioManager::getInstance()) {}

ResourceAnimator::~ResourceAnimator() = default;

void ResourceAnimator::runAnimation(ResourceAnimationListener* listener, bool fly, eGivenResourceType type, bool single, const engine::Vec2& start,
                                    const engine::Vec2& end, const engine::Vec2& control) {
    // Plays with or without fly, and even if the flight then finds nothing to move.
    playFlyAnimSound(type);
    const ResourceAnimation::Params params = {.listener = listener, .fly = fly, .type = type, .single = single, .start = start, .end = end, .control = control};
    runAnimationInternal(std::make_shared<ResourceAnimation>(*this, params));
}

void ResourceAnimator::runAnimation(ResourceAnimationListener* listener, bool fly, eGivenResourceType type, bool single, engine::Node* startNode,
                                    const engine::Vec2& end, engine::Node* parent) {
    playFlyAnimSound(type);
    const ResourceAnimation::Params params = {.listener = listener, .fly = fly, .type = type, .single = single, .end = end, .startNode = startNode, .parent = parent};
    runAnimationInternal(std::make_shared<ResourceAnimation>(*this, params));
}

void ResourceAnimator::runAnimationInternal(const std::shared_ptr<ResourceAnimation>& flight) {
    // Listed before it runs, because a flight that can't start ends within run(). Added
    // afterwards, it would stay in the list for good.
    flights_.push_back(flight);
    flight->run();
}

// Each stop must take its flight off the list, or this never ends. The front is read anew each
// time, since a listener may start or stop others meanwhile.
void ResourceAnimator::stopAllRunningAnimations() {
    while (!flights_.empty()) flights_.front()->forceStop();
}

void ResourceAnimator::onResourceAnimationFinished(ResourceAnimation* flight) {
    std::erase_if(flights_, [flight](const auto& running) { return running.get() == flight; });
}

engine::Node* ResourceAnimator::createAnimNode(eGivenResourceType type, engine::Node* parent) {
    const std::string name = getNodeNameByResAnimType(type);
    // A kind without a template gets a bare node on this layer, whatever the parent.
    if (name.empty()) {
        const auto node = Node::create();
        addChild(node);
        return node.get();
    }
    const sBGDNodeInfo* info = BGameManager::getInstance()->getBGDManager()->getNodeInfo(animatorViewID, name, "");
    // Null if the view lacks the template; the flight then has nothing to move and ends.
    return info ? SceneHelper::createNodeWithInfo(*info, parent ? parent : this).get() : nullptr;
}

std::string ResourceAnimator::getNodeNameByResAnimType(eGivenResourceType type) {
    // Indexed by the enumerator's value, so the order must match the enum: 4 gives "hints", 17
    // "key". From 18 on, the name is empty.
    constexpr const char* templates[] = {"", "energy", "energy_burst_anim", "token", "hints", "", "", "token_boost", "booster", "", "tickets", "shards", "xp",
                                         "booster_level", "tickets_level", "shards_level", "hints_level", "key"};
    const auto number = static_cast<size_t>(type);
    return number < std::size(templates) ? templates[number] : "";
}

// HINTS_LEVEL isn't singled out and sounds like energy, as do all the other kinds.
std::string ResourceAnimator::getFlyAnimSoundID(eGivenResourceType type) {
    if (type == eGivenResourceType::HINTS) return "BUY_HINTS";
    return type == eGivenResourceType::ENERGY_AND_HINTS ? "BUY_BOTH" : "BUY_ENERGY";
}

void ResourceAnimator::playFlyAnimSound(eGivenResourceType type) { playSpecSound(SSG_GUI, getFlyAnimSoundID(type)); }
