package corvel.desktop;

import java.util.ArrayList;
import java.util.List;
import java.util.PriorityQueue;
import java.util.concurrent.ExecutorService;
import java.util.concurrent.Executors;
import java.util.concurrent.ScheduledExecutorService;
import java.util.concurrent.TimeUnit;

/** Answers that Java gives later, and slow work beside the game. */
public final class Callbacks {
    /** An answer on its way. */
    public static final class Pending implements Comparable<Pending> {
        private final double due; // in milliseconds of the game's time
        private final long number;
        private Runnable answer;

        private Pending(double due, long number, Runnable answer) {
            this.due = due;
            this.number = number;
            this.answer = answer;
        }

        /** It won't be given, unless it is being given right now. */
        public synchronized void cancel() { answer = null; }

        private void give() {
            final Runnable given;
            synchronized (this) {
                given = answer;
                answer = null;
            }
            if (given == null) return;
            try {
                given.run();
            } catch (RuntimeException | Error error) {
                Host.logError("A callback failed: " + error);
            }
        }

        @Override public int compareTo(Pending other) {
            return due != other.due ? Double.compare(due, other.due) : Long.compare(number, other.number);
        }
    }

    private static final ScheduledExecutorService timer = Executors.newSingleThreadScheduledExecutor(work -> thread("callbacks", work));
    private static final ExecutorService workers = Executors.newCachedThreadPool(work -> thread("worker", work));

    // For answers that wait for the game's frames.
    private static final PriorityQueue<Pending> waiting = new PriorityQueue<>();
    private static double now;
    private static long count;

    private Callbacks() {}

    public static Pending soon(Runnable answer) { return after(0, answer); }

    /** Answers are given one at a time, in the order they are due. */
    public static Pending after(long milliseconds, Runnable answer) {
        final boolean inFrames = Setting.CALLBACKS.text().equals("frames");
        synchronized (waiting) {
            final Pending pending = new Pending(now + milliseconds, ++count, answer);
            if (inFrames) waiting.add(pending);
            else timer.schedule(pending::give, milliseconds, TimeUnit.MILLISECONDS);
            return pending;
        }
    }

    /** Runs on a thread of its own. Whoever wants to report the outcome does so through {@link #soon}. */
    public static void work(Runnable work) { workers.execute(work); }

    /** A frame of the game has passed. */
    static void frame(double seconds) {
        final List<Pending> due = new ArrayList<>();
        synchronized (waiting) {
            now += seconds * 1000;
            while (!waiting.isEmpty() && waiting.peek().due <= now) due.add(waiting.poll());
        }
        due.forEach(Pending::give);
    }

    private static Thread thread(String name, Runnable work) {
        final Thread thread = new Thread(work, name);
        thread.setDaemon(true);
        return thread;
    }
}
