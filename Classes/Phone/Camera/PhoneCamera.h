#pragma once

#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Metrics/MetricType.h"
#include "Classes/Phone/IPhoneScreen.h"
#include "Classes/SceneTools/BlurNodeListener.h"
#include "corvel/nodes/BCatcherNode.h"

#include <map>

struct sPhoneCameraTemplateInfo;
namespace engine {
class DrawNode;
}

// The camera's screen, which the story opens with a template: a picture of blurred layers, of which the player must bring the main
// one into focus before the shutter works. A template with rectangles has such a picture behind each.
class PhoneCamera : public BaseGuiLayer, public IPhoneScreen, private BCatcherNodeListener, private BlurNodeListener {
public:
    explicit PhoneCamera(const std::string& id);

    void openScreenWithParams(const BValue& params) override;
    void closeScreen() override { clearTemplate(); }
    BValue getScreenParams() const override { return BValue::Map{{"template", templateID_}}; }
    void setScreenVisible(bool visible) override { setVisible(visible); }
    void onPhoneGuiOpened() override;
    engine::Vec2 getBtnCameraWorldPos() override;

private:
    using Photos = std::vector<engine::RefPtr<engine::Sprite>>;

    bool onNodeSkipped(const Path&, sBGDNodeInfo&, const std::string&) override { return false; }
    void onSetupCompleted() override;
    void onWidgetClickUp(engine::Widget* widget) override;

    bool runTemplate();
    engine::Node* createTPLContainer(const std::string& name);
    void clearTemplate();
    void reportPhoto(eMetricType event, BValue::Map params = {}) const;

    // --- Focusing
    void initializeBlurTplNode(engine::Node* container);
    void removeBlurLayers();
    bool isSmoothShaderEnabledForThisNode(const BlurNode& layer) const;
    void defocusBlurLayer(BlurNode& layer) const;
    bool onScreenTouchBegan(const engine::Vec2& place);
    void focusBlurLayer(BlurNode& layer);
    void onBlurStarted(BlurNode* layer) override;
    void onUnblurStarted(BlurNode* layer) override;
    void onBlurFinished(BlurNode* layer) override;
    void onUnblurFinished(BlurNode* layer) override;
    void runPhotoBtnChangingAnimation(bool activate);
    void activatePhotoBtn(bool active);

    // --- Rectangles
    void initializeSelectTextTplNode();
    void setCatcher(BCatcherNode& catcher);
    void showCatchers(bool shown);
    void animCorners();
    void onCatcherNodeTouchBegan(BCatcherNode*, const std::string&, engine::Touch*, engine::Event*) override;
    void onCatcherNodeTouchEnded(BCatcherNode* catcher, const std::string&, engine::Touch*, engine::Event*) override;
    void animBackground(const engine::Vec2& point);

    // --- Shooting
    void putPhotoOnTop(const std::string& photoID);
    void onBtnCameraClicked();
    void closeShutter(float seconds);
    void drawShutter(float openShare);
    void updateCameraState();
    void hidePhone();

    engine::Node* screen_ = nullptr;
    engine::Widget *button_ = nullptr, *inactiveButton_ = nullptr;
    engine::RefPtr<engine::TouchListener> screenTouches_;

    std::string templateID_, currentPhotoID_;
    const sPhoneCameraTemplateInfo* template_ = nullptr; // null when it can't be run
    engine::WeakPtr<engine::Node> container_, rectContainer_;
    engine::WeakPtr<engine::DrawNode> shutter_;
    std::multimap<int, BlurNode*> layers_; // from the back
    BlurNode* focused_ = nullptr;
    std::vector<BCatcherNode*> catchers_; // those yet to be picked
    Photos captured_;
    int runningTransitions_ = 0;
    bool buttonAnimating_ = false, rectPicked_ = false;
    float shutterTimeLeft_ = 0;
};
