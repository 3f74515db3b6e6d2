/*
 * Links the Java Banners module with C++: commands go out through the peer that ListenedModule
 * creates, and Java's callbacks come in through the functions that IBanners connects.
 */
#include "adsystem/Banners.h"

#include "adsystem/Native.h"

namespace adsystem {

IBanners::IBanners() {
    // The names have to be those of the native methods declared in Java.
    connect("Banners", this, {
        native<&IBanners::OnBannersOpen>("nativeOnBannersOpen"),
        native<&IBanners::OnBannersClose>("nativeOnBannersClose"),
        native<&IBanners::OnBannersLoaded>("nativeOnBannersLoaded"),
        native<&IBanners::OnBannersLoadFailed>("nativeOnBannersLoadFailed"),
    });
}

Banners::Banners(const Communicator& communicator, const IBanners* listener, const Parameters& parameters)
    : ListenedModule("Banners", communicator, listener, parameters) {}

void Banners::Show() { call("Show", "()V"); }
void Banners::Hide() { call("Hide", "()V"); }
bool Banners::AllowedToShow() const { return call<bool>("AllowedToShow", "()Z"); }

} // namespace adsystem
