package corvel.desktop;

import java.io.IOException;
import java.io.Reader;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.Locale;
import java.util.Properties;

/**
 * Everything that can be set about the phone that this desktop pretends to be.
 * A system property of that name comes first, then a line "name=value" in settings.properties in the writable folder.
 */
public enum Setting {
    /** "threads": answers arrive on threads of Java's own, as on a phone. "frames": within the game's frames, in its time. */
    CALLBACKS("callbacks", "threads"),

    /** "online", "offline", or "real" to look at the machine's network. The game's own server may run right here. */
    NETWORK("network", "online"),
    /** Milliseconds without a byte after which a transfer is given up. */
    NETWORK_PATIENCE("network.patience", "20000"),

    /** "ask", or the number of the button that answers every alert. Without a display the first button does. */
    ALERTS("alerts", "ask"),

    /** The file in which the local server leaves the code that it has mailed last, from the writable folder on. */
    MAILBOX("mailbox", "server/players/mailbox"),

    DEVICE_NAME("device.name", "Desktop"),
    DEVICE_MODEL("device.model", "Desktop"),
    DEVICE_BRAND("device.brand", "Tollmere"),
    DEVICE_OS("device.os", System.getProperty("os.name")),
    DEVICE_OS_VERSION("device.os.version", "14"),
    /** A phone, not a tablet. */
    DEVICE_IS_PHONE("device.phone", "true"),
    DEVICE_INCHES("device.inches", "6.1"),
    /** Parts of the screen, in pixels, that its rounded corners and cameras hide. */
    INSET_TOP("inset.top", "0"),
    INSET_BOTTOM("inset.bottom", "0"),
    INSET_LEFT("inset.left", "0"),
    INSET_RIGHT("inset.right", "0"),
    LANGUAGE("language", Locale.getDefault().getLanguage()),
    REGION("region", Locale.getDefault().getCountry().isEmpty() ? "US" : Locale.getDefault().getCountry()),

    APP_PACKAGE("app.package", "com.vuzovederorered.tollmere"),
    APP_VERSION("app.version", "1.0.0"),
    APP_BUILD("app.build", "1"),
    /** Where the player came from: 11 texts separated by commas, or nothing. */
    APP_ATTRIBUTION("app.attribution", ""),
    /** Whether the maker's other game is installed. */
    SIBLING_INSTALLED("sibling.installed", "false"),

    /** Who is logged in at the game service; nobody without an id. */
    PLAYER_ID("player.id", ""),
    PLAYER_NAME("player.name", ""),
    /** Why a login fails. "canceled" makes the game stop asking. */
    PLAYER_ERROR("player.error", ""),

    /** Whether the player agrees to ads when asked. */
    ADS_CONSENT("ads.consent", "true"),
    /** What comes of a rewarded video: "reward", "close" without one, or "none" where there is nothing to load. */
    ADS_VIDEO("ads.video", "reward"),
    /** HOST:PORT of the game's server, which hears of every video that is watched to its end; without one nobody does. */
    ADS_REWARD_SERVER("ads.reward.server", ""),
    /** The button pressed on the maker's own full-screen ad, 0 to install and 1 to close, or "off" without such ads. */
    ADS_INTERSTITIAL("ads.interstitial", "off"),
    /** Points earned outside the game. */
    ADS_POINTS("ads.points", "0"),
    /** What an offer says; there is none without. */
    ADS_OFFER("ads.offer", ""),
    /** Whether another device has saved the player's game. */
    ADS_SAVE_CONFLICT("ads.save.conflict", "false"),
    /** The maker's games that were played on this device, separated by commas. */
    ADS_GAMES_TRIED("ads.games", "");

    private final String name, standard;

    Setting(String name, String standard) {
        this.name = name;
        this.standard = standard;
    }

    public String text() {
        final String property = System.getProperty(name);
        return property != null ? property : file().getProperty(name, standard);
    }

    public boolean isOn() { return text().equals("true"); }

    public int number() { return (int) value(); }

    public float fraction() { return (float) value(); }

    private double value() {
        try {
            return Double.parseDouble(text());
        } catch (NumberFormatException error) {
            Host.logError("The setting " + name + " is no number: " + text());
            return Double.parseDouble(standard);
        }
    }

    private static Properties lines;

    private static synchronized Properties file() {
        if (lines != null) return lines;
        lines = new Properties();
        final Path path = Path.of(Host.writableFolder(), "settings.properties");
        if (!Files.exists(path)) return lines;
        try (Reader reader = Files.newBufferedReader(path)) {
            lines.load(reader);
        } catch (IOException | IllegalArgumentException error) {
            Host.logError("Reading " + path + ": " + error);
        }
        return lines;
    }
}
