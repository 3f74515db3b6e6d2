package com.sablewright.adsystem;

import java.util.Arrays;
import java.util.HashMap;
import java.util.Map;
import java.util.concurrent.atomic.AtomicInteger;
import java.util.function.ObjIntConsumer;

/** Friends who accept every invitation and are always as far as the player. */
public class Friends extends AdModule<Friends.IFriends> {
    public interface IFriends {
        void OnFriendsInviteFailed(int request);
        void OnFriendsInviteResponseReceived(int request, Map<String, Integer> invitations);
        void OnFriendsProgressFailed(int request);
        void OnFriendsProgressReceived(int request, Map<String, byte[]> progress);
        void OnFriendsChallengersFailed(int request);
        void OnFriendsChallengersReceived(int request, String[] challengers);
    }

    private static final int ACCEPTED = 1;

    private final AtomicInteger lastRequest = new AtomicInteger();
    private volatile byte[] progress = {};

    public Friends(Communicator communicator, IFriends listener) { super(communicator, listener); }

    public void SetId(int kind, String id) { note("SetId", kind, id); }
    public void UnsetId(int kind) { note("UnsetId", kind); }

    public void SetProgress(byte[] progress) {
        note("SetProgress", progress.length);
        this.progress = progress;
    }

    public int InviteFriends(int kind, String[] friends, int number) {
        note("InviteFriends", kind, Arrays.toString(friends), number);
        return answer((listener, request) -> listener.OnFriendsInviteResponseReceived(request, forEach(friends, ACCEPTED)),
                IFriends::OnFriendsInviteFailed);
    }

    public int RequestFriendsProgress(String[] friends) {
        note("RequestFriendsProgress", Arrays.toString(friends));
        return answer((listener, request) -> listener.OnFriendsProgressReceived(request, forEach(friends, progress)),
                IFriends::OnFriendsProgressFailed);
    }

    public int GetChallengers() {
        note("GetChallengers");
        return answer((listener, request) -> listener.OnFriendsChallengersReceived(request, new String[] {"anna", "boris"}),
                IFriends::OnFriendsChallengersFailed);
    }

    private int answer(ObjIntConsumer<IFriends> received, ObjIntConsumer<IFriends> failed) {
        final int request = lastRequest.incrementAndGet();
        tell(200, listener -> (isOnline() ? received : failed).accept(listener, request));
        return request;
    }

    private static <Value> Map<String, Value> forEach(String[] friends, Value value) {
        final Map<String, Value> result = new HashMap<>();
        for (String friend : friends) result.put(friend, value);
        return result;
    }
}
