#pragma once

#include <string>

// What a dialog needs to charge for its choices. A choice is paid once; asking again is free.
class PaymentSystem {
public:
    virtual bool payForDialogChoice(const std::string& dialogID, const std::string& choiceID) = 0;
    virtual bool isDialogChoicePaid(const std::string& dialogID, const std::string& choiceID) = 0;
    virtual ~PaymentSystem() = default;
};
