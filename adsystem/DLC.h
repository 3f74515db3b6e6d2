#pragma once

#include "adsystem/JavaPeer.h"
#include "adsystem/Listener.h"

namespace adsystem {

enum EDLCError : int {};

class IDLC : public virtual Listener {
public:
    IDLC();
    virtual ~IDLC() { Release(); }

    virtual void OnDlcListUpdated() {}
    virtual void OnDlcListLoadedFromCache() {}
    virtual void OnDlcFileUpdateStart(int id, int64_t size) {}
    virtual void OnDlcFileUpdateProgress(int id, int64_t done, int64_t total) {}
    virtual void OnDlcFileUpdateComplete(int id, const std::string& path) {}
    virtual void OnDlcFileUpdateCanceled(int id) {}
    virtual void OnDlcFileUpdateFailed(int id, EDLCError error) {}
    virtual void OnDlcFileUpdateUpToDate(int id) {}
    virtual void OnDlcIsFileUpToDate(int id, bool upToDate) {}
};

// Content files that the SDK's server offers.
class DLC : public ListenedModule {
public:
    DLC(const Communicator& communicator, const IDLC* listener, const Parameters& parameters);

    // Both answer the number under which the listener hears of it. A file has the same name here and there unless a
    // second one is given.
    int UpdateDlcFile(std::string_view first, std::string_view second, bool flag);
    int UpdateDlcFile(std::string_view name, bool flag) { return UpdateDlcFile(name, name, flag); }
    int DlcFileUpToDate(std::string_view first, std::string_view second);
    int DlcFileUpToDate(std::string_view name) { return DlcFileUpToDate(name, name); }

    void CancelDlcUpdate(int id);
    bool DlcFileExists(std::string_view name) const;
    int DlcFileSize(std::string_view name) const;
    std::string GetPathToDlcFolder() const;
};

} // namespace adsystem
