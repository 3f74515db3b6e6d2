#pragma once

class DlcLoadViewerListener {
public:
    virtual ~DlcLoadViewerListener() = default;

    virtual void onDLCLoadViewReseciveError() {}
    virtual void onDLCLoadViewResolveError() {}
    // Whichever viewer started them.
    virtual void onDLCLoadViewDlcGroupsFinishloading() {}
};
