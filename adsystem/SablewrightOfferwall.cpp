/*
 * Fetches a list of advertised games from a Java peer, calling it by method name and JNI
 * signature, and registers the listener's methods under their native names. A caller asks for a
 * refresh, reads the count, then copies entries one by one into plain structs.
 */
#include "adsystem/SablewrightOfferwall.h"

#include "adsystem/Native.h"

namespace adsystem {

ISablewrightOfferwall::ISablewrightOfferwall() {
    connect("SablewrightOfferwall", this, {
        native<&ISablewrightOfferwall::OnSablewrightOfferwallLoaded>("nativeOnSablewrightOfferwallLoaded"),
        native<&ISablewrightOfferwall::OnSablewrightOfferwallLoadFailed>("nativeOnSablewrightOfferwallLoadFailed"),
    });
}

SablewrightOfferwall::SablewrightOfferwall(const Communicator& communicator, const ISablewrightOfferwall* listener,
                                           const Parameters& parameters)
    : ListenedModule("SablewrightOfferwall", communicator, listener, parameters) {}

void SablewrightOfferwall::RefreshAdsList() { call("RefreshAdsList", "()V"); }
int SablewrightOfferwall::GetAdCount() const { return call<int>("GetAdCount", "()I"); }

bool SablewrightOfferwall::GetAdByIndex(GameAd& ad, unsigned int index) const {
    constexpr const char* text = "Ljava/lang/String;";
    constexpr const char* gameAd = "com/sablewright/adsystem/SablewrightOfferwall$GameAd";
    // A Java int is signed, so an index above 2147483647 arrives there as a negative number.
    const auto entry = call<java::Object>("GetAdByIndex", "(I)Lcom/sablewright/adsystem/SablewrightOfferwall$GameAd;",
                                          static_cast<int>(index)).as(gameAd);
    if (!entry) return false;
    // From here on the struct is overwritten, even if an empty link then makes the answer false. A
    // null entry leaves it untouched.
    ad.textureType = entry.intField("textureType");
    ad.gameTitle = entry.field("gameTitle", text).text();
    ad.gameDescription = entry.field("gameDescription", text).text();
    ad.texturePath = entry.field("texturePath", text).text();
    ad.link = entry.field("link", "Ljava/net/URL;").text();
    return !ad.link.empty();
}

} // namespace adsystem
