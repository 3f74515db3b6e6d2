#pragma once

#include "adsystem/JavaPeer.h"
#include "adsystem/Listener.h"

namespace adsystem {

enum EFacebookInviteStatus : int {};

class IFriends : public virtual Listener {
public:
    IFriends();
    virtual ~IFriends() { Release(); }

    // Each names the request that it answers. Answers are by the friends' ids.
    virtual void OnFriendsInviteFailed(int request) {}
    virtual void OnFriendsInviteResponseReceived(int request, const std::map<std::string, EFacebookInviteStatus>& invitations) {}
    virtual void OnFriendsProgressFailed(int request) {}
    virtual void OnFriendsProgressReceived(int request, const std::map<std::string, Bytes>& progress) {}
    virtual void OnFriendsChallengersFailed(int request) {}
    virtual void OnFriendsChallengersReceived(int request, const std::vector<std::string>& challengers) {}
};

// Friends who play as well, and how far they are.
class Friends : public ListenedModule {
public:
    Friends(const Communicator& communicator, const IFriends* listener) : ListenedModule("Friends", communicator, listener) {}

    void SetId(int kind, std::string_view id);
    void UnsetId(int kind);
    void SetProgress(const Bytes& progress);

    // These answer the number of the request.
    int InviteFriends(int kind, const std::vector<std::string>& friends, int number);
    int RequestFriendsProgress(const std::vector<std::string>& friends);
    int GetChallengers();
};

} // namespace adsystem
