#include "Classes/Resources/TexturesReserverProvider.h"

#include "Classes/Resources/ResourcesManageToolset.h"

#include <algorithm>
#include <utility>

TexturesReserverProvider::TexturesReserverProvider() : TexturesReserverProvider(&ResourcesManageToolset::getInstance().getTexturesReserver()) {}

TexturesReserverProvider::TexturesReserverProvider(ITexturesReserverNotifyer* reserver) : reserver_(reserver) {
    if (reserver_) reserver_->addProvide(this);
}

TexturesReserverProvider::~TexturesReserverProvider() {
    removeAllProviderGroups();
    if (reserver_) reserver_->delProvide(this);
}

sTexturesGroupRequest TexturesReserverProvider::addTexturesGroupForLoad(const std::vector<std::string>& files) {
    if (!reserver_) return {};
    const sTexturesGroupRequest request = reserver_->addTexturesGroupForLoad(files);
    if (request.id >= 0) groups_.push_back(request.id);
    return request;
}

void TexturesReserverProvider::removeTexturesGroup(int id) {
    if (std::erase(groups_, id) > 0) reserver_->removeTexturesGroup(id);
}

void TexturesReserverProvider::stopTexturesGroupLoad(int id) {
    if (isGroupExist(id)) reserver_->stopTexturesGroupLoad(id);
}

void TexturesReserverProvider::continueTexturesGroupLoad(int id) {
    if (isGroupExist(id)) reserver_->continueTexturesGroupLoad(id);
}

bool TexturesReserverProvider::isTexturesGroupLoaded(int id) const { return !isGroupExist(id) || reserver_->isTexturesGroupLoaded(id); }

bool TexturesReserverProvider::isGroupExist(int id) const { return std::ranges::find(groups_, id) != groups_.end(); }

void TexturesReserverProvider::removeAllProviderGroups() {
    for (const int id : std::exchange(groups_, {})) reserver_->removeTexturesGroup(id);
}

void TexturesReserverProvider::notifyGroupLoaded(int id) {
    if (isGroupExist(id)) onGroupLoaded(id);
}

void TexturesReserverProvider::notifyAsyncTextureLoadFail(const std::string& file, const std::vector<int>& groups) {
    if (std::ranges::any_of(groups, [this](int id) { return isGroupExist(id); })) onAsyncTextureLoadFail(file, groups);
}

void TexturesReserverProvider::notifyReserverDestructed() {
    reserver_ = nullptr;
    groups_.clear();
}
