package com.sablewright.adsystem;

import corvel.desktop.Recording;

/** The ad and offer SDK, played without ad networks and servers. */
public class AdSystem {
    private static final AdSystem instance = new AdSystem();

    private final Privacy privacy = new Privacy();

    private AdSystem() {}

    public static AdSystem GetInstance() { return instance; }
    public Privacy GetPrivacy() { return privacy; }
    public String GetVersion() { return "desktop"; }

    /** Answers come on their own threads here: nothing waits. */
    public int ExecuteCallbacks() { return 0; }

    static volatile String playerId = "";

    public void SetPlayerId(String id) {
        Recording.note("AdSystem.SetPlayerId", id);
        playerId = id;
    }

    public void SetPlayerIdForProvider(String id, int provider) { Recording.note("AdSystem.SetPlayerIdForProvider", id, provider); }
    public void SetRemotePushNotificationsToken(String token) { Recording.note("AdSystem.SetRemotePushNotificationsToken", token); }
}
