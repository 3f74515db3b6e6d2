package corvel.desktop;

import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.StandardOpenOption;
import org.json.JSONArray;

/** What the game asked of services that a desktop doesn't have: one line a call in recording.txt, begun anew in each run. */
public final class Recording {
    private static Path file;

    private Recording() {}

    /** Writes a line such as: FirebaseController.sendEvent ["Shop_Visit","visit",1] */
    public static synchronized void note(String call, Object... arguments) {
        final JSONArray list = new JSONArray();
        try {
            for (Object argument : arguments) list.put(argument);
            final Path path = Path.of(Host.writableFolder(), "recording.txt");
            if (!path.equals(file)) Files.deleteIfExists(path);
            file = path;
            Files.writeString(path, call + " " + list + "\n", StandardOpenOption.CREATE, StandardOpenOption.APPEND);
        } catch (IOException error) {
            Host.logError("Recording.note " + call + ": " + error);
        }
    }
}
