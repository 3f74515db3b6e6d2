#include "Classes/Offers/SpecialOfferButton.h"

void SpecialOfferButton::initSpecialOfferButton() { baseX_ = getPositionX(); }
bool SpecialOfferButton::canBeShown() const { return false; }
void SpecialOfferButton::setHorizontalOffset(float offset) { setPositionX(baseX_ + offset); }
