#pragma once

#include "corvel/view/NAdapter.h"
#include "engine/scene/Node.h"

// The root of every view, nested ones included.
class BGDView : public engine::Node {
public:
    // Null where the view isn't loaded or its root is of another kind. Not added to any parent.
    static engine::RefPtr<BGDView> create(const std::string& viewId, const std::string& skin);

    void setViewID(const std::string& id) { viewId_ = id; }
    const std::string& getViewID() const { return viewId_; }

    void setContentSize(const engine::Size& size) override;
    void setViewSize(const engine::Size& size);
    const engine::Size& getViewSize() const { return viewSize_; }
    // As a fraction of the screen's design size.
    void setRelativeViewSize(const engine::Size& size);
    engine::Size getRelativeViewSize() const;

    // Whether each skin is saved in a file of its own.
    void setSplitSkinsEnabled(bool enabled) { splitSkins_ = enabled; }
    bool isSplitSkinsEnabled() const { return splitSkins_; }

private:
    engine::Size viewSize_;
    std::string viewId_;
    bool splitSkins_ = false;
};

// Ties a node to the adapters of a type.
class NModuleSetup : public engine::NodeModule {
public:
    explicit NModuleSetup(eNodeType type) { initWithType(type); }
    void initWithType(eNodeType type);
    const NAdapters* getAdapterSchema() const { return schema_; }

private:
    const NAdapters* schema_ = nullptr;
};
