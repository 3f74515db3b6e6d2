#include "Classes/Memories/Windows/MemoriesMapWindow.h"

KeyButton* MemoriesMapWindow::getKeyButton() const { return nullptr; }
void MemoriesMapWindow::onPressedBackBtn() {}
