#pragma once

#include "Classes/Sessions/SessionLogic.h"

// The base of every hidden-object scene's script.
class HOSessionLogic : public SessionLogic {
public:
    ~HOSessionLogic() override;
};
