#include "Classes/Nodes/IdParams.h"
#include "Classes/Nodes/QVSceneTeleport.h"

namespace {

using Teleport = QVSceneTeleport;

const ParamIdsByType drawColors{{NT_DRAW_NODE, {3, 4, 5}}};
const ParamIds storedTeleportParams{12, 8, 1, 5, 4, 3, 7, 10, 11, 9, 2, 0};

const NTypeInfo teleportInfo{
    .type = NT_SCENE_TELEPORT, .name = "QVSceneTeleport", .schema = {NT_SCENE_TELEPORT, NT_DRAW_NODE, NT_NODE},
    .edit = {12, 8, 1, 5, 4, 3, 6, 7, 10, 11, 9, 2, 0}, .save = storedTeleportParams, .crossTarget = storedTeleportParams,
    .hiddenInEdit = drawColors, .hiddenInSave = drawColors, .hiddenInCrossTarget = drawColors, .defaults = heldAt(0.5f),
};
const std::vector<NParam<Teleport>> teleportParams{
    idParam("scene_id", &Teleport::setTeleportSceneID, &Teleport::getTeleportSceneID),
    idParam("fake_with_item", &Teleport::setFakeWithItem, &Teleport::getItemIDForFake),
    param("enabled", false, &Teleport::setIsTeleportEnabled, &Teleport::isTeleportEnabled),
    param("tp_pos_x", 0.5f, [](Teleport& n, float x) { n.setParticleRelPos({x, n.getParticleRelPos().y}); }, [](Teleport& n) { return n.getParticleRelPos().x; }, 0.01f),
    param("tp_pos_y", 0.5f, [](Teleport& n, float y) { n.setParticleRelPos({n.getParticleRelPos().x, y}); }, [](Teleport& n) { return n.getParticleRelPos().y; }, 0.01f),
    param("tp_scale", 1.0f, &Teleport::setParticleScale, &Teleport::getParticleScale, 0.01f),
    {"lock_anim", PK_BOOL, true, nullptr, nullptr},
    param("to_prev_scene", false, &Teleport::setIsTeleportToPrevScene, &Teleport::isTeleportToPrevScene),
    param("delegate_touches", false, &Teleport::setIsTouchDelegated, &Teleport::isTouchDelegated),
    listParam("transition_effect", eTransitionEffectType::NONE, &Teleport::setTransitionEffectType, &Teleport::getTransitionEffectType,
              {{"NONE", 0}, {"ZOOM", 1}, {"FISHEYE", 2}}),
    param("transition_sound", "", &Teleport::setTransitionSoundID, &Teleport::getTransitionSoundID),
    param("transition_rainy_sound", "", &Teleport::setTransitionRainySoundID, &Teleport::getTransitionRainySoundID),
    param("swallow_touches", true, &Teleport::setIsSwallowTouches, &Teleport::isSwallowTouches),
};

class NAQVSceneTeleport : public NAGameNodeWithIds<Teleport> {
public:
    NAQVSceneTeleport() : NAGameNodeWithIds(teleportInfo, teleportParams, {{0, "NONE", sceneIds}, {1, "DISABLED", itemIds}}) {}
};
const GameNodeAdapter<NAQVSceneTeleport> teleportAdapter;

} // namespace
