#pragma once

class LoadingScreenListener {
public:
    virtual ~LoadingScreenListener() = default;

    // The player has tapped to go on, and the screen has gone dark.
    virtual void onLoadingScreenAnyTapLogicFinish() {}
};
