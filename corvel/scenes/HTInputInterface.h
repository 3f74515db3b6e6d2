#pragma once

#include "corvel/scenes/BScene.h"

#include <map>
#include <vector>

// Takes part in the stream of keys and wheel steps. Only those that claimed the highest priority receive it,
// unless one object has taken the single mode and receives it alone.
class HTInputInterface {
public:
    using Keys = BScene::Keys;

    virtual void onHTInputInterfaceActivated() {}
    virtual void onHTInputInterfaceDeactivated() {}
    virtual void onSingleHTInputInterfaceActivated() {}
    virtual void onSingleHTInputInterfaceDeactivated() {}
    virtual void onHTInputKeyPressed(engine::KeyCode key, const Keys& pressed) {}
    virtual void onHTInputKeyReleased(engine::KeyCode key, const Keys& pressed) {}
    virtual void onHTInputMouseScrollUp() {}
    virtual void onHTInputMouseScrollDown() {}
    virtual ~HTInputInterface();

    static void claimInputStream(HTInputInterface* object, int priority);
    static void deactivateInputInterface(HTInputInterface* object);
    static void claimSingleHTInputMode(HTInputInterface* object);
    // Null ends the mode whoever holds it.
    static void deactivateSingleHTInputMode(HTInputInterface* object);

    static void propagadeHTInputKeyPressed(engine::KeyCode key, const Keys& pressed);
    static void propagadeHTInputKeyReleased(engine::KeyCode key, const Keys& pressed);
    static void propagadeHTInputMouseScrollUp();
    static void propagadeHTInputMouseScrollDown();

private:
    bool isRegistered() const;
    template <class Call> static void deliver(Call&& call);

    static std::map<int, std::vector<HTInputInterface*>> sActiveInputIntefaces;
    static HTInputInterface* sActiveSingleInputInteface;

    int priority_ = 0;
};

// A scene that feeds the stream.
class HTScene : public BScene {
public:
    void onKeyPressed(engine::KeyCode key, engine::Event&, const Keys& pressed) override { HTInputInterface::propagadeHTInputKeyPressed(key, pressed); }
    void onKeyReleased(engine::KeyCode key, engine::Event&, const Keys& pressed) override { HTInputInterface::propagadeHTInputKeyReleased(key, pressed); }
    void onMouseScroll(engine::MouseEvent& event) override;
};
