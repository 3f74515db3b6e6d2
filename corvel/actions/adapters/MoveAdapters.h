#pragma once

#include "corvel/view/ATableAdapter.h"

class AAMoveTo : public ATableAdapter {
public:
    static AAdapter* create() { return createAdapter<AAMoveTo>(); }
    AAMoveTo();

private:
    engine::RefPtr<engine::Action> createActionFromInfoInternal(const sBGDActionInfo& info, engine::Node* node) override;
};

class AADelayTime : public ATableAdapter {
public:
    static AAdapter* create() { return createAdapter<AADelayTime>(); }
    AADelayTime();

private:
    engine::RefPtr<engine::Action> createActionFromInfoInternal(const sBGDActionInfo& info, engine::Node* node) override;
};
