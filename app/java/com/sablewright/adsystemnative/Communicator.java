package com.sablewright.adsystemnative;

public class Communicator extends Twin implements com.sablewright.adsystem.Communicator.ICommunicator {
    public Communicator(long listener) { super(listener); }

    private native void nativeOnCommunicatorResponseReceived(long listener);
    private native void nativeOnCommunicatorResponseReceiveFailed(long listener);
    private native void nativeOnCommunicatorDeviceIdLoaded(long listener);

    @Override public void OnCommunicatorResponseReceived() {
        tell(listener -> nativeOnCommunicatorResponseReceived(listener));
    }

    @Override public void OnCommunicatorResponseReceiveFailed() {
        tell(listener -> nativeOnCommunicatorResponseReceiveFailed(listener));
    }

    @Override public void OnCommunicatorDeviceIdLoaded() {
        tell(listener -> nativeOnCommunicatorDeviceIdLoaded(listener));
    }
}
