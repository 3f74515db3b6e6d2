#include "Classes/Director/TimeHelper.h"

#include "Classes/Director/GameDirector.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"

#include <algorithm>
#include <ctime>

namespace TimeHelper {

namespace {

std::string twoDigits(int number) { return (number < 10 ? "0" : "") + std::to_string(number); }

} // namespace

std::string getTimeStr(int seconds, eTimeFormat format) {
    seconds = std::max(seconds, 0);
    const int hours = seconds / 3600;
    const std::string clock = twoDigits(seconds / 60 % 60) + ":" + twoDigits(seconds % 60);
    switch (format) {
    case TF_DAYS: {
        const std::string& day = BGameManager::getInstance()->getStringManager()->getString("TT_TIMER_DAY");
        return std::to_string(hours / 24) + day + " " + std::to_string(hours % 24) + ":" + clock;
    }
    case TF_HOURS: return std::to_string(hours) + ":" + clock;
    case TF_MINUTES: return clock;
    }
    return {};
}

std::string getCurrentDateStr() {
    const std::time_t now = GameDirector::getInstance().getCurrentTime();
    std::tm date{};
    if (!localtime_r(&now, &date)) return {};
    return std::to_string(date.tm_mday) + "/" + std::to_string(date.tm_mon + 1) + "/" + std::to_string(date.tm_year + 1900);
}

} // namespace TimeHelper
