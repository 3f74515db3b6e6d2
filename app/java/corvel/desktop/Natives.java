package corvel.desktop;

import java.util.Set;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.TimeUnit;
import java.util.concurrent.locks.ReentrantReadWriteLock;
import java.util.function.Supplier;

/**
 * The way from Java to the game. Native methods that report something are called through here:
 * one that the program lacks does no harm, and none is called once the program has begun to leave.
 */
public final class Natives {
    private static final ReentrantReadWriteLock gate = new ReentrantReadWriteLock();
    private static final Set<String> missing = ConcurrentHashMap.newKeySet();
    private static volatile boolean closed;

    private Natives() {}

    public static void call(Runnable method) {
        ask(() -> { method.run(); return null; }, null);
    }

    /** The native's answer, or the given one if there is no native to ask. */
    public static <T> T ask(Supplier<T> method, T otherwise) {
        gate.readLock().lock();
        try {
            return closed ? otherwise : method.get();
        } catch (UnsatisfiedLinkError error) {
            if (missing.add(error.getMessage())) Host.log("The program has no native method " + error.getMessage());
            return otherwise;
        } finally {
            gate.readLock().unlock();
        }
    }

    /** Waits for the natives that are being called. */
    static void close() throws InterruptedException {
        final boolean quiet = gate.writeLock().tryLock(2, TimeUnit.SECONDS);
        closed = true;
        if (quiet) gate.writeLock().unlock();
        else Host.logError("Natives.close: a native method doesn't return");
    }
}
