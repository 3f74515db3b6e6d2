#pragma once

#include <string>
#include <string_view>
#include <vector>

// Knows whether a single condition holds. Mostly the story line, where a condition is a story point.
class IConditionsChecker {
public:
    virtual ~IConditionsChecker() = default;
    virtual bool checkCondition(const std::string& condition) = 0;
};

// A condition written in a data file: names joined by "!", "&", "|" and parentheses, such as "DLG_CAT@END & !DOOR@OPEN".
// What can't be read as an expression is never reached.
class Goal {
public:
    void setupCheckedExpression(const std::string& expression);
    const std::string& getGoalExpression() const { return expression_; }
    // Not owned; without one no condition holds.
    void setConditionsChecker(IConditionsChecker* checker) { checker_ = checker; }
    bool isReached() const;

private:
    IConditionsChecker* checker_ = nullptr;
    std::string expression_;
    std::vector<std::string> postfix_;
};
