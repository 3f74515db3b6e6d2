#include "Classes/Nodes/GameAdapters.h"

namespace {

template <class Adapter> std::vector<std::function<Adapter*()>>& gameAdapters() {
    static std::vector<std::function<Adapter*()>> all;
    return all;
}

} // namespace

void addGameNodeAdapter(std::function<NAdapter*()> create) { gameAdapters<NAdapter>().push_back(std::move(create)); }
void addGameActionAdapter(std::function<AAdapter*()> create) { gameAdapters<AAdapter>().push_back(std::move(create)); }

GameActionTypes::GameActionTypes(std::initializer_list<const AType*> types) {
    for (const AType* type : types) addGameActionAdapter([type] { return new AAGameAction(*type); });
}

void registerGameTypes(BGDManager& views) {
    for (const auto& create : gameAdapters<NAdapter>()) views.addAdapter(create);
    for (const auto& create : gameAdapters<AAdapter>()) views.addActionAdapter(create);
    views.updateAdapters();
}
