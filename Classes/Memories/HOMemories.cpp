#include "Classes/Memories/HOMemories.h"

#include "Classes/Data/ValueFields.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/HiddenObjects/Modes/HOSessionModeBase.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/SessionVisualModifier.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/view/adapters/CreationResource.h"
#include "engine/core/Random.h"
#include "engine/core/Trace.h"

using namespace sessions;

namespace {

const SceneLogic<HOMemories> registration{"HO_MEMORIES", {"HO_MEM_WORDS", "HO_MEM_SILHOUETTES", "HO_MEM_PAIRS"}};

const std::string viewID = "HO_MEMORIES", openingCurtain = "OPEN_HO_MEMORIES";
constexpr int listPanels = 6;
// Each is followed by the next; a rest may be played again first.
constexpr const char* ambientTracks[] = {"idle_1", "action_1", "idle_2", "action_2"};

MemoriesManager& memories() { return MemoriesManager::getInstance(); }
BProfileManager& device() { return *BGameManager::getInstance()->getProfileManager(); }
const auto& anyOf(const auto& list) { return list[engine::randomInt(0, static_cast<int>(std::size(list)) - 1)]; }

std::string getNextSceneAnimationTrack(const std::string& track) {
    if (track.starts_with("idle") && engine::randomInt(0, 1)) return track;
    return ambientTracks[(std::ranges::find(ambientTracks, track) - ambientTracks + 1) % std::ssize(ambientTracks)];
}

} // namespace

HOMemories::HOMemories() {
    GuiManager::getInstance().addGuiManagerListener(this);
    TutorialsSystem::getInstance().addTutorialSystemListener(this);
}

HOMemories::~HOMemories() {
    stopTimer(); // the clock is the HUD's, and stays
}

HOMemories* HOMemories::getCurrent() { return hud() ? dynamic_cast<HOMemories*>(hud()->getSessionLogic()) : nullptr; }

engine::Node* HOMemories::root() const { return getContainer()->getContainerNode(); }

engine::Vec2 HOMemories::toScene(const Vec2& position) const { return BCommonHelper::absolutePos(position, fitsDesignArea_); }

// --- Opening

void HOMemories::onSessionLogicInited(Name sceneID, const BValue::Map& params) {
    GameDirector& director = GameDirector::getInstance();
    MemoriesSpawner& spawner = memories().getSpawner();
    device().setBool("is_ho_in_debug", false);
    SpawnPool::presaveSpawnPool();
    memories().rollDifficulty();
    const GameDirector::eScreenRatio ratio = director.getNearestScreenRatio();
    fitsDesignArea_ = ratio == GameDirector::SR_16X9 || ratio == GameDirector::SR_18_5X9 || ratio == GameDirector::SR_20X9 ||
                      GuiManager::getUISkinAdaptive() == "SQUARE";
    if (params.contains("mode")) {
        const std::string mode = params.at("mode").getString();
        director.setCurrentHOMode(mode.empty() ? HOM_MEM_WORDS : GameDirector::getHOModeFromString(mode));
    }

    spawner.resetRandomizer(device().getString("HO_seed", ""));
    engine::trace("HO scene seed for randomizer: %s", spawner.getRandomizedSeed().c_str());
    std::vector<sMemoriesHOTemplateInfo> templates;
    for (Name name : memories().getHOTemplatesToUse()) templates.push_back(memories().getMemoriesHOTemplate(name));
    ViewsLoader::getInstance().loadSceneView(sceneID, viewID, "");
    const sBGDViewInfo* view = views().getViewInfo(viewID);
    round_ = spawner.spawnRound(zone_.emplace(view ? &view->nodeInfo : nullptr, std::move(templates)));
    HOSessionLogic::onSessionLogicInited(sceneID, params);
}

void HOMemories::onSessionLogicOpened(Name sceneID, const BValue::Map& params, GameSession* session) {
    if (const HOTemplates& zone = memories().getCurrentZoneTemplate(); !zone.empty()) memories().getMemoriesProgress().onPlayTemplate(zone.front());
    runCloudShadowsAnimation();
    if (SessionVisualModifier* look = session->getSessionVisualModifier()) look->setBlurMaskStepDivisor(getSessionParam("blur_mask_step_divisor").getFloat());
    // The last round had the same save key.
    profile().setSessionBool("HINT_USED", false);
    for (int panel = 1; panel <= listPanels; ++panel) profile().setSessionString(getTemplateID() + "!panel_" + std::to_string(panel), "");

    replaceBackgrounds();
    if (getSessionMode()) {
        setupHOGameplayModifier();
        for (const sHOSpawnInfo& item : round_.items) placeSpawnItem(item, false);
    }
    for (const sHOSpawnInfo& decoy : round_.decoys) placeSpawnItem(decoy, true);
    zone_.reset(); // the view may go before the round does
    for (const char* catcher : {"cr_ds_left", "cr_ds_up", "cr_ds_right", "cr_ds_down"}) session->delCatcherNode(catcher);

    // A blitz has more items than it asks for, to have something to swap.
    if (getSessionMode() && HOGameplayModifier::isModifierActive(HOGM_BLITZ)) {
        const int spare = static_cast<int>(BValue(memories().getCurrentItemSpawnerInfo()).at("additional_blitz_items").getFloat());
        getSessionMode()->updateRequiredObjectsCount(GameDirector::getInstance().getCurrentHOMode() == HOM_MEM_PAIRS ? spare / 2 * 2 : spare);
    }
    startTimer();
    startTutorials();
    MetricEventsManager::getInstance().reportEvent(eMetricType::START_MEMORIES_HO, memories().getDefaultMetricParams());
    HOSessionLogic::onSessionLogicOpened(sceneID, params, session);
    if (hud()) hud()->hideDelayedCurtain(openingCurtain);
}

void HOMemories::onSceneCurtainFadeOutFinish(Name curtainID) {
    if (curtainID == openingCurtain) runMusicCollage("LOOP_MEM_HO" + std::to_string(engine::randomInt(1, 3)));
}

void HOMemories::setupHOGameplayModifier() {
    if (const BValue& settings = getHiddenInfo()->additionalInfo; settings.isStringMap()) getSessionMode()->setupGameplayModifier(settings.getValueMap());
    if (memories().getCurrentSceneOrientation() == 1) root()->setScaleX(-root()->getScaleX());
}

// --- The landscape

void HOMemories::replaceBackgrounds() {
    for (size_t i = 0; i < zone_->getTemplates().size(); ++i) {
        const sMemoriesHOTemplateInfo& info = zone_->getTemplates()[i];
        Node* quarter = root()->getChildByName(ZoneLayout::quarters[i].zone);
        const Node* old = NodeHelper::getChild(ZoneLayout::quarters[i].background, quarter);
        const auto picture = engine::Sprite::create();
        if (!old || !showCreationPicture(*picture, BValue::Map{{"Texture", BValue::Map{{"res_id", info.backgroundId}}}})) continue;

        picture->setName("back_" + std::to_string(i) + "_n");
        picture->setPosition(old->getPosition());
        picture->setAnchorPoint(old->getAnchorPoint());
        const int z = old->getLocalZ();
        quarter->removeAllChildren();
        quarter->addChild(picture, z);
        quarter->setLocalZ(-1);
        runSceneAnimations(info.templateId, static_cast<eMemoryTemplatePos>(i + 1));
    }
}

void HOMemories::runSceneAnimations(eHOTemplateID id, eMemoryTemplatePos cell) {
    const std::string skin = MemoriesManager::getSkinIdFromTemplateType(id);
    Node* holder = NodeHelper::getChild("anim_node|" + skin, root());
    Node* animation = NodeHelper::getChild("anim_sakura", holder);
    if (!animation) animation = NodeHelper::getChild("anim_snow", holder);
    if (!animation) return;
    show(holder->getParent(), holder, animation);
    if (const std::optional<Vec2> position = zone_->getAnimationPosition(skin, cell)) holder->setPosition(toScene(*position));
    playSceneAnimation(animation, anyOf(ambientTracks));
}

void HOMemories::playSceneAnimation(Node* animation, Name track) {
    Playing playing = play(animation, track);
    if (playing.seconds() > 0) playing.then([this, animation, track] { playSceneAnimation(animation, getNextSceneAnimationTrack(track)); });
}

// Never the same twice in a row.
void HOMemories::runCloudShadowsAnimation() {
    const std::string lastKey = "LAST_HO_CLOUD_ANIM";
    Node* clouds = root()->getChildByName("anim_cloud_shadow");
    if (!clouds || !getHiddenInfo()) return;
    Strings tracks = textsOf(getHiddenInfo()->additionalInfo.at("cloud_shadow_animations"));
    std::erase(tracks, device().getString(lastKey, ""));
    const std::string track = tracks.empty() ? "" : anyOf(tracks);
    device().setString(lastKey, track);
    device().flushData();
    if (!track.empty()) play(clouds, track);
}
