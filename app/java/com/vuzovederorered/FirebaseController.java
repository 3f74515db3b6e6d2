package com.vuzovederorered;

import corvel.desktop.Recording;

/** Would send milestones to an analytics service. */
public class FirebaseController {
    public static void sendEvent(String id, String name, String value) {
        Recording.note("FirebaseController.sendEvent", id, name, value);
    }
}
