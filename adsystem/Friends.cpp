/*
 * Tells the Java Friends module who the player is and how far he got, and asks it about friends. A
 * request returns its number at once, and the answer or failure comes later through IFriends with
 * the same number, so callers keep it to match the two.
 */
#include "adsystem/Friends.h"

#include "adsystem/Native.h"

namespace adsystem {

IFriends::IFriends() {
    connect("Friends", this, {
        native<&IFriends::OnFriendsInviteFailed>("nativeOnFriendsInviteFailed"),
        native<&IFriends::OnFriendsInviteResponseReceived>("nativeOnFriendsInviteResponseReceived"),
        native<&IFriends::OnFriendsProgressFailed>("nativeOnFriendsProgressFailed"),
        native<&IFriends::OnFriendsProgressReceived>("nativeOnFriendsProgressReceived"),
        native<&IFriends::OnFriendsChallengersFailed>("nativeOnFriendsChallengersFailed"),
        native<&IFriends::OnFriendsChallengersReceived>("nativeOnFriendsChallengersReceived"),
    });
}

void Friends::SetId(int kind, std::string_view id) { call("SetId", "(ILjava/lang/String;)V", kind, id); }
void Friends::UnsetId(int kind) { call("UnsetId", "(I)V", kind); }
// The progress crosses as a plain byte array, and friends' progress comes back to the listener as
// Bytes too.
void Friends::SetProgress(const Bytes& progress) { call("SetProgress", "([B)V", byteArray(progress)); }

int Friends::InviteFriends(int kind, const std::vector<std::string>& friends, int number) {
    return call<int>("InviteFriends", "(I[Ljava/lang/String;I)I", kind, stringArray(friends), number);
}

int Friends::RequestFriendsProgress(const std::vector<std::string>& friends) {
    return call<int>("RequestFriendsProgress", "([Ljava/lang/String;)I", stringArray(friends));
}

// This is the number of the request, not of the challengers, who come through
// OnFriendsChallengersReceived.
int Friends::GetChallengers() { return call<int>("GetChallengers", "()I"); }

} // namespace adsystem
