#pragma once

#include "Classes/Hints/HintVisualComponentBase.h"

// Gives hints, one at a time: asks its subclass what to show, prepares the scene for that, and shows it.
class HintsServiceBase : public HintComponentsExecutorListener {
public:
    HintsServiceBase() = default;
    ~HintsServiceBase() override;

    // In place of the running one; false where there is nothing to show.
    virtual bool generateHint();
    // Empty while none runs.
    const std::string& getProcessingHintID() const { return processingHintID_; }

    void interruptProcessingHint();
    // The hint ends with its last component, and with the last of its items.
    void interruptHintComponent(const std::string& name);
    void interruptHintToPhone();
    void interruptHintToInvItem(const std::string& itemID);

protected:
    // The id may stay empty.
    virtual void generateHintIDAndVisualComponents(std::string& hintID, HintComponents& components) {}
    virtual void onHintFinishExecuting(const std::string& hintID) {}

private:
    enum class State { Idle, Preparing, Executing };

    // No hint outlasts its scene: it may hold locks until something there has moved.
    struct SceneWatch : MainSessionGuiListener {
        explicit SceneWatch(HintsServiceBase& watching) : service(watching) {}
        void onSceneStartClosing() override { service.interruptProcessingHint(); }
        HintsServiceBase& service;
    };

    void prepareFor(const HintComponents& components);
    void executeProcessingHintComponents();
    void onComponentsExecutingFinish() override;

    std::string processingHintID_;
    State hintState_ = State::Idle;
    HintComponentsExecutor hintExecutor_{*this}, preparationExecutor_{*this};
    SceneWatch sceneWatch_{*this};
};
