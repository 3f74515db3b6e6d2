package com.sablewright.adsystemnative;

import java.util.Map;

public class Friends extends Twin implements com.sablewright.adsystem.Friends.IFriends {
    public Friends(long listener) { super(listener); }

    private native void nativeOnFriendsInviteFailed(long listener, int request);
    private native void nativeOnFriendsInviteResponseReceived(long listener, int request, Map<String, Integer> invitations);
    private native void nativeOnFriendsProgressFailed(long listener, int request);
    private native void nativeOnFriendsProgressReceived(long listener, int request, Map<String, byte[]> progress);
    private native void nativeOnFriendsChallengersFailed(long listener, int request);
    private native void nativeOnFriendsChallengersReceived(long listener, int request, String[] challengers);

    @Override public void OnFriendsInviteFailed(int request) {
        tell(listener -> nativeOnFriendsInviteFailed(listener, request));
    }

    @Override public void OnFriendsInviteResponseReceived(int request, Map<String, Integer> invitations) {
        tell(listener -> nativeOnFriendsInviteResponseReceived(listener, request, invitations));
    }

    @Override public void OnFriendsProgressFailed(int request) {
        tell(listener -> nativeOnFriendsProgressFailed(listener, request));
    }

    @Override public void OnFriendsProgressReceived(int request, Map<String, byte[]> progress) {
        tell(listener -> nativeOnFriendsProgressReceived(listener, request, progress));
    }

    @Override public void OnFriendsChallengersFailed(int request) {
        tell(listener -> nativeOnFriendsChallengersFailed(listener, request));
    }

    @Override public void OnFriendsChallengersReceived(int request, String[] challengers) {
        tell(listener -> nativeOnFriendsChallengersReceived(listener, request, challengers));
    }
}
