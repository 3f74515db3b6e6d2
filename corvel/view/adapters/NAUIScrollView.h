#pragma once

#include "corvel/view/NTableAdapter.h"
#include "engine/ui/ScrollView.h"

// Scroll views. The game's own kinds take over everything but their ids and the view itself.
class NAUIScrollView : public NTableAdapter<engine::ScrollView> {
public:
    static NAdapter* create() { return createAdapter<NAUIScrollView>(); }
    NAUIScrollView();

private:
    virtual engine::RefPtr<engine::ScrollView> createScrollView() { return engine::ScrollView::create(); }

    NAdapters createAdapterSchemaInternal() override;
    CreationSchema createCreationSchemaInternal() override;
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override;
};
