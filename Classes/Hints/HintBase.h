#pragma once

#include "Classes/Hints/HintComponentsExecutor.h"
#include "corvel/value/BValue.h"

class GameSession;

// One step that a hint can show, made from its record.
class HintBase {
public:
    virtual ~HintBase() = default;
    virtual void initWithParams(const BValue& params);

    void generateComponents(HintComponents& components) { onGenerateComponents(components); }

    void setHintName(const std::string& name) { name_ = name; }
    const std::string& getName() const { return name_; }
    void setMetricID(const std::string& id) { metricID_ = id; }
    const std::string& getMetricID() const { return metricID_; }
    const std::string& getExecutingSceneName() const { return sceneID_; }

    // A step such as opening a close-up is passed over while that is open.
    bool isSkipableHint() const { return !skipConditions_.empty(); }
    bool isSkipConditionsComplete() const;

    // Of the open close-up, or else the scene's node; empty between scenes.
    static std::string getUpperContainerName();
    static bool isCUOpened(const std::string& name) { return getSession() && getUpperContainerName() == name; }
    static GameSession* getSession();

protected:
    virtual void onGenerateComponents(HintComponents& components) {}

private:
    std::string name_, metricID_ = "01", sceneID_;
    BValue::Map skipConditions_;
};
