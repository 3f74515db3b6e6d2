#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Director/Scenes/BaseScene.h"

class BSpineAnimation;
namespace engine {
class Widget;
}

// The scene "test", a developer's workbench: a skeleton held at one moment, and buttons that play, pause, resume and stop a sound.
class TestScene : public BaseScene, public AudioProvider {
public:
    static engine::RefPtr<BScene> create(const BValue& params);
    TestScene();

    void onSceneInit(const BValue& params) override;
    void onSceneOpen(const BValue& params) override;
    void setAnimPercent(float percent);

private:
    void onWidgetEvent(const engine::Widget& button);

    BSpineAnimation* lockAnimation_ = nullptr; // in the view
};
