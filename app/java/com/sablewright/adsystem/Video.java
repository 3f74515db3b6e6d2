package com.sablewright.adsystem;

import corvel.desktop.Host;
import corvel.desktop.Network;
import corvel.desktop.Setting;
import java.io.IOException;
import java.net.HttpURLConnection;
import java.nio.charset.StandardCharsets;
import java.util.Map;
import java.util.Set;
import java.util.concurrent.ConcurrentHashMap;

/** Rewarded videos, which nobody sees. A setting says how they end. */
public class Video extends AdModule<Video.IVideo> {
    public interface IVideo {
        void OnVideoLoad(String adUnit, Map<String, String> parameters);
        void OnVideoLoadFailed(String adUnit, Map<String, String> parameters);
        void OnVideoOpen(String adUnit, Map<String, String> parameters);
        void OnVideoOpenFailed(String adUnit, Map<String, String> parameters);
        void OnVideoClose(String adUnit, Map<String, String> parameters);
        void OnVideoReward(String currency, int points, String adUnit, Map<String, String> parameters);
        void OnVideoImpressionSuccess(int provider, String text, Map<String, String> parameters);
        void OnVideoProviderInitialized(int provider, Map<String, String> parameters);
    }

    private static final int PROVIDER = 2; // the one that the game waits for
    private static final String CURRENCY = "video_reward";

    private final Set<String> loaded = ConcurrentHashMap.newKeySet();

    public Video(Communicator communicator, IVideo listener, Map<Integer, Object> parameters) { super(communicator, listener); }

    @Override void start() { tell(100, listener -> listener.OnVideoProviderInitialized(PROVIDER, Map.of())); }

    public boolean IsAvailable(String adUnit) { return loaded.contains(adUnit); }
    public String GetRewardCurrency(String adUnit) { return CURRENCY; }
    public float GetRewardAmount(String adUnit) { return 1; }

    public void Load(String adUnit) {
        note("Load", adUnit);
        later(500, () -> {
            if (!isOnline() || Setting.ADS_VIDEO.text().equals("none")) {
                tell(listener -> listener.OnVideoLoadFailed(adUnit, Map.of("error", "no video")));
                return;
            }
            loaded.add(adUnit);
            tell(listener -> listener.OnVideoLoad(adUnit, Map.of()));
        });
    }

    public void Show(String adUnit) {
        note("Show", adUnit);
        if (!loaded.remove(adUnit)) {
            tell(0, listener -> listener.OnVideoOpenFailed(adUnit, Map.of("error", "not loaded")));
            return;
        }
        tell(100, listener -> {
            listener.OnVideoOpen(adUnit, Map.of());
            listener.OnVideoImpressionSuccess(PROVIDER, adUnit, Map.of("adUnitId", adUnit, "valueInMicros", "5000", "currencyCode", "EUR"));
        });
        final boolean rewarded = Setting.ADS_VIDEO.text().equals("reward");
        tell(1000, listener -> {
            if (rewarded) {
                tellServer();
                listener.OnVideoReward(CURRENCY, 1, adUnit, Map.of());
            }
            listener.OnVideoClose(adUnit, Map.of());
        });
    }

    /** As an ad network does, behind the game's back. */
    private static void tellServer() {
        final String server = Setting.ADS_REWARD_SERVER.text();
        if (server.isEmpty()) return;
        try {
            final HttpURLConnection connection = Network.open("http://" + server + "/video-reward");
            connection.setDoOutput(true);
            connection.setRequestProperty("Content-Type", "text/plain");
            connection.getOutputStream().write(AdSystem.playerId.getBytes(StandardCharsets.UTF_8));
            connection.getInputStream().close();
            connection.disconnect();
        } catch (IOException error) {
            Host.log("The server hasn't taken the reward of a video: " + error);
        }
    }
}
