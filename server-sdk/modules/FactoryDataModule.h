#pragma once

#include "server-sdk/Factory.h"
#include "server-sdk/modules/BaseModule.h"
#include "server-sdk/requests/ResponseData.h"

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

namespace VXN::Modules {

// Holds exactly the objects that the latest answer listed in its section.
template <class Kind> class FactoryDataModule : public BaseModule {
public:
    // What an entry must have to be of use.
    struct Entry {
        const char* identifier;
        std::vector<const char*> texts, numbers;
    };

    FactoryDataModule(Object* parent, const char* name, const char* section, Entry entry)
        : BaseModule(parent, name), section_(section), entry_(std::move(entry)) {}

    Utils::Factory<Kind>& GetFactory() { return factory_; }

    void OnResponse(Utils::ResponseData* response) override {
        const Json& section = MemberOf(response->GetData(), section_);
        if (section.is_null()) {
            if (ShouldClear(response)) factory_.Clear();
        } else if (section.is_array()) {
            factory_.Retain(CreateAll(section, false));
        } else {
            LogWarning("Modules::%s('<red>%s is not a list</>')", GetName().c_str(), section_);
        }
    }

    virtual void LoadFromCache(const Json& entries) {
        if (entries.is_array()) CreateAll(entries, true);
    }
    // Whether an answer without the section means that there is nothing left.
    virtual bool ShouldClear(Utils::ResponseData* response) { return true; }

protected:
    const char* GetSection() const { return section_; }

private:
    std::vector<std::string> CreateAll(const Json& entries, bool fromCache) {
        std::vector<std::string> identifiers;
        for (const Json& entry : entries) {
            const std::string identifier = TextOf(entry, entry_.identifier);
            if (IsComplete(entry) && factory_.Create(identifier, entry, fromCache))
                identifiers.push_back(identifier);
            else
                LogWarning("Modules::%s('<red>skipped</>', '%s')", GetName().c_str(), ToLogText(entry).c_str());
        }
        return identifiers;
    }

    bool IsComplete(const Json& entry) const {
        return MemberOf(entry, entry_.identifier).is_string() &&
               std::all_of(entry_.texts.begin(), entry_.texts.end(),
                           [&](const char* key) { return MemberOf(entry, key).is_string(); }) &&
               std::all_of(entry_.numbers.begin(), entry_.numbers.end(),
                           [&](const char* key) { return MemberOf(entry, key).is_number(); });
    }

    const char* section_;
    Entry entry_;
    Utils::Factory<Kind> factory_;
};

} // namespace VXN::Modules
