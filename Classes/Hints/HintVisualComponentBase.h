#pragma once

#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Hints/HintComponentsExecutor.h"

class GameSession;
class SessionLogic;
namespace engine {
class Node;
}

enum eHintComponentType {
    HINT_COMP_NONE, HINT_COMP_ZONE, HINT_COMP_HIGHLIGHT_ITEM, HINT_COMP_HIGHLIGHT_PHONE_BTN, HINT_COMP_CIRCLE_TAIL, HINT_COMP_ZOOM_OUT,
    HINT_COMP_TELEPORT_HIGHLIGHT, HINT_COMP_SCENE_ALIGNMENT, HINT_COMP_CLOSE_OPENED_CU, HINT_COMP_SCROLL_INVENTORY,
};

// One thing that a hint shows or does. However it ends, it leaves nothing on the screen.
class HintVisualComponentBase : public engine::RefCounted, public HintComponentsExecutorListener, public MainSessionGuiListener {
public:
    using Ptr = engine::RefPtr<HintVisualComponentBase>;

    eHintComponentType getType() const { return type_; }
    void setName(const std::string& name) { name_ = name; }
    const std::string& getName() const { return name_; }
    void setVisualComponentListener(HintVisualComponentBaseListener* listener) { listener_ = listener; }

    // Before it starts: what must finish first, and what runs in its place.
    void addPrecedingComponent(Ptr component);
    void addSurrogateComponent(Ptr component);

    // What must happen before the hint can be seen; null for nothing.
    virtual Ptr doVisualPreparation() { return nullptr; }
    void execute();
    void interrupt() { cleanup(); }

protected:
    explicit HintVisualComponentBase(eHintComponentType type) : type_(type) {}
    ~HintVisualComponentBase() override;

    virtual void onStartExecuting() {}
    // Also for one that never started.
    virtual void onCleanup() {}
    // The last thing to do: the component may be gone afterwards.
    void onFinishExecuting();
    // The same, a little later.
    void finishAfter(float seconds, const std::string& key);

    // Null between scenes.
    static SessionLogic* getSessionLogic();
    static GameSession* getGameSession();
    // Where its own nodes go; made when first asked for.
    engine::Node* getComponentParentOverGUI();
    engine::Node* getComponentParentOverSession();

private:
    enum class State { New, Preceded, Replaced, Running, Finished };

    void onComponentsExecutingFinish() override;
    void start();
    void cleanup();

    eHintComponentType type_;
    std::string name_;
    State state_ = State::New;
    HintComponentsExecutor surrogates_{*this}, preceding_{*this};
    HintVisualComponentBaseListener* listener_ = nullptr;
    engine::WeakPtr<engine::Node> overGui_, overSession_;
};
