/*
 * Routes keys and wheel steps to receivers kept in static lists by priority. deliver() picks the
 * target: the holder of the single mode if there is one, otherwise the list with the highest
 * priority. Lists left empty are removed, so that the last entry of the map is one with receivers.
 * The lists hold plain pointers and own nothing; the destructor takes an object out of all of
 * them.
 */
#include "corvel/scenes/HTInputInterface.h"

#include <algorithm>
#include <utility>

std::map<int, std::vector<HTInputInterface*>> HTInputInterface::sActiveInputIntefaces;
HTInputInterface* HTInputInterface::sActiveSingleInputInteface = nullptr;

HTInputInterface::~HTInputInterface() {
    // Objects withdraw before they go; one that forgot must not be called any more.
    if (sActiveSingleInputInteface == this) sActiveSingleInputInteface = nullptr;
    for (auto list = sActiveInputIntefaces.begin(); list != sActiveInputIntefaces.end();) {
        std::erase(list->second, this);
        list = list->second.empty() ? sActiveInputIntefaces.erase(list) : std::next(list);
    }
}

bool HTInputInterface::isRegistered() const {
    // Looks only in the list of priority_, which claimInputStream() sets when it adds the object.
    const auto list = sActiveInputIntefaces.find(priority_);
    return list != sActiveInputIntefaces.end() && std::find(list->second.begin(), list->second.end(), this) != list->second.end();
}

void HTInputInterface::claimInputStream(HTInputInterface* object, int priority) {
    // An object already listed keeps its priority; to change it, it must withdraw and claim again.
    if (!object || object->isRegistered()) return;
    sActiveInputIntefaces[priority].push_back(object);
    object->priority_ = priority;
    // Called last, when the object is listed with its priority and can be withdrawn by the hook.
    object->onHTInputInterfaceActivated();
}

void HTInputInterface::deactivateInputInterface(HTInputInterface* object) {
    if (!object || !object->isRegistered()) return;
    object->onHTInputInterfaceDeactivated();
    // Looked up only after the hook, which may have changed the map.
    const auto list = sActiveInputIntefaces.find(object->priority_);
    if (list == sActiveInputIntefaces.end()) return;
    std::erase(list->second, object);
    if (list->second.empty()) sActiveInputIntefaces.erase(list);
}

void HTInputInterface::claimSingleHTInputMode(HTInputInterface* object) {
    if (!object || object == sActiveSingleInputInteface) return;
    // The former holder hears of its end before the new one takes over.
    deactivateSingleHTInputMode(nullptr);
    sActiveSingleInputInteface = object;
    object->onSingleHTInputInterfaceActivated();
}

void HTInputInterface::deactivateSingleHTInputMode(HTInputInterface* object) {
    if (!sActiveSingleInputInteface || (object && object != sActiveSingleInputInteface)) return;
    // It may well end its mode itself on hearing this.
    std::exchange(sActiveSingleInputInteface, nullptr)->onSingleHTInputInterfaceDeactivated();
}

template <class Call> void HTInputInterface::deliver(Call&& call) {
    if (sActiveSingleInputInteface) return call(*sActiveSingleInputInteface);
    if (sActiveInputIntefaces.empty()) return;
    // Receivers may come and go meanwhile: the top list is looked up for each.
    const size_t count = sActiveInputIntefaces.rbegin()->second.size();
    // Receivers added meanwhile don't lengthen the round, and the index is checked again in case
    // the list has shrunk. With lists at 1 and 5, the round starts on 5.
    for (size_t i = 0; i < count && !sActiveInputIntefaces.empty(); ++i) {
        const auto& top = sActiveInputIntefaces.rbegin()->second;
        if (i >= top.size()) return;
        call(*top[i]);
    }
}

void HTInputInterface::propagadeHTInputKeyPressed(engine::KeyCode key, const Keys& pressed) {
    deliver([&](HTInputInterface& object) { object.onHTInputKeyPressed(key, pressed); });
}

void HTInputInterface::propagadeHTInputKeyReleased(engine::KeyCode key, const Keys& pressed) {
    deliver([&](HTInputInterface& object) { object.onHTInputKeyReleased(key, pressed); });
}

void HTInputInterface::propagadeHTInputMouseScrollUp() {
    deliver([](HTInputInterface& object) { object.onHTInputMouseScrollUp(); });
}

void HTInputInterface::propagadeHTInputMouseScrollDown() {
    deliver([](HTInputInterface& object) { object.onHTInputMouseScrollDown(); });
}

void HTScene::onMouseScroll(engine::MouseEvent& event) {
    // Only the sign counts: 3 gives one step up, just as 1 does.
    if (event.scroll.y > 0) HTInputInterface::propagadeHTInputMouseScrollUp();
    else HTInputInterface::propagadeHTInputMouseScrollDown();
}
