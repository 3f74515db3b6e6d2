package corvel;

import corvel.desktop.Mixer;

/** One sounding of a sound, played by the program's mixer. */
public class BSound {
    private final int voice;

    BSound(int voice) { this.voice = voice; }

    /** Never waits, however long the sound. */
    public void writeSamples(byte[] samples, int length) { Mixer.write(voice, samples, length); }
    public void setVolume(float left, float right) { Mixer.setVolume(voice, left, right); }
    public void setIsLooped(boolean looped) { Mixer.setLooped(voice, looped); }
    public void play() { Mixer.play(voice); }
    public void stop() { Mixer.stop(voice); }
    public void pause() { Mixer.pause(voice); }
    public void release() { Mixer.release(voice); }
    /** Also while it is paused: it will go on. */
    public boolean isPlaying() { return Mixer.isPlaying(voice); }
}
