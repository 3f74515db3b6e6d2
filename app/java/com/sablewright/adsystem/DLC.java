package com.sablewright.adsystem;

import corvel.desktop.Host;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.Map;
import java.util.Set;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.atomic.AtomicInteger;

/** Content files, which come in four steps and hold nothing of interest. */
public class DLC extends AdModule<DLC.IDLC> {
    public interface IDLC {
        void OnDlcListUpdated();
        void OnDlcListLoadedFromCache();
        void OnDlcFileUpdateStart(int id, long size);
        void OnDlcFileUpdateProgress(int id, long done, long total);
        void OnDlcFileUpdateComplete(int id, String path);
        void OnDlcFileUpdateCanceled(int id);
        void OnDlcFileUpdateFailed(int id, int error);
        void OnDlcFileUpdateUpToDate(int id);
        void OnDlcIsFileUpToDate(int id, boolean upToDate);
    }

    private static final int SIZE = 4000, STEP = 1000;
    private static final int NO_CONNECTION = 1, NOT_WRITTEN = 2;

    private final AtomicInteger lastId = new AtomicInteger();
    private final Set<Integer> running = ConcurrentHashMap.newKeySet();

    public DLC(Communicator communicator, IDLC listener, Map<Integer, Object> parameters) { super(communicator, listener); }

    @Override void start() { tell(100, isOnline() ? IDLC::OnDlcListUpdated : IDLC::OnDlcListLoadedFromCache); }

    public int UpdateDlcFile(String name, String remoteName, boolean again) {
        note("UpdateDlcFile", name, remoteName, again);
        final int id = lastId.incrementAndGet();
        if (!again && DlcFileExists(name)) {
            tell(100, listener -> listener.OnDlcFileUpdateUpToDate(id));
            return id;
        }
        running.add(id);
        tell(100, listener -> listener.OnDlcFileUpdateStart(id, SIZE));
        later(200, () -> load(id, name, STEP));
        return id;
    }

    private void load(int id, String name, int done) {
        if (!running.contains(id)) return;
        if (!isOnline()) {
            fail(id, NO_CONNECTION);
            return;
        }
        tell(listener -> listener.OnDlcFileUpdateProgress(id, done, SIZE));
        if (done < SIZE) later(100, () -> load(id, name, done + STEP));
        else finish(id, path(name));
    }

    private void finish(int id, Path path) {
        try {
            Files.createDirectories(path.getParent());
            Files.write(path, new byte[SIZE]);
        } catch (IOException error) {
            fail(id, NOT_WRITTEN);
            return;
        }
        if (running.remove(id)) tell(listener -> listener.OnDlcFileUpdateComplete(id, path.toString()));
    }

    private void fail(int id, int error) {
        if (running.remove(id)) tell(listener -> listener.OnDlcFileUpdateFailed(id, error));
    }

    public void CancelDlcUpdate(int id) {
        note("CancelDlcUpdate", id);
        if (running.remove(id)) tell(0, listener -> listener.OnDlcFileUpdateCanceled(id));
    }

    public int DlcFileUpToDate(String name, String remoteName) {
        note("DlcFileUpToDate", name, remoteName);
        final int id = lastId.incrementAndGet();
        tell(100, listener -> listener.OnDlcIsFileUpToDate(id, DlcFileExists(name)));
        return id;
    }

    public boolean DlcFileExists(String name) { return Files.exists(path(name)); }
    public int DlcFileSize(String name) { return (int) path(name).toFile().length(); }
    public String GetPathToDlcFolder() { return Host.writableFolder() + "ads-files/"; }

    private Path path(String name) { return Path.of(GetPathToDlcFolder(), name); }
}
