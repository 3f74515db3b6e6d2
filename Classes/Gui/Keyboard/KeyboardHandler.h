#pragma once

// Who is asked first when the back button is released: the highest.
enum eKeyboardPriority : int {
    KP_IDLE, KP_SCENE_LOGIC, KP_CLOSEUP, KP_DIALOG_HISTORY, KP_PHONE, KP_PHONE_CONVERSATION, KP_PHONE_PHOTO,
    KP_PAUSE_WINDOW, KP_WINDOW, KP_QUIT_WINDOW, KP_POPUP, KP_TOPMOST,
};

// Takes the back button while it is in the keyboard manager's chain, which it leaves when it is destroyed.
class KeyboardHandler {
public:
    virtual ~KeyboardHandler();

    virtual int getKeyboardHandlerPriority() const = 0;
    // True when nobody further down shall hear of it.
    virtual bool handleBackButtonReleaseEvent() { return false; }
};
