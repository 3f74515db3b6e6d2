package com.vuzovederorered;

import com.sablewright.vxn.SablewrightIdViews;
import com.sablewright.vxn.Utils;
import com.sablewright.vxn.VXNWrapper;
import corvel.desktop.Recording;
import corvel.desktop.Setting;

/** The app as a phone would start it. It lives as long as the process. */
public class GameActivity {
    private static GameActivity instance;

    /** Introduces the services to their native halves, before the game creates anything that needs them. */
    public static void launch() {
        instance = new GameActivity();
        VXNWrapper.init();
        Utils.init(instance);
        SablewrightIdViews.init();
    }

    public static GameActivity getInstance() { return instance; }

    public static void requestPushNotificationPermissions() { Recording.note("GameActivity.requestPushNotificationPermissions"); }

    /** Whether the maker's other game is on this device. */
    public static boolean checkIfZUQAppInstalled() { return Setting.SIBLING_INSTALLED.isOn(); }
}
