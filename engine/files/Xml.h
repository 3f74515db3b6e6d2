#pragma once

#include <cstddef>
#include <string_view>

namespace engine {

// Hears the pieces of an XML text in their order.
class XmlDelegate {
public:
    virtual ~XmlDelegate() = default;
    // Attributes come as name and value in turn, ended by null.
    virtual void startElement(const char* name, const char** attributes) {}
    virtual void endElement(const char* name) {}
    virtual void textHandler(const char* text, size_t length) {}
};

// False where the text is not well formed; what came before the fault has been delivered.
bool parseXml(std::string_view text, XmlDelegate& delegate);
// The same for texts with tags, as translators write them: "Tom & Anna" and "a < b" mean what they say.
bool parseMarkup(std::string_view text, XmlDelegate& delegate);

} // namespace engine
