package corvel.desktop;

/** Sound and music, mixed and played by engine/host/Mixer.cpp. */
public final class Mixer {
    private Mixer() {}

    public static native void playMusic(String path, int volume, boolean loop, int channel);
    public static native void pauseMusic(boolean paused, int channel);
    public static native void stopMusic(int channel);
    public static native void setMusicVolume(int volume, int channel);
    public static native boolean isMusicPlaying(int channel);

    /** The number by which the other calls know the voice. */
    public static native int createVoice(int frequency, int channels, int bits, boolean looped, boolean wholeBuffer);
    public static native void write(int voice, byte[] samples, int length);
    public static native void setVolume(int voice, float left, float right);
    public static native void setLooped(int voice, boolean looped);
    public static native void play(int voice);
    public static native void stop(int voice);
    public static native void pause(int voice);
    public static native void release(int voice);
    public static native boolean isPlaying(int voice);
}
