package com.sablewright.adsystem;

import java.net.MalformedURLException;
import java.net.URL;
import java.util.List;
import java.util.Map;

/** The maker's other games. */
public class SablewrightOfferwall extends AdModule<SablewrightOfferwall.ISablewrightOfferwall> {
    public interface ISablewrightOfferwall {
        void OnSablewrightOfferwallLoaded(int count);
        void OnSablewrightOfferwallLoadFailed();
    }

    public static class GameAd {
        public int textureType;
        public URL link;
        public String gameTitle, texturePath, gameDescription;

        GameAd(String title, String description, String link) {
            gameTitle = title;
            gameDescription = description;
            texturePath = title + ".png";
            try {
                this.link = link == null ? null : new URL(link);
            } catch (MalformedURLException error) {
                throw new IllegalArgumentException(error);
            }
        }
    }

    private volatile List<GameAd> ads = List.of();

    public SablewrightOfferwall(Communicator communicator, ISablewrightOfferwall listener, Map<Integer, Object> parameters) {
        super(communicator, listener);
    }

    public void RefreshAdsList() {
        note("RefreshAdsList");
        later(200, () -> {
            if (!isOnline()) {
                tell(ISablewrightOfferwall::OnSablewrightOfferwallLoadFailed);
                return;
            }
            ads = List.of(new GameAd("Lantern", "Light the way home", "https://ads.example/lantern"), new GameAd("Raven", "Coming soon", null));
            tell(listener -> listener.OnSablewrightOfferwallLoaded(ads.size()));
        });
    }

    public int GetAdCount() { return ads.size(); }
    public GameAd GetAdByIndex(int index) { return index >= 0 && index < ads.size() ? ads.get(index) : null; }
}
