#pragma once

#include "adsystem/JavaValues.h"

namespace adsystem {

// The settings that modules are created with: a Java map from numbers to numbers, texts or maps of texts.
class Parameters {
public:
    // Some of the keys; the SDK doesn't say what the others mean.
    enum EKey : int {
        AttributionToken = 0x101,
        ApplicationId = 0x10200,
        ApplicationSecret = 0x10201,
        Language = 0x10202,
        SupportedLanguages = 0x10700, // separated by blanks
    };

    Parameters();

    void Set(int key, int value);
    void Set(int key, std::string_view value);
    void Set(int key, const StringMap& value);

    // An int, a std::string or a StringMap; an empty one if there is none.
    template <class Value> Value Get(int key) const;

    jobject get() const { return map_.get(); }

private:
    java::Object value(int key) const;
    void put(int key, const java::Object& value);

    java::Object map_;
};

} // namespace adsystem
