/*
 * Starts and cancels updates of content files in the Java DLC module and answers questions about
 * the files. Starting an update or a check returns only a number at once; progress and outcome
 * come later through the IDLC callbacks, which carry that number as id.
 */
#include "adsystem/DLC.h"

#include "adsystem/Native.h"

namespace adsystem {

IDLC::IDLC() {
    connect("DLC", this, {
        native<&IDLC::OnDlcListUpdated>("nativeOnDlcListUpdated"),
        native<&IDLC::OnDlcListLoadedFromCache>("nativeOnDlcListLoadedFromCache"),
        native<&IDLC::OnDlcFileUpdateStart>("nativeOnDlcFileUpdateStart"),
        native<&IDLC::OnDlcFileUpdateProgress>("nativeOnDlcFileUpdateProgress"),
        native<&IDLC::OnDlcFileUpdateComplete>("nativeOnDlcFileUpdateComplete"),
        native<&IDLC::OnDlcFileUpdateCanceled>("nativeOnDlcFileUpdateCanceled"),
        native<&IDLC::OnDlcFileUpdateFailed>("nativeOnDlcFileUpdateFailed"),
        native<&IDLC::OnDlcFileUpdateUpToDate>("nativeOnDlcFileUpdateUpToDate"),
        native<&IDLC::OnDlcIsFileUpToDate>("nativeOnDlcIsFileUpToDate"),
    });
}

DLC::DLC(const Communicator& communicator, const IDLC* listener, const Parameters& parameters)
    : ListenedModule("DLC", communicator, listener, parameters) {}

// The result is also the id that CancelDlcUpdate takes.
int DLC::UpdateDlcFile(std::string_view first, std::string_view second, bool flag) {
    return call<int>("UpdateDlcFile", "(Ljava/lang/String;Ljava/lang/String;Z)I", first, second, flag);
}

// The int isn't the verdict: that comes as the bool of OnDlcIsFileUpToDate.
int DLC::DlcFileUpToDate(std::string_view first, std::string_view second) {
    return call<int>("DlcFileUpToDate", "(Ljava/lang/String;Ljava/lang/String;)I", first, second);
}

void DLC::CancelDlcUpdate(int id) { call("CancelDlcUpdate", "(I)V", id); }
bool DLC::DlcFileExists(std::string_view name) const { return call<bool>("DlcFileExists", "(Ljava/lang/String;)Z", name); }
// Java gives this size as a 32-bit int, while the update callbacks count in 64 bits.
int DLC::DlcFileSize(std::string_view name) const { return call<int>("DlcFileSize", "(Ljava/lang/String;)I", name); }
std::string DLC::GetPathToDlcFolder() const { return call<std::string>("GetPathToDlcFolder", "()Ljava/lang/String;"); }

} // namespace adsystem
