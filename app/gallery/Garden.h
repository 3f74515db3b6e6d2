#pragma once

#include "engine/scene/Node.h"

#include <string_view>
#include <vector>

class Puppet;
namespace engine {
class ParticleNode;
class RenderTexture;
class Sprite;
}

// A manor at night: layers that move against each other, lights, puppets and particles.
// The pond in front shows the rest once more, upside down and in waves.
class Garden : public engine::Node {
public:
    static engine::RefPtr<Garden> create() { return engine::make<Garden>(); }
    Garden();
    bool init() override;

    // From -1 to 1: which way the onlooker leans.
    void lean(float amount);
    void greet();
    void startle(); // the raven
    void setWind(float strength);
    void celebrate(const engine::Vec2& where);

    void visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) override;

protected:
    ~Garden() override;

private:
    struct Layer {
        engine::RefPtr<engine::Node> node;
        float depth; // how far it moves when the onlooker leans
        engine::Vec2 place;
    };
    engine::Sprite* addLayer(std::string_view picture, const engine::Vec2& place, float depth);
    void addLantern(const engine::Vec2& place, float seconds);
    void addPond();

    std::vector<Layer> layers_;
    engine::RefPtr<engine::Node> world_;
    engine::RefPtr<engine::RenderTexture> reflection_;
    engine::RefPtr<Puppet> cat_, raven_;
    std::vector<engine::RefPtr<engine::Node>> fog_;
};
