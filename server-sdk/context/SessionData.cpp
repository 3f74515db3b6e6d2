#include "server-sdk/context/SessionData.h"

#include "server-sdk/Manager.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"
#include "server-sdk/requests/ResponseData.h"

namespace VXN::Context {

namespace {

constexpr const char* IdentifierKey = "VXN::SESSION::ID";
constexpr const char* PausesKey = "VXN::SESSION::PAUSES";
constexpr const char* ActiveTimeKey = "VXN::SESSION::ACTIVE_TIME";
constexpr const char* IndexKey = "VXN::SESSION::INDEX";

} // namespace

SessionData::SessionData(Session* session) : Object(session) {
    const Utils::UtilsHelper& helper = *GetUtils()->GetHelper();
    sessionIdentifier_ = GetUtils()->LoadCache(IdentifierKey);
    pauses_ = helper.LoadFromCachei(PausesKey);
    activeTime_ = static_cast<std::uint64_t>(helper.LoadFromCachell(ActiveTimeKey));
    index_ = static_cast<std::uint64_t>(helper.LoadFromCachell(IndexKey));

    const auto connected = [session] { return session->GetState() == Session::State::Connected; };
    GetManager()->GetOnResumeDispatcher().Register([this, connected] {
        if (!connected()) return;
        ++pauses_;
        SaveActiveTime();
        Save();
    });
    GetManager()->GetOnUpdateDispatcher().Register([this, connected](float seconds) {
        if (connected()) unsavedTime_ += seconds;
    });
    session->GetOnStateChangeDispatcher().Register([this](Session::State state) { OnStateChanged(state); });
}

std::uint64_t SessionData::GetPlayTime(bool save) {
    if (save) SaveActiveTime();
    return activeTime_ + static_cast<std::uint64_t>(unsavedTime_ * 1000);
}

void SessionData::SaveActiveTime() {
    const auto whole = static_cast<std::uint64_t>(unsavedTime_ * 1000);
    if (!whole) return;
    activeTime_ += whole;
    unsavedTime_ -= static_cast<float>(whole) * 0.001f;
    GetUtils()->SaveCache(ActiveTimeKey, std::to_string(activeTime_));
}

void SessionData::IncIndex() {
    ++index_;
    LogTrace("Context::SessionData::IncIndex(%llu)", static_cast<unsigned long long>(index_));
    GetUtils()->SaveCache(IndexKey, std::to_string(index_));
}

void SessionData::ClearIndex() {
    index_ = 0;
    LogTrace("Context::SessionData::ClearIndex()");
    GetUtils()->SaveCache(IndexKey, "0");
}

void SessionData::Clear() {
    sessionIdentifier_.clear();
    pauses_ = 0;
    activeTime_ = 0;
    unsavedTime_ = 0;
    Save();
    LogTrace("Context::SessionData::Clear()");
}

void SessionData::Save() const {
    GetUtils()->SaveCache(IdentifierKey, sessionIdentifier_);
    GetUtils()->SaveCache(PausesKey, std::to_string(pauses_));
    GetUtils()->SaveCache(ActiveTimeKey, std::to_string(activeTime_));
}

void SessionData::OnStateChanged(Session::State state) {
    // The index goes on until the next session opens: what this one has left unsent is still numbered by it.
    if (state == Session::State::Cleared) Clear();
}

void SessionData::OnSuccess(Utils::ResponseData* response) {
    if (!response->IsActive()) return LogTrace("SessionData::OnSuccess('<green>skip</>')");
    const std::string identifier = TextOf(response->GetCCRData(0), "sid");
    if (identifier.empty() || identifier == sessionIdentifier_) return;
    Clear();
    sessionIdentifier_ = identifier;
    Save();
}

Json SessionData::GetDiagnosticsData() {
    return {{"sid", sessionIdentifier_}, {"paus", pauses_}, {"playt", GetPlayTime(false)}, {"ri", index_}};
}

} // namespace VXN::Context
