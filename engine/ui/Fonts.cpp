#include "engine/ui/Fonts.h"

#include "engine/files/Files.h"
#include "engine/text/Label.h"

namespace engine {

void setFont(Label& label, const std::string& name, float size) {
    if (!name.empty() && Files::get().exists(name)) label.setFont(TrueTypeFont{name, size});
    else label.setFont(SystemFont{name, size});
}

} // namespace engine
