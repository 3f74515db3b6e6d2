#include "corvel/social/BFacebook.h"

BFacebook& BFacebook::getInstance() {
    static BFacebook facebook;
    return facebook;
}

void BFacebook::facebookInit(unsigned) {}
void BFacebook::facebookLogin(unsigned) {}
void BFacebook::facebookLogout() {}
bool BFacebook::facebookIsLoggedIn() const { return false; }
