package com.sablewright.vxn;

import corvel.desktop.Callbacks;
import corvel.desktop.Device;
import corvel.desktop.Digest;
import corvel.desktop.Host;
import corvel.desktop.Natives;
import corvel.desktop.Network;
import corvel.desktop.Notifications;
import corvel.desktop.Setting;
import corvel.desktop.Store;
import java.io.File;
import java.io.IOException;
import java.nio.charset.StandardCharsets;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.concurrent.atomic.AtomicInteger;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;

/** The server SDK's door to the device. */
public class Utils {
    private static final Store cache = new Store("cache");
    private static final Notifications notifications = new Notifications("server");
    private static final AtomicInteger lastHash = new AtomicInteger();
    private static Callbacks.Pending runnable;

    private static native void Init(Object context);
    private static native void OnFail(long listener, int id, int error);
    private static native void OnFinish(long listener, int id);
    private static native void OnRegisterProgress(long listener, int id, long downloaded, long total);
    private static native void OnInternetConnected();
    private static native void OnInternetDisconnected();
    private static native void OnRunnable();
    private static native void OnInternetConnectionCheck(boolean reachable);
    private static native void OnPushNotificationAction(byte[] message, String action, boolean local, long timestamp);
    private static native void OnCalculatedHash(int request, String hash);
    private static native void OnAdjustDataReceived();

    public static void init(Object context) {
        Natives.call(() -> Init(context));
        watch(Network.isConnected(), GetAdjustAttribution());
    }

    /** Reports what has changed since the last look. */
    private static void watch(boolean wasConnected, String lastAttribution) {
        Callbacks.after(2000, () -> {
            final boolean connected = Network.isConnected();
            final String attribution = GetAdjustAttribution();
            if (connected != wasConnected) Natives.call(connected ? Utils::OnInternetConnected : Utils::OnInternetDisconnected);
            if (!attribution.equals(lastAttribution)) Natives.call(Utils::OnAdjustDataReceived);
            watch(connected, attribution);
        });
    }

    public static void SaveCache(String key, String value) { cache.save(key, value); }
    public static String LoadCache(String key) { return cache.load(key); }
    public static void RemoveCache(String key) { cache.remove(key); }

    public static String GetDataHash(byte[] data) { return Digest.of(data); }
    /** Empty if there is no such file. Paths may leave out the root folder. */
    public static String GetFileHash(String path) {
        final Path below = Path.of(Host.writableFolder() + path);
        return Digest.ofFile(Files.exists(below) ? below : Path.of(path));
    }

    public static int GetFileHashAsync(String path) {
        final int request = lastHash.incrementAndGet();
        Callbacks.work(() -> {
            final String hash = GetFileHash(path);
            Callbacks.soon(() -> Natives.call(() -> OnCalculatedHash(request, hash)));
        });
        return request;
    }

    /** Ends in "/": names are appended as they are. */
    public static String GetPathToRootFolder() { return Host.writableFolder(); }
    public static long GetFreeSpaceOnDevice() { return Device.freeSpace(); }

    /** True if the folder exists afterwards. */
    public static boolean MakeDir(String path) {
        final File folder = Path.of(Host.writableFolder()).resolve(path).toFile();
        return folder.mkdirs() || folder.isDirectory();
    }

    /** The path lies below the root folder, even if it begins with "/". An expected size of 0 is unknown. */
    public static void DownloadFile(long listener, String url, String path, String player, int size, int id) {
        final Download download = new Download(url, path, player, Integer.toUnsignedLong(size));
        Callbacks.work(() -> {
            final int error = download.run((done, total) -> Callbacks.soon(() -> Natives.call(() -> OnRegisterProgress(listener, id, done, total))));
            Callbacks.soon(() -> Natives.call(error == Download.NO_ERROR ? () -> OnFinish(listener, id) : () -> OnFail(listener, id, error)));
        });
    }

    /** There is one timer: a new time replaces the old one. */
    public static synchronized void PostRunnable(int milliseconds) {
        RemoveRunnable();
        runnable = Callbacks.after(milliseconds, () -> Natives.call(Utils::OnRunnable));
    }

    public static synchronized void RemoveRunnable() {
        if (runnable != null) runnable.cancel();
        runnable = null;
    }

    public static boolean IsConnectedToInternet() { return Network.isConnected(); }
    /** 0 none, 1 a network without metering. */
    public static int GetNetworkType() { return Network.isConnected() ? 1 : 0; }

    /** Tries the pages until one answers. */
    public static void CheckInternetConnection(String[] pages, int count) {
        Callbacks.work(() -> {
            final boolean reachable = Network.reachesAny(pages, count);
            Callbacks.soon(() -> Natives.call(() -> OnInternetConnectionCheck(reachable)));
        });
    }

    public static long GetUpTime() { return Host.upTime(); }

    public static String GetPackageName() { return Setting.APP_PACKAGE.text(); }
    public static String GetVersion() { return Setting.APP_VERSION.text(); }
    public static int GetBuild() { return Setting.APP_BUILD.number(); }
    public static String GetDeviceModel() { return Setting.DEVICE_MODEL.text(); }
    public static String GetDeviceOSVersion() { return Setting.DEVICE_OS_VERSION.text(); }
    public static String GetDeviceRegion() { return Setting.REGION.text(); }
    public static String GetDeviceLanguage() { return Setting.LANGUAGE.text(); }
    public static String GetDeviceIdentifier() { return Device.identifier("device"); }
    public static String GetAdvertiserID() { return Device.identifier("advertiser"); }
    public static String GetAppSetID() { return Device.identifier("app-set"); }
    public static String GetAndroidID() { return Device.identifier("android"); }
    public static String GetAdjustAttribution() { return Setting.APP_ATTRIBUTION.text(); }

    public static void ScheduleLocalNotification(String request, long time) { notifications.add(time, request); }
    public static void ScheduleLocalNotification(String first, String second, String third, long time, String last) {
        notifications.add(time, first, second, third, last);
    }
    public static void DismissAllLocalNotifications() { notifications.removeAll(); }

    /**
     * Delivers what the player did with notifications, once: the list in push-actions.json in the writable folder,
     * [{"action": ..., "message": ..., "local": true, "time": 0}, ...].
     */
    public static void CheckPushNotificationActions() {
        final Path path = Path.of(Host.writableFolder(), "push-actions.json");
        if (!Files.exists(path)) return;
        try {
            final JSONArray actions = new JSONArray(Files.readString(path));
            Files.delete(path);
            for (int i = 0; i < actions.length(); ++i) deliver(actions.getJSONObject(i));
        } catch (IOException | JSONException error) {
            Host.logError("Utils.CheckPushNotificationActions: " + error);
        }
    }

    private static void deliver(JSONObject done) {
        final byte[] message = done.optString("message", "").getBytes(StandardCharsets.UTF_8);
        final String action = done.optString("action", "");
        final boolean local = Boolean.TRUE.equals(done.opt("local"));
        final long time = done.opt("time") instanceof Number ? ((Number) done.opt("time")).longValue() : 0;
        Callbacks.soon(() -> Natives.call(() -> OnPushNotificationAction(message, action, local, time)));
    }
}
