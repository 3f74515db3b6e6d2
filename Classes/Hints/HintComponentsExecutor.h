#pragma once

#include "engine/core/RefCounted.h"

#include <map>
#include <string>
#include <vector>

class HintVisualComponentBase;

using HintComponents = std::vector<engine::RefPtr<HintVisualComponentBase>>;

class HintVisualComponentBaseListener {
public:
    virtual ~HintVisualComponentBaseListener() = default;
    virtual void onComponentExecutingFinish(const std::string& name) = 0;
};

class HintComponentsExecutorListener {
public:
    virtual ~HintComponentsExecutorListener() = default;
    virtual void onComponentsExecutingFinish() = 0;
};

// Runs components side by side, started in the order of their names, and tells when the last has finished.
class HintComponentsExecutor : public HintVisualComponentBaseListener {
public:
    explicit HintComponentsExecutor(HintComponentsExecutorListener& listener);
    ~HintComponentsExecutor() override;

    // One without a name gets a number; one whose name is taken is dropped.
    void addExecutingComponent(engine::RefPtr<HintVisualComponentBase> component);
    void executeComponents();
    // The listener hears of neither.
    void interruptComponent(const std::string& name);
    void interruptComponentsExecuting();

    bool isExecutingComponentExist(const std::string& name) const { return components_.contains(name); }
    bool isExecutingComponentsExist() const { return !components_.empty(); }
    bool isComponentsExecuting() const { return executing_; }
    // Whether an item is being highlighted.
    bool isExecutingComponentsByTypeExist() const;

    void onComponentExecutingFinish(const std::string& name) override;

private:
    HintComponentsExecutorListener& listener_;
    std::map<std::string, engine::RefPtr<HintVisualComponentBase>> components_;
    bool executing_ = false;
    int named_ = 0;
};
