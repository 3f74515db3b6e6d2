#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Inventory/IResourceAnimationController.h"
#include "Classes/Inventory/ResourceAnimationListener.h"
#include "corvel/view/BGDView.h"

#include <memory>
#include <string>
#include <vector>

// Flies gains to their counters, above all else in the HUD. Its view, "ENERGY_ANIMATOR_LAYER", holds the icons of each kind.
// A flight changes no amount. Without fly only the counter lights up; single sends one icon instead of a handful.
class ResourceAnimator : public BGDView, public IResourceAnimationController, public AudioProvider {
public:
    ResourceAnimator();
    static engine::RefPtr<ResourceAnimator> create() { return engine::make<ResourceAnimator>(); }

    // Between points of the world. A control point other than the origin bends the way of every icon alike.
    void runAnimation(ResourceAnimationListener* listener, bool fly, eGivenResourceType type, bool single, const engine::Vec2& start,
                      const engine::Vec2& end, const engine::Vec2& control = {});
    // From a node, which may name the exact place in a graph. Most kinds find their end by themselves.
    void runAnimation(ResourceAnimationListener* listener, bool fly, eGivenResourceType type, bool single, engine::Node* startNode,
                      const engine::Vec2& end = {}, engine::Node* parent = nullptr);
    void stopAllRunningAnimations();
    bool hasRunningAnimations() const { return !flights_.empty(); }

    static std::string getNodeNameByResAnimType(eGivenResourceType type);
    static std::string getFlyAnimSoundID(eGivenResourceType type);
    void playFlyAnimSound(eGivenResourceType type);

    void onResourceAnimationFinished(ResourceAnimation* flight) override;
    engine::Node* createAnimNode(eGivenResourceType type, engine::Node* parent) override;

protected:
    ~ResourceAnimator() override;

private:
    void runAnimationInternal(const std::shared_ptr<ResourceAnimation>& flight);

    std::vector<std::shared_ptr<ResourceAnimation>> flights_;
};
