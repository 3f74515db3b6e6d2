package com.sablewright.vxn;

import corvel.desktop.Natives;

/** Hands the virtual machine to the server SDK. */
public class VXNWrapper {
    private static native void nativeInit();

    public static void init() { Natives.call(VXNWrapper::nativeInit); }
}
