/*
 * Declares three adapters whose behaviour comes from the table given to the base class. Each has a
 * static create() for registration.
 */
#pragma once

#include "corvel/view/ATableAdapter.h"

// Parameters that other types of action share. None of the three makes an action.

class AAAction : public ATableAdapter {
public:
    static AAdapter* create() { return createAdapter<AAAction>(); }
    AAAction();

private:
    // Null is the regular answer here, as this type exists to be shared and not to be played. The
    // same holds for the two classes below.
    engine::RefPtr<engine::Action> createActionFromInfoInternal(const sBGDActionInfo&, engine::Node*) override { return nullptr; }
};

class AAFiniteTime : public ATableAdapter {
public:
    static AAdapter* create() { return createAdapter<AAFiniteTime>(); }
    AAFiniteTime();

private:
    engine::RefPtr<engine::Action> createActionFromInfoInternal(const sBGDActionInfo&, engine::Node*) override { return nullptr; }
};

class AARelParams : public ATableAdapter {
public:
    static AAdapter* create() { return createAdapter<AARelParams>(); }
    AARelParams();

private:
    engine::RefPtr<engine::Action> createActionFromInfoInternal(const sBGDActionInfo&, engine::Node*) override { return nullptr; }
};
