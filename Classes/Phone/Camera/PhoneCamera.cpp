#include "Classes/Phone/Camera/PhoneCamera.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Phone/PhoneViews.h"
#include "Classes/Phone/PhotoStorage.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/TexturesReserver.h"
#include "Classes/SceneTools/BlurNode.h"
#include "Classes/Sessions/QAAChessBoard.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/DrawNode.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Widget.h"

#include <ranges>

using namespace engine;
using namespace phone;

namespace {

constexpr int cornersTag = 0, containerZ = 100, shutterZ = 110;

// Each points outwards.
constexpr struct {
    const char* name;
    Vec2 way;
    float angle;
} corners[] = {{"corner1", {-1, -1}, 270}, {"corner2", {-1, 1}, 0}, {"corner3", {1, 1}, 90}, {"corner4", {1, -1}, 180}};

const sPhoneCameraParams& cameraParams() { return DataManager::getInstance().getPhoneCameraParams(); }

bool checkMainBlurLayer(const BlurNode& layer) {
    const Node* picture = child(layer.getTarget(), "img");
    return picture && picture->getCustomID() == "MAIN";
}

bool isHit(BlurNode& layer, const Vec2& place) {
    Node* picture = child(layer.getTarget(), "img");
    if (!picture) return layer.getBoundingBox().contains(layer.getParent()->convertToNodeSpace(place));
    NModulePolygons* polygons = BGDHelper::getModulePolygons(picture, false);
    if (polygons && !polygons->isPolyExists("POLY")) polygons->convertPercentToOriginalPolyMap(false);
    return polygons && polygons->isPointInPoly("POLY", picture->convertToNodeSpace(place));
}

void markForTestRobots(Node* node) {
    if (!node || !BGameManager::getInstance()->getConfiguration()->getDebugValue("SHOW_QAA_CHESS_BOARDS", BValue::Null).getBool()) return;
    const auto board = QAAChessBoard::create();
    board->initWithDefaultParams();
    board->setupForParent(node);
    board->setHideCondition(QHC_CUSTOM_ACTION);
    board->show();
}

template <class Kind> void discard(WeakPtr<Kind>& node) {
    if (Node* gone = std::exchange(node, nullptr).get()) gone->removeFromParent();
}

const GuiLayerClass<PhoneCamera> phoneCameraClass{"UI_PHONE_CAMERA_SCREEN"};

} // namespace

PhoneCamera::PhoneCamera(const std::string& id) : BaseGuiLayer(id), screenTouches_(TouchListener::create()) { cacheSpecSound(SSG_GUI, "COMICS_FRAME"); }

void PhoneCamera::onSetupCompleted() {
    screen_ = child(this, "screen");
    button_ = child<Widget>(this, "btn_camera");
    inactiveButton_ = child<Widget>(this, "camera_btn_not_active");
    markForTestRobots(button_);
    screenTouches_->onBegan = [this](Touch& touch, Event&) { return onScreenTouchBegan(touch.location); };
    screenTouches_->setEnabled(false);
    if (screen_) Stage::get().events().add(screenTouches_, *screen_);
}

Vec2 PhoneCamera::getBtnCameraWorldPos() { return button_ ? convertToWorldSpace(button_->getPosition()) : Vec2(); }

void PhoneCamera::onWidgetClickUp(Widget* widget) {
    if (widget == button_) onBtnCameraClicked();
    if (widget == inactiveButton_) reportPhoto(eMetricType::CAMERA_TAKEPHOTO_FAIL);
}

void PhoneCamera::reportPhoto(eMetricType event, BValue::Map params) const {
    params.insert({{"photo_group_id", templateID_}, {"photo_id", currentPhotoID_}});
    report(event, params);
}

// --- Templates

void PhoneCamera::openScreenWithParams(const BValue& params) {
    clearTemplate();
    templateID_ = params.at("template").getString();
    if (runTemplate()) return StoryLine::getInstance().notifyStoryPointReached("CAMERA@" + templateID_ + "@START");
    logError("PhoneCamera::runTemplate: \"%s\" has nothing to photograph", templateID_.c_str());
    clearTemplate();
}

// What can't be run is over at once, so that the story goes on.
void PhoneCamera::onPhoneGuiOpened() { template_ ? animCorners() : hidePhone(); }

bool PhoneCamera::runTemplate() {
    template_ = button_ && inactiveButton_ ? DataManager::getInstance().getPhoneCameraTemplateInfo(templateID_) : nullptr;
    container_ = template_ ? createTPLContainer(template_->containerNodeName) : nullptr;
    if (!container_) return false;
    container_->setLocalZ(containerZ);
    container_->setCascadeOpacity(true);
    if (template_->type == PCTT_SELECT_RECT) {
        initializeSelectTextTplNode();
        return !catchers_.empty();
    }
    initializeBlurTplNode(container_.get());
    putPhotoOnTop(template_->receivedPhotoID);
    return true;
}

Node* PhoneCamera::createTPLContainer(const std::string& name) {
    if (!screen_) return nullptr;
    BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    return build(views.getNodeInfo(getID(), name, PlayerProfile::getInstance().getCurrentChapterID()), this, screen_).get();
}

void PhoneCamera::clearTemplate() {
    if (!std::exchange(template_, nullptr)) return;
    stopAllActions();
    unschedule("CloseShutter");
    removeBlurLayers();
    catchers_.clear();
    captured_.clear();
    discard(container_);
    discard(rectContainer_);
    discard(shutter_);
    rectPicked_ = false;
    TexturesReserver::removeUnusedTextures();
}

// --- Focusing

void PhoneCamera::initializeBlurTplNode(Node* container) {
    activatePhotoBtn(false);
    screenTouches_->setEnabled(true);
    for (const RefPtr<Node>& node : Children(container->getChildren())) {
        const int z = node->getLocalZ();
        BlurNode& layer = *layers_.emplace(z, BlurNode::create(node.get()).get())->second;
        layer.setBlurNodeListener(this);
        defocusBlurLayer(layer);
        if (checkMainBlurLayer(layer)) markForTestRobots(child(node.get(), "img"));
    }
    // Without one the shutter would never work.
    if (std::ranges::none_of(layers_, [](const auto& layer) { return checkMainBlurLayer(*layer.second); })) {
        logError("PhoneCamera::initializeBlurTplNode: \"%s\" has no main layer", container->getName().c_str());
        screenTouches_->setEnabled(false);
        activatePhotoBtn(true);
    }
}

void PhoneCamera::removeBlurLayers() {
    for (const auto& [z, layer] : std::exchange(layers_, {})) {
        layer->removeBlurNodeListener();
        layer->removeFromParent();
    }
    focused_ = nullptr;
    runningTransitions_ = 0;
    screenTouches_->setEnabled(false);
}

bool PhoneCamera::isSmoothShaderEnabledForThisNode(const BlurNode& layer) const {
    return template_->notSmoothNodeName.empty() || !layer.getTarget()->getChildByName(template_->notSmoothNodeName);
}

void PhoneCamera::defocusBlurLayer(BlurNode& layer) const { layer.blur(5, 0.003f, 0, isSmoothShaderEnabledForThisNode(layer)); }

bool PhoneCamera::onScreenTouchBegan(const Vec2& place) {
    if (buttonAnimating_ || runningTransitions_ > 0 || !container_ || !isVisibleWithAncestors()) return false;
    if (!container_->getBoundingBox().contains(container_->getParent()->convertToNodeSpace(place))) return false;
    for (BlurNode* layer : layers_ | std::views::values | std::views::reverse) {
        if (!isHit(*layer, place)) continue;
        if (layer != focused_) focusBlurLayer(*layer);
        return true;
    }
    return false;
}

void PhoneCamera::focusBlurLayer(BlurNode& layer) {
    stopSpecSound(SSG_GUI, "PHONE_FOCUS");
    playSpecSound(SSG_GUI, "PHONE_FOCUS");
    const bool isMain = checkMainBlurLayer(layer);
    if (!isMain) {
        button_->setTouchEnabled(false);
        runPhotoBtnChangingAnimation(false);
    }
    focused_ = &layer;
    for (int number = 1; BlurNode* each : std::views::values(layers_)) {
        if (each == &layer) layer.unblur(0.3f, isSmoothShaderEnabledForThisNode(layer));
        else defocusBlurLayer(*each);
        if (each == &layer && !isMain) reportPhoto(eMetricType::CAMERA_FOCUS_FAIL, {{"layer_id", std::to_string(number)}});
        ++number;
    }
    if (isMain) reportPhoto(eMetricType::CAMERA_FOCUS_SUCCESS);
}

void PhoneCamera::onBlurStarted(BlurNode* layer) {
    ++runningTransitions_;
    tellPhoneListeners(&PhoneGuiListener::onBlurStarted, layer);
}

void PhoneCamera::onUnblurStarted(BlurNode* layer) {
    ++runningTransitions_;
    tellPhoneListeners(&PhoneGuiListener::onUnblurStarted, layer);
}

void PhoneCamera::onBlurFinished(BlurNode* layer) {
    --runningTransitions_;
    tellPhoneListeners(&PhoneGuiListener::onBlurFinished, layer);
}

void PhoneCamera::onUnblurFinished(BlurNode* layer) {
    --runningTransitions_;
    tellPhoneListeners(&PhoneGuiListener::onUnblurFinished, layer);
    runPhotoBtnChangingAnimation(checkMainBlurLayer(*layer));
}

void PhoneCamera::runPhotoBtnChangingAnimation(bool activate) {
    if (button_->isVisible() == activate) return;
    buttonAnimating_ = true;
    runAnew(activate ? inactiveButton_ : button_, 0, sequence(scaleTo(0.15, 0.8f), scaleTo(0.15, 1), call([=, this] { activatePhotoBtn(activate); })));
}

void PhoneCamera::activatePhotoBtn(bool active) {
    buttonAnimating_ = false;
    button_->setVisible(active);
    button_->setTouchEnabled(active);
    inactiveButton_->setVisible(!active);
}

// --- Rectangles

void PhoneCamera::initializeSelectTextTplNode() {
    for (const sPhoneCameraCatcherInfo& rect : template_->catchers) {
        if (auto* catcher = child<BCatcherNode>(container_.get(), rect.catcherName)) setCatcher(*catcher);
        else logError("PhoneCamera::initializeSelectTextTplNode: \"%s\" lacks \"%s\"", templateID_.c_str(), rect.catcherName.c_str());
    }
}

void PhoneCamera::setCatcher(BCatcherNode& catcher) {
    catcher.setCatcherNodeListener(this);
    catcher.setIsTouchEnabled(true);
    catchers_.push_back(&catcher);
    markForTestRobots(&catcher);
    const Size size = catcher.getContentSize();
    for (const auto& [name, way, angle] : corners) {
        constexpr char picture[] = "scene_ui/icons/angle.png"; // in a pack, or a file of its own
        const RefPtr<Sprite> packed = Sprite::createWithFrameName(picture), corner = packed ? packed : Sprite::create(picture);
        if (!corner) return;
        const Vec2 inset = corner->getContentSize().toVec() / 2;
        corner->setPosition(way.x < 0 ? inset.x : size.width - inset.y, way.y < 0 ? inset.y : size.height - inset.y);
        corner->setRotation(angle);
        catcher.addChild(corner, 0, name);
    }
}

void PhoneCamera::showCatchers(bool shown) {
    for (BCatcherNode* catcher : catchers_) {
        catcher->setVisible(shown);
        catcher->setIsTouchEnabled(shown);
    }
}

void PhoneCamera::animCorners() {
    stopAllActionsByTag(cornersTag);
    if (!rectPicked_) after(*this, 3, [this] { animCorners(); }, cornersTag);
    for (BCatcherNode* catcher : catchers_)
        for (const auto& corner : corners) {
            const Vec2 out = corner.way * ofScreenHeight(0.01f);
            if (Node* node = child(catcher, corner.name))
                node->runAction(sequence(delay(0.2), repeat(2, sequence(moveBy(0.1, out), delay(0.05), moveBy(0.1, -out), delay(0.05)))));
        }
}

void PhoneCamera::onCatcherNodeTouchBegan(BCatcherNode*, const std::string&, Touch*, Event*) { playSpecSound(SSG_GUI, "COMICS_FRAME"); }

void PhoneCamera::onCatcherNodeTouchEnded(BCatcherNode* catcher, const std::string&, Touch*, Event*) {
    if (!playTrack(catcher, "action")) animBackground(container_->getNodeToParentTransform().apply(catcher->getPosition()));
    showCatchers(false);
    std::erase(catchers_, catcher);
    stopAllActionsByTag(cornersTag);
    rectPicked_ = true;

    const auto& rect = *std::ranges::find(template_->catchers, catcher->getName(), &sPhoneCameraCatcherInfo::catcherName);
    putPhotoOnTop(rect.receivedPhotoID);
    discard(rectContainer_);
    rectContainer_ = createTPLContainer(rect.blurTemplateNodeName);
    if (rectContainer_) initializeBlurTplNode(rectContainer_.get());
    else activatePhotoBtn(true);
}

// Into the picture, which melts into the closer one behind it.
void PhoneCamera::animBackground(const Vec2& point) {
    const float time = cameraParams().backgroundMoveTime;
    const Vec2 rest = container_->getPosition();
    container_->runAction(sequence(spawn(scaleTo(time, 3), moveTo(time, rest + (rest - point) * 3), sequence(delay(time / 2), fadeOut(time / 2))),
                                   hide(), place(rest), callWithNode([](Node& container) {
                                       container.setScale(1);
                                       container.setOpacity(255);
                                   })));
}

// --- Shooting

void PhoneCamera::putPhotoOnTop(const std::string& photoID) {
    if (photoID.empty()) return;
    const std::string& path = BGameManager::getInstance()->getResourceManager()->getResPath(photoID);
    const auto photo = path.empty() ? nullptr : Sprite::create(path);
    if (!photo) return logError("PhoneCamera::setPhoto: There is not any resource for this RES_ID: %s", photoID.c_str());
    photo->setName(photoID);
    captured_.push_back(photo);
    currentPhotoID_ = photoID;
}

void PhoneCamera::onBtnCameraClicked() {
    button_->setVisible(false);
    inactiveButton_->setVisible(false);
    screenTouches_->setEnabled(false);
    playSpecSound(SSG_GUI, "PHONE_TAKE_PICTURE");
    const auto shutter = DrawNode::create();
    shutter->setPosition(screen_->getContentSize().toVec() / 2);
    screen_->addChild(shutter, shutterZ);
    shutter_ = shutter;
    shutterTimeLeft_ = cameraParams().shutterResponseTime;
    schedule("CloseShutter", [this](float seconds) { closeShutter(seconds); });
    tellPhoneListeners(&PhoneGuiListener::onBtnCameraClickedSuccessful);
    reportPhoto(eMetricType::CAMERA_TAKEPHOTO_SUCCESS);
}

void PhoneCamera::closeShutter(float seconds) {
    shutterTimeLeft_ -= seconds;
    if (shutterTimeLeft_ > 0) return drawShutter(shutterTimeLeft_ / cameraParams().shutterResponseTime);
    drawShutter(0);
    unschedule("CloseShutter");
    removeBlurLayers();
    container_->setVisible(true);
    after(*this, 0.3f, [this] { updateCameraState(); });
}

// An iris: a ring around what is still open.
void PhoneCamera::drawShutter(float openShare) {
    constexpr int segments = 100;
    const float outer = screen_->getContentSize().toVec().length() / 2, inner = outer * openShare;
    const auto spoke = [](int i) { return Vec2(std::cos(radians(360.0f * i / segments)), std::sin(radians(360.0f * i / segments))); };
    shutter_->clear();
    for (int i = 0; i < segments; ++i)
        shutter_->drawSolidPolygon(std::array{spoke(i) * inner, spoke(i) * outer, spoke(i + 1) * outer, spoke(i + 1) * inner}, {0.1333f, 0.1569f, 0.1647f, 1});
}

void PhoneCamera::updateCameraState() {
    discard(shutter_);
    if (catchers_.empty()) return hidePhone();
    showCatchers(true);
    animCorners();
}

void PhoneCamera::hidePhone() {
    for (const RefPtr<Sprite>& photo : captured_) {
        PhotoStorage::getInstance().addNewPhotoIDToStore(photo->getName());
        AchievementsManager::getInstance().achieve("ACH_TAKE_PHOTO");
    }
    phone_->createPhotosAnimator(captured_, templateID_);
    phone_->onCameraAllPhotoCaptured();
    clearTemplate();
}
