#include "Classes/Memories/Windows/MemoryWindows.h"

#include "engine/ui/Button.h"

namespace memoryWindows {

void setButtonNumber(engine::Node* node, const std::string& label, int number) {
    using engine::Button;
    setNumber(node, label, number);
    if (auto* button = dynamic_cast<Button*>(node))
        for (const Button::Look look : {Button::Normal, Button::Pressed, Button::Disabled}) setNumber(button->getLook(look), label, number);
}

} // namespace memoryWindows
