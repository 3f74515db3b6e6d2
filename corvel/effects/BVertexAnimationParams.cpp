#include "corvel/effects/BVertexAnimationParams.h"

#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/files/Xml.h"

#include <string_view>

namespace {

struct FirstElement : engine::XmlDelegate {
    bool seen = false, isAnimation = false;

    void startElement(const char* name, const char** attributes) override {
        if (seen) return;
        seen = true;
        if (std::string_view(name) != "animation") return;
        for (; *attributes; attributes += 2) isAnimation = isAnimation || std::string_view(*attributes) == "numFaces";
    }
};

} // namespace

bool BVertexAnimationParams::isXmlVao(std::string path) {
    if (!engine::lowerCase(path).ends_with(".xml")) return false;
    FirstElement first;
    return engine::parseXml(engine::Files::get().readText(path), first) && first.isAnimation;
}
