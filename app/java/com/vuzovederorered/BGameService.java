package com.vuzovederorered;

import corvel.desktop.Callbacks;
import corvel.desktop.Natives;
import corvel.desktop.Notifications;
import corvel.desktop.Recording;
import corvel.desktop.Setting;
import java.util.TimeZone;

/** The platform's game service: the player's login and achievements, and notifications for later. */
public class BGameService {
    private static final Notifications localPushes = new Notifications("local-pushes");
    private static final Notifications notificationPushes = new Notifications("notification-pushes");

    private static native void authRespond(boolean success, String playerId, String playerName, String error);
    private static native void authRespondWithAccessToken(boolean success, String playerId, String playerName, String error);
    private static native void checkAppVersionsCallback(String installed, String latest);

    private interface LoginAnswer {
        void give(boolean success, String playerId, String playerName, String error);
    }

    public static void authentificatePlayer() { answerLogin(BGameService::authRespond); }
    public static void showGamePlayerLoginView() { answerLogin(BGameService::authRespond); }
    public static void showPlayerLoginView() { answerLogin(BGameService::authRespond); }
    public static void checkAuthentificatedAccessToken() { answerLogin(BGameService::authRespondWithAccessToken); }

    /** The game waits for this at its start: there is always an answer. */
    private static void answerLogin(LoginAnswer answer) {
        final String id = Setting.PLAYER_ID.text(), name = Setting.PLAYER_NAME.text();
        final boolean success = !id.isEmpty();
        final String error = success ? "" : Setting.PLAYER_ERROR.text();
        Callbacks.after(100, () -> Natives.call(() -> answer.give(success, id, name, error)));
    }

    public static void playerLogout() { Recording.note("BGameService.playerLogout"); }
    public static void showAchievementsView() { Recording.note("BGameService.showAchievementsView"); }
    public static void postAchievement(String id, float progress, int count) { Recording.note("BGameService.postAchievement", id, progress, count); }
    public static void setPlayerIdForFirebase(String id) { Recording.note("BGameService.setPlayerIdForFirebase", id); }

    public static void checkAppVersions(String app) {
        final String version = Setting.APP_VERSION.text();
        Callbacks.after(100, () -> Natives.call(() -> checkAppVersionsCallback(version, version)));
    }

    public static void sendLocalPush(String text, float seconds) { localPushes.add(later(seconds), text); }
    public static void sendNotificationPush(String text, float seconds) { notificationPushes.add(later(seconds), text); }
    public static void cancelAllNotificationPushes() { notificationPushes.removeAll(); }

    /** Whatever is scheduled on the device is local. */
    public static void cancelAllLocalPushes() {
        localPushes.removeAll();
        notificationPushes.removeAll();
    }

    private static double later(float seconds) { return System.currentTimeMillis() / 1000.0 + seconds; }

    /** In seconds, summer time included. */
    public static int getLocalTimeZoneOffsetFromGMT() { return TimeZone.getDefault().getOffset(System.currentTimeMillis()) / 1000; }
    public static String getDeviceType() { return Setting.DEVICE_MODEL.text(); }
    public static String getOSVersion() { return Setting.DEVICE_OS_VERSION.text(); }
}
