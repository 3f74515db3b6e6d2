package corvel;

import corvel.desktop.Callbacks;
import corvel.desktop.Device;
import corvel.desktop.Host;
import corvel.desktop.Messages;
import corvel.desktop.Mixer;
import corvel.desktop.Natives;
import corvel.desktop.Recording;
import corvel.desktop.Setting;
import java.io.File;
import java.util.Arrays;

/** The framework's door to the device: files, alerts, device facts and sound. */
public class CorvelAndroid {
    private static native void systemVideoEnd();
    private static native void alertWindowCallback(int tag, int button);

    /** The entries of a folder, each ended by a line feed; those of folders end in "/". */
    public static String androidEnumFolder(String path) {
        final boolean packaged = path.startsWith("assets/") || path.equals("assets");
        final File folder = new File(packaged ? Host.packageFolder() + path.substring("assets".length()) : path);
        final File[] entries = folder.listFiles();
        if (entries == null) return "";
        Arrays.sort(entries);
        final StringBuilder list = new StringBuilder();
        for (File entry : entries) list.append(entry.getName()).append(entry.isDirectory() ? "/\n" : "\n");
        return list.toString();
    }

    /** No video of the system's own is ever shown: it ends at once. */
    public static void systemVideoPlay(String path, String skipText, float x, float y) {
        Recording.note("CorvelAndroid.systemVideoPlay", path, skipText, x, y);
        Callbacks.after(100, () -> Natives.call(CorvelAndroid::systemVideoEnd));
    }

    public static void showSystemAlertWindow(String title, String message, String button0, String button1, String button2, int tag) {
        Messages.ask(title, message, new String[] {button0, button1, button2},
                button -> Natives.call(() -> alertWindowCallback(tag, button)));
    }

    public static void copyToClipboard(String text) { Host.setClipboard(text); }

    public static String getDeviceID() { return Device.identifier("device"); }
    public static String getDeviceName() { return Setting.DEVICE_NAME.text(); }
    public static String getDeviceBrand() { return Setting.DEVICE_BRAND.text(); }
    public static String getDeviceOSVersion() { return Setting.DEVICE_OS_VERSION.text(); }
    public static String getDeviceOSNameVersion() { return Setting.DEVICE_OS.text() + " " + Setting.DEVICE_OS_VERSION.text(); }
    public static boolean androidIsPhoneDevice() { return Setting.DEVICE_IS_PHONE.isOn(); }
    public static float getDiagonalInInches() { return Setting.DEVICE_INCHES.fraction(); }
    public static int getSafeInsetTop() { return Setting.INSET_TOP.number(); }
    public static int getSafeInsetBottom() { return Setting.INSET_BOTTOM.number(); }
    public static int getSafeInsetLeft() { return Setting.INSET_LEFT.number(); }
    public static int getSafeInsetRight() { return Setting.INSET_RIGHT.number(); }

    /** The size is in bytes and has no sign. */
    public static boolean systemIsEnoughSpace(int size) { return Device.freeSpace() >= Integer.toUnsignedLong(size); }

    /** Volumes are 0 to 100, channels 0 to 2. */
    public static void playBackgroundMusic(String path, int volume, boolean loop, int channel) { Mixer.playMusic(path, volume, loop, channel); }
    public static void setPausedBackgroundMusic(boolean paused, int channel) { Mixer.pauseMusic(paused, channel); }
    public static void stopBackgroundMusic(int channel) { Mixer.stopMusic(channel); }
    public static void setBackgroundMusicVolume(int volume, int channel) { Mixer.setMusicVolume(volume, channel); }
    public static boolean isBackgroundMusicPlaying(int channel) { return Mixer.isMusicPlaying(channel); }

    /** One sounding of a sound. With the whole buffer at once, each write replaces what was written before. */
    public static BSound androidCreateSound(int frequency, int channels, int bits, int bufferSize, boolean looped, boolean wholeBuffer) {
        return new BSound(Mixer.createVoice(frequency, channels, bits, looped, wholeBuffer));
    }
}
