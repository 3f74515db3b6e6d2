#pragma once

enum eDialogHistoryViewerState { DHVS_CLOSED, DHVS_OPENING, DHVS_OPENED, DHVS_CLOSING };

class DialogHistoryViewerListener {
public:
    virtual ~DialogHistoryViewerListener() = default;
    virtual void onViewerSwitchedState(eDialogHistoryViewerState state) {}
};
