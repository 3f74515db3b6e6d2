package corvel.desktop;

import java.io.File;
import java.util.UUID;

/** Facts about this machine that several services ask for. */
public final class Device {
    private static final Store identifiers = new Store("device");

    private Device() {}

    /** Made up once for each purpose and kept. */
    public static String identifier(String purpose) {
        return identifiers.loadOrMake(purpose, () -> UUID.randomUUID().toString());
    }

    /** In bytes, where the game keeps its files. */
    public static long freeSpace() { return new File(Host.writableFolder()).getUsableSpace(); }
}
