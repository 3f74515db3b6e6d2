#include "Classes/Resources/SessionCreators.h"

#include "Classes/Data/ById.h"
#include "corvel/view/BGDInfo.h"
#include "engine/scene/Node.h"

#include <array>

namespace {

ById<SessionNodeCreator::Create>& nodeCreators() {
    static ById<SessionNodeCreator::Create> creators;
    return creators;
}

ById<SessionViewCreator::Create>& viewCreators(ViewKey key) {
    static std::array<ById<SessionViewCreator::Create>, 3> creators;
    return creators[static_cast<size_t>(key)];
}

} // namespace

SessionNodeCreator::SessionNodeCreator(std::string_view customID, Create create) { nodeCreators().emplace(customID, create); }

engine::RefPtr<engine::Node> SessionNodeCreator::create(const sBGDNodeInfo& info) {
    const Create* create = findById(nodeCreators(), info.customId);
    return create ? (*create)(info) : nullptr;
}

SessionViewCreator::SessionViewCreator(ViewKey key, std::string_view value, Create create) { viewCreators(key).emplace(value, create); }

engine::RefPtr<engine::Node> SessionViewCreator::create(const sBGDViewInfo& info) {
    const Create* create = findById(viewCreators(ViewKey::ViewID), info.viewId);
    if (!create) create = findById(viewCreators(ViewKey::RootName), info.nodeInfo.name);
    if (!create) create = findById(viewCreators(ViewKey::RootCustomID), info.nodeInfo.customId);
    return create ? (*create)() : nullptr;
}
