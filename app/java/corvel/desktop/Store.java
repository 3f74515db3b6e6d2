package corvel.desktop;

import java.io.IOException;
import java.net.URLEncoder;
import java.nio.charset.StandardCharsets;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.StandardCopyOption;
import java.nio.file.attribute.PosixFilePermissions;
import java.util.HashMap;
import java.util.Map;
import java.util.function.Supplier;

/** Texts kept by name from one run to the next. Each has a file of its own, which is replaced as a whole. */
public final class Store {
    private static final int LONGEST_NAME = 200;
    /** What couldn't be written, as on a full disk. It is tried again as soon as something else could. */
    private static final Map<Path, String> unsaved = new HashMap<>();

    private final String folder;

    /** A folder inside the writable one. */
    public Store(String folder) { this.folder = folder; }

    public void save(String name, String text) {
        synchronized (unsaved) {
            final Path path = path(name);
            unsaved.put(path, text);
            if (!write(path, text)) return;
            unsaved.remove(path);
            unsaved.entrySet().removeIf(late -> write(late.getKey(), late.getValue()));
        }
    }

    private static boolean write(Path path, String text) {
        final Path fresh = path.resolveSibling("#new");
        try {
            // Accounts and progress are nobody else's business.
            Files.createDirectories(path.getParent(), PosixFilePermissions.asFileAttribute(PosixFilePermissions.fromString("rwx------")));
            Files.write(fresh, text.getBytes(StandardCharsets.UTF_8));
            Files.move(fresh, path, StandardCopyOption.ATOMIC_MOVE);
            return true;
        } catch (IOException error) {
            Host.logError("Store.save " + path.getFileName() + ": " + error);
            return false;
        }
    }

    /** Null if there is none. */
    public String load(String name) {
        synchronized (unsaved) {
            final Path path = path(name);
            if (unsaved.containsKey(path)) return unsaved.get(path);
            if (!Files.exists(path)) return null;
            try {
                // Damaged bytes must not cost the rest of the text.
                return new String(Files.readAllBytes(path), StandardCharsets.UTF_8);
            } catch (IOException error) {
                Host.logError("Store.load " + name + ": " + error);
                return null;
            }
        }
    }

    public void remove(String name) {
        synchronized (unsaved) {
            unsaved.remove(path(name));
            try {
                Files.deleteIfExists(path(name));
            } catch (IOException error) {
                Host.logError("Store.remove " + name + ": " + error);
            }
        }
    }

    /** The text of that name, made and saved the first time it is asked for. */
    public String loadOrMake(String name, Supplier<String> make) {
        synchronized (unsaved) {
            final String known = load(name);
            if (known != null) return known;
            final String made = make.get();
            save(name, made);
            return made;
        }
    }

    private Path path(String name) {
        final String encoded = URLEncoder.encode(name, StandardCharsets.UTF_8).replace(".", "%2E");
        final boolean fits = !encoded.isEmpty() && encoded.length() <= LONGEST_NAME;
        return Path.of(Host.writableFolder(), folder, fits ? encoded : "#" + Digest.of(name.getBytes(StandardCharsets.UTF_8)));
    }
}
