#pragma once

class SeasonWindowListener {
public:
    virtual ~SeasonWindowListener() = default;

    virtual void onSeasonShopBtnClicked() {}
};
