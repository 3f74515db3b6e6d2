package com.sablewright.adsystemnative;

public class DLC extends Twin implements com.sablewright.adsystem.DLC.IDLC {
    public DLC(long listener) { super(listener); }

    private native void nativeOnDlcListUpdated(long listener);
    private native void nativeOnDlcListLoadedFromCache(long listener);
    private native void nativeOnDlcFileUpdateStart(long listener, int id, long size);
    private native void nativeOnDlcFileUpdateProgress(long listener, int id, long done, long total);
    private native void nativeOnDlcFileUpdateComplete(long listener, int id, String path);
    private native void nativeOnDlcFileUpdateCanceled(long listener, int id);
    private native void nativeOnDlcFileUpdateFailed(long listener, int id, int error);
    private native void nativeOnDlcFileUpdateUpToDate(long listener, int id);
    private native void nativeOnDlcIsFileUpToDate(long listener, int id, boolean upToDate);

    @Override public void OnDlcListUpdated() { tell(listener -> nativeOnDlcListUpdated(listener)); }
    @Override public void OnDlcListLoadedFromCache() { tell(listener -> nativeOnDlcListLoadedFromCache(listener)); }
    @Override public void OnDlcFileUpdateStart(int id, long size) {
        tell(listener -> nativeOnDlcFileUpdateStart(listener, id, size));
    }

    @Override public void OnDlcFileUpdateProgress(int id, long done, long total) {
        tell(listener -> nativeOnDlcFileUpdateProgress(listener, id, done, total));
    }

    @Override public void OnDlcFileUpdateComplete(int id, String path) {
        tell(listener -> nativeOnDlcFileUpdateComplete(listener, id, path));
    }

    @Override public void OnDlcFileUpdateCanceled(int id) {
        tell(listener -> nativeOnDlcFileUpdateCanceled(listener, id));
    }

    @Override public void OnDlcFileUpdateFailed(int id, int error) {
        tell(listener -> nativeOnDlcFileUpdateFailed(listener, id, error));
    }

    @Override public void OnDlcFileUpdateUpToDate(int id) {
        tell(listener -> nativeOnDlcFileUpdateUpToDate(listener, id));
    }

    @Override public void OnDlcIsFileUpToDate(int id, boolean upToDate) {
        tell(listener -> nativeOnDlcIsFileUpToDate(listener, id, upToDate));
    }
}
