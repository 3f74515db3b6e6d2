package corvel.desktop;

/** What the program around the virtual machine does for Java; engine/host/JavaHost.cpp is its other half. */
public final class Host {
    static {
        System.loadLibrary("program"); // the program itself
    }

    private Host() {}

    public static native void log(String line);
    /** The same for what went wrong. */
    public static native void logError(String line);

    /** The folder that holds the game's data. Folders end in "/". */
    public static native String packageFolder();
    /** The folder for everything that is kept. */
    public static native String writableFolder();

    /** Milliseconds since the machine was switched on, sleep included. */
    public static native long upTime();

    public static native void setClipboard(String text);
    /** Whether there is somebody to look at a message. */
    static native boolean hasDisplay();
    /** Shows a message and waits: the number of the button pressed, -1 if it was closed, -2 where nothing can be shown. */
    static native int showMessage(String title, String message, String[] buttons);

    /** Called once, before anything else here. */
    private static void open() {
        Thread.setDefaultUncaughtExceptionHandler((thread, thrown) -> logError(thread.getName() + ": " + thrown));
        com.vuzovederorered.GameActivity.launch();
    }

    private static void close() throws InterruptedException {
        Natives.close();
    }
}
