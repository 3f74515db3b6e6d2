#include "Classes/Offers/SpecialOfferButton.h"

void SpecialOfferButton::initSpecialOfferButton() {}
bool SpecialOfferButton::canBeShown() const { return false; }
void SpecialOfferButton::setHorizontalOffset(float) {}
