#include "Classes/Hints/HintComponentsExecutor.h"

#include "Classes/Hints/HintVisualComponentBase.h"

namespace {

void dismiss(HintVisualComponentBase& component) {
    component.setVisualComponentListener(nullptr);
    component.interrupt();
}

} // namespace

HintComponentsExecutor::HintComponentsExecutor(HintComponentsExecutorListener& listener) : listener_(listener) {}

HintComponentsExecutor::~HintComponentsExecutor() { interruptComponentsExecuting(); }

void HintComponentsExecutor::addExecutingComponent(engine::RefPtr<HintVisualComponentBase> component) {
    if (!component) return;
    if (component->getName().empty()) component->setName(std::to_string(++named_));
    if (components_.emplace(component->getName(), component).second) component->setVisualComponentListener(this);
    else dismiss(*component);
}

void HintComponentsExecutor::executeComponents() {
    if (std::exchange(executing_, true)) return;
    // One may finish at once, or end the others.
    for (const auto& [name, component] : std::map(components_))
        if (components_.contains(name)) component->execute();
}

void HintComponentsExecutor::interruptComponent(const std::string& name) {
    if (const auto taken = components_.extract(name)) dismiss(*taken.mapped());
}

void HintComponentsExecutor::interruptComponentsExecuting() {
    executing_ = false;
    named_ = 0;
    for (const auto& [name, component] : std::exchange(components_, {})) dismiss(*component);
}

bool HintComponentsExecutor::isExecutingComponentsByTypeExist() const {
    return std::ranges::any_of(components_, [](const auto& entry) { return entry.second->getType() == HINT_COMP_HIGHLIGHT_ITEM; });
}

void HintComponentsExecutor::onComponentExecutingFinish(const std::string& name) {
    if (!components_.contains(name)) return;
    interruptComponent(name);
    if (!components_.empty()) return;
    interruptComponentsExecuting();
    listener_.onComponentsExecutingFinish();
}
