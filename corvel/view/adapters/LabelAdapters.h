#pragma once

#include "corvel/view/NTableAdapter.h"
#include "engine/text/Label.h"

// What labels of every kind have in common.
class NALabel : public NTableAdapter<engine::Label> {
public:
    static NAdapter* create() { return createAdapter<NALabel>(); }
    NALabel();

private:
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override { return nullptr; }
};

// Font and text from a label configuration: a bitmap font.
class NABMLabel : public NTableAdapter<engine::Label> {
public:
    static NAdapter* create() { return createAdapter<NABMLabel>(); }
    NABMLabel();

private:
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override;
};

// The same with a TrueType font.
class NATTFLabel : public NTableAdapter<engine::Label> {
public:
    static NAdapter* create() { return createAdapter<NATTFLabel>(); }
    NATTFLabel();

private:
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override;
};

// Font and text as the view names them: a font of the device.
class NASysLabel : public NTableAdapter<engine::Label> {
public:
    static NAdapter* create() { return createAdapter<NASysLabel>(); }
    NASysLabel();

private:
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override;
};
