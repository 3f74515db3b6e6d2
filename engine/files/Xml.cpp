#include "engine/files/Xml.h"

#include <expat.h>

#include <cctype>
#include <memory>
#include <string>
#include <utility>

namespace engine {

namespace {

// Joins the pieces in which the parser hands out one run of text, split at entities and line ends.
struct Reader {
    XmlDelegate& delegate;
    std::string text;

    void flush() {
        if (text.empty()) return;
        const std::string run = std::exchange(text, {});
        delegate.textHandler(run.data(), run.size());
    }
};

Reader& reader(void* data) { return *static_cast<Reader*>(data); }

void onStart(void* data, const char* name, const char** attributes) {
    reader(data).flush();
    reader(data).delegate.startElement(name, attributes);
}

void onEnd(void* data, const char* name) {
    reader(data).flush();
    reader(data).delegate.endElement(name);
}

bool beginsEntity(std::string_view text) {
    const std::string_view name = text.substr(1, text.find(';') - 1);
    return name.starts_with('#') || name == "amp" || name == "lt" || name == "gt" || name == "quot" || name == "apos";
}

bool beginsTag(std::string_view text) {
    return text.size() > 1 && (std::isalpha(static_cast<unsigned char>(text[1])) || text[1] == '/' || text[1] == '!');
}

void onText(void* data, const char* text, int length) { reader(data).text.append(text, static_cast<size_t>(length)); }

} // namespace

bool parseXml(std::string_view text, XmlDelegate& delegate) {
    const std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> parser(XML_ParserCreate(nullptr), XML_ParserFree);
    Reader state{delegate, {}};
    XML_SetUserData(parser.get(), &state);
    XML_SetElementHandler(parser.get(), onStart, onEnd);
    XML_SetCharacterDataHandler(parser.get(), onText);
    const bool sound = XML_Parse(parser.get(), text.data(), static_cast<int>(text.size()), XML_TRUE) == XML_STATUS_OK;
    state.flush();
    return sound;
}

bool parseMarkup(std::string_view text, XmlDelegate& delegate) {
    std::string sound;
    for (; !text.empty(); text.remove_prefix(1)) {
        if (text[0] == '&' && !beginsEntity(text)) sound += "&amp;";
        else if (text[0] == '<' && !beginsTag(text)) sound += "&lt;";
        else sound += text[0];
    }
    return parseXml(sound, delegate);
}

} // namespace engine
