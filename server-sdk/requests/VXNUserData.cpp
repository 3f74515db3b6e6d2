#include "server-sdk/requests/VXNUserData.h"

#include "server-sdk/Manager.h"

namespace VXN::Utils {

VXNUserData::VXNUserData(const Object* parent, void* userData) : Object(parent), userData_(userData) {
    if (GetManager()) GetManager()->AddVXNUserData(this);
}

VXNUserData::~VXNUserData() {
    if (GetManager()) GetManager()->RemoveVXNUserData(this);
}

} // namespace VXN::Utils
