/*
 * Forwards loading, showing and reward questions for an ad unit to a Java peer, and registers the
 * listener's methods for what happens to the video. Nothing is cached here: each question goes to
 * Java anew.
 */
#include "adsystem/Video.h"

#include "adsystem/Native.h"

namespace adsystem {

IVideo::IVideo() {
    // The strings are the names on the Java side, and they needn't equal the C++ ones:
    // OnVideoImpression is bound to a name ending in "ImpressionSuccess".
    connect("Video", this, {
        native<&IVideo::OnVideoLoad>("nativeOnVideoLoad"),
        native<&IVideo::OnVideoLoadFailed>("nativeOnVideoLoadFailed"),
        native<&IVideo::OnVideoOpen>("nativeOnVideoOpen"),
        native<&IVideo::OnVideoOpenFailed>("nativeOnVideoOpenFailed"),
        native<&IVideo::OnVideoClose>("nativeOnVideoClose"),
        native<&IVideo::OnVideoReward>("nativeOnVideoReward"),
        native<&IVideo::OnVideoImpression>("nativeOnVideoImpressionSuccess"),
        native<&IVideo::OnVideoProviderInitialized>("nativeOnVideoProviderInitialized"),
    });
}

Video::Video(const Communicator& communicator, const IVideo* listener, const Parameters& parameters)
    : ListenedModule("Video", communicator, listener, parameters) {}

bool Video::IsAvailable(std::string_view adUnit) const { return call<bool>("IsAvailable", "(Ljava/lang/String;)Z", adUnit); }
void Video::Load(std::string_view adUnit) { call("Load", "(Ljava/lang/String;)V", adUnit); }
void Video::Show(std::string_view adUnit) { call("Show", "(Ljava/lang/String;)V", adUnit); }

std::string Video::GetRewardCurrency(std::string_view adUnit) const {
    return call<std::string>("GetRewardCurrency", "(Ljava/lang/String;)Ljava/lang/String;", adUnit);
}

float Video::GetRewardAmount(std::string_view adUnit) const {
    // The closing F of the signature stands for a Java float and has to agree with call<float>;
    // the listener's reward comes as an int instead.
    return call<float>("GetRewardAmount", "(Ljava/lang/String;)F", adUnit);
}

} // namespace adsystem
