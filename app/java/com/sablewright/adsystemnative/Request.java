package com.sablewright.adsystemnative;

public class Request extends Twin implements com.sablewright.adsystem.Request.Listener {
    public Request(long listener) { super(listener); }

    private native void nativeOnRequestCanceled(long listener);
    private native void nativeOnRequestFailed(long listener, int code, String message);
    private native boolean nativeOnResponseReceived(long listener, String first, String second);
    private native void nativeOnResponseValidationFailed(long listener, String first, String second);
    private native void nativeOnResponseValidated(long listener, String text);

    @Override public void OnRequestCanceled() { tell(listener -> nativeOnRequestCanceled(listener)); }
    @Override public void OnRequestFailed(int code, String message) {
        tell(listener -> nativeOnRequestFailed(listener, code, message));
    }

    @Override public boolean OnResponseReceived(String first, String second) {
        return ask(listener -> nativeOnResponseReceived(listener, first, second));
    }

    @Override public void OnResponseValidationFailed(String first, String second) {
        tell(listener -> nativeOnResponseValidationFailed(listener, first, second));
    }

    @Override public void OnResponseValidated(String text) {
        tell(listener -> nativeOnResponseValidated(listener, text));
    }
}
