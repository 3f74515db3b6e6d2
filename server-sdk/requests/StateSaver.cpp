#include "server-sdk/requests/StateSaver.h"

#include "server-sdk/Manager.h"
#include "server-sdk/commands/CloseSession.h"
#include "server-sdk/commands/OpenSession.h"
#include "server-sdk/commands/Refresh.h"
#include "server-sdk/context/Blob.h"
#include "server-sdk/context/SessionData.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/formats/Base64.h"
#include "server-sdk/formats/Text.h"
#include "server-sdk/requests/RequestBuildersHolder.h"
#include "server-sdk/requests/RequestSender.h"
#include "server-sdk/requests/RestorableRequestBuilder.h"

#include <algorithm>
#include <iterator>

namespace VXN::Utils {

namespace {

constexpr const char* StateKey = "VXN::STATE";
constexpr const char* RepetitionKey = "rep";
constexpr const char* TriesKey = "tries";
constexpr const char* SerializableMark = "sc#"; // before the names of serialisable commands

std::string ChunkKey(size_t index) {
    return std::string(StateKey) + "::" + std::to_string(index);
}

// They belong to the session, not to what the player did, or would tell who he is.
bool IsExcluded(const Commands::BaseCommand* command) {
    return command->IsPrivate() || dynamic_cast<const Commands::OpenSession*>(command) || dynamic_cast<const Commands::CloseSession*>(command) ||
           dynamic_cast<const Commands::Refresh*>(command);
}

Json MakeBatch(const std::string& names, const Json& commandData, const Json& blobs) {
    return {{"cmd", names}, {"ccd", commandData}, {"blobs", blobs}};
}

bool SameContent(const Json& one, const Json& other) {
    const auto same = [&](const char* key) { return MemberOf(one, key) == MemberOf(other, key); };
    return same("cmd") && same("ccd") && same("blobs");
}

// Equal batches in a row are numbered, which tells them from a copy that an interrupted save has left behind.
void NumberRepetitions(std::vector<Json>& batches) {
    int repetition = 0;
    for (size_t i = 1; i < batches.size(); ++i) {
        repetition = SameContent(batches[i - 1], batches[i]) ? repetition + 1 : 0;
        if (repetition > 0) batches[i][RepetitionKey] = repetition;
    }
}

bool IsCopy(const Json& one, const Json& other) {
    return SameContent(one, other) && MemberOf(one, RepetitionKey) == MemberOf(other, RepetitionKey);
}

// The same batch without what may be lost.
Json SerializablePartOf(Json batch) {
    const std::vector<std::string> names = split(TextOf(batch, "cmd"), ":");
    const Json commandData = std::exchange(batch["ccd"], Json::array());
    std::string kept;
    for (size_t i = 0; i < std::min(names.size(), commandData.size()); ++i) {
        if (!names[i].starts_with(SerializableMark)) continue;
        kept += (kept.empty() ? "" : ":") + names[i];
        batch["ccd"].push_back(commandData[i]);
    }
    batch["cmd"] = kept;
    batch["blobs"] = Json::object();
    batch.erase(RepetitionKey);
    return batch;
}

} // namespace

StateSaver::StateSaver(RequestSender* sender, RequestBuildersHolder* holder)
    : Object(sender), sender_(sender), holder_(holder) {
    Load();
    registration_ = GetSession()->GetOnStateChangeDispatcher().RegisterSafe([this](Context::Session::State state) {
        if (state == Context::Session::State::Connected) reopened_ = true;
    });
}

void StateSaver::Save(SaveType type) {
    if (HasRestorable() || GetSession()->GetState() == Context::Session::State::Restoring)
        return LogInfo("StateSaver::Save('save skipped')");
    if (type == SaveType::Immediate) SaveImmediate();
    if (type == SaveType::Deferred) saveRequested_ = true;
}

void StateSaver::SaveImmediate() {
    saveRequested_ = false;
    const std::vector<Json> batches = Collect();
    if (batches.empty())
        LogInfo("StateSaver::SaveImmediate('<yellow>%s</>')",
                GetSession()->GetPlayerIdentifier(false).empty() ? "player not found" : "empty");
    DoSave(batches);
}

void StateSaver::OnUpdate(float) {
    if (saveRequested_.exchange(false)) Save(SaveType::Immediate);
}

void StateSaver::Clear() {
    if (HasRestorable()) return;
    // From the store: the queue is empty by now, and the player unknown.
    std::vector<Json> left;
    if (!clearSerializable_)
        for (Json& batch : Stored())
            if (Json part = SerializablePartOf(std::move(batch)); !part["ccd"].empty()) left.push_back(std::move(part));
    NumberRepetitions(left);
    DoSave(left);
}

void StateSaver::Keep(RequestBuilder& builder, bool sessionEnds, bool isLast) {
    Context::SessionData& session = *GetSession()->GetSessionData();
    for (Json& batch : Describe(builder, false)) {
        // The counting begins anew with the next session, but this batch belongs to the one that ends.
        if (!batch.contains("ri")) {
            session.IncIndex();
            batch["ri"] = session.GetIndex();
        }
        AddPlayerAndSession(batch);
        (isLast ? keptLast_ : kept_).push_back(std::move(batch));
    }
    if (sessionEnds) reopened_ = false;
}

void StateSaver::ReplaceKept(RequestBuilder& next) {
    if (!reopened_ || Describe(next, false).empty()) return;
    const std::string player = GetSession()->GetPlayerIdentifier(true);
    std::ranges::move(std::exchange(keptLast_, {}), std::back_inserter(kept_));
    for (Json& batch : std::exchange(kept_, {}))
        if (TextOf(batch, "pid") != player) kept_.push_back(std::move(batch)); // nobody else can send it anew
        else if (Json part = SerializablePartOf(std::move(batch)); !part["ccd"].empty()) kept_.push_back(std::move(part));
}

std::vector<Json> StateSaver::Collect() const {
    std::vector<Json> batches = kept_;
    const auto add = [&](const std::vector<RequestBuilder*>& builders, bool onlySerializable) {
        if (GetSession()->GetPlayerIdentifier(false).empty()) return;
        for (RequestBuilder* builder : builders)
            for (Json& batch : Describe(*builder, onlySerializable)) {
                AddPlayerAndSession(batch);
                batches.push_back(std::move(batch));
            }
    };
    add(sender_->GetRequestBuilders(), false);
    std::ranges::copy(keptLast_, std::back_inserter(batches));
    add(holder_->GetBuilders(true), true);
    NumberRepetitions(batches);
    return batches;
}

void StateSaver::AddPlayerAndSession(Json& batch) const {
    Context::SessionData& session = *GetSession()->GetSessionData();
    batch["pid"] = GetSession()->GetPlayerIdentifier(true);
    if (session.GetSessionIdentifier().empty()) {
        // It has ended, and only by it the server knows whose batch this is.
        if (MemberOf(lastSession_, "pid") == batch["pid"]) batch["sess"] = lastSession_["sess"];
        return;
    }
    batch["sess"]["sid"] = session.GetSessionIdentifier();
    if (const std::uint64_t time = session.GetPlayTime(true)) {
        batch["sess"]["t"] = static_cast<double>(time);
        batch["sess"]["p"] = session.GetPauses();
    }
    lastSession_ = {{"pid", batch["pid"]}, {"sess", batch["sess"]}};
}

std::vector<Json> StateSaver::Describe(RequestBuilder& builder, bool onlySerializable) const {
    const auto& commands = builder.GetData()->GetCommands();
    const Json& commandData = builder.GetData()->GetCCData();
    const bool opensSession = std::any_of(commands.begin(), commands.end(), [](const Commands::BaseCommand* command) {
        return dynamic_cast<const Commands::OpenSession*>(command);
    });
    const bool wasSent = &builder == sender_->GetCurrentRequestBuilder() || builder.WillRepeat();
    const bool asItIs = wasSent && !opensSession && !onlySerializable;

    std::vector<Json> batches;
    std::string names;
    Json data = Json::array(), blobs = Json::object();
    for (const auto& [blob, buffer] : builder.GetBlobBuffers()) blobs[blob->GetName()] = buffer;
    const auto finish = [&] {
        batches.push_back(MakeBatch(std::exchange(names, {}), std::exchange(data, Json::array()),
                                    std::exchange(blobs, Json::object())));
    };

    for (size_t i = 0; i < commands.size(); ++i) {
        if (!asItIs && (IsExcluded(commands[i]) || (onlySerializable && !commands[i]->IsSerializable()))) continue;
        names += names.empty() ? "" : ":";
        names += (commands[i]->IsSerializable() ? SerializableMark : "") + commands[i]->GetName();
        data.push_back(commandData[i]);
        if (!asItIs && data.size() == GetSettings()->GetMaxCommandsInSaveChunk()) finish();
    }
    if (!names.empty()) finish();
    if (!blobs.empty()) {
        names = "refresh";
        data.push_back(Json::object());
        finish();
    }
    if (asItIs) {
        if (std::all_of(commands.begin(), commands.end(), IsExcluded) && builder.GetBlobBuffers().empty()) return {};
        // By now the session may have counted on.
        const auto number = NumberOf<std::uint64_t>(MemberOf(builder.GetData()->GetData(), "data"), "ri");
        for (Json& batch : batches) batch["ri"] = number;
    }
    return batches;
}

void StateSaver::DoSave(const std::vector<Json>& batches) {
    std::vector<std::string> texts;
    for (const Json& batch : batches) {
        texts.push_back(Base64::Encode(ToText(batch)));
        LogTrace("StateSaver::DoSave('%s')", ToLogText(batch).c_str());
    }
    std::string state;
    if (texts.size() == 1 && storedChunks_.empty()) state = std::exchange(texts, {}).front();

    // New texts first, then what is no longer needed, from the end.
    if (!state.empty()) Write(StateKey, storedState_, state);
    if (storedChunks_.size() < texts.size()) storedChunks_.resize(texts.size());
    for (size_t i = 0; i < texts.size(); ++i) Write(ChunkKey(i), storedChunks_[i], texts[i]);
    if (state.empty()) Write(StateKey, storedState_, state);
    for (; storedChunks_.size() > texts.size(); storedChunks_.pop_back())
        Write(ChunkKey(storedChunks_.size() - 1), storedChunks_.back(), {});
}

void StateSaver::Write(const std::string& key, std::string& stored, const std::string& text) {
    if (stored == text) return;
    GetUtils()->SaveCache(key, text);
    stored = text;
}

void StateSaver::Load() {
    storedState_ = GetUtils()->LoadCache(StateKey);
    for (std::string text; !(text = GetUtils()->LoadCache(ChunkKey(storedChunks_.size()))).empty();)
        storedChunks_.push_back(std::move(text));
    restorable_ = Stored();
}

std::vector<Json> StateSaver::Stored() const {
    std::vector<Json> batches;
    const auto add = [&](const std::string& text) {
        Json batch = FromText(Base64::Decode(text));
        if (!MemberOf(batch, "cmd").is_string() || !MemberOf(batch, "ccd").is_array()) return;
        if (batches.empty() || !IsCopy(batches.back(), batch)) batches.push_back(std::move(batch));
    };
    add(storedState_);
    for (const std::string& text : storedChunks_) add(text);
    return batches;
}

void StateSaver::Restore(std::function<void()> continuation) {
    continuation_ = std::move(continuation);
    probing_ = serverAnswers_ = false;
    callback_ = [this] {
        if (std::exchange(probing_, false)) {
            serverAnswers_ = true;
        } else {
            if (HasRestorable()) restorable_.erase(restorable_.begin());
            DoSave(restorable_);
        }
        RestoreNext();
    };
    RestoreNext();
}

void StateSaver::RestoreNext() {
    if (!HasRestorable()) return continuation_();

    // It has failed before. Whose fault it was shows only if the server, and no hotel's page, answers something else.
    if (restorable_.front().contains(TriesKey) && !serverAnswers_) {
        probing_ = true;
        return SendRestored({{"cmd", "refresh"}, {"ccd", {Json::object()}}, {"sess", Json::object()}, {"ri", 0}});
    }

    // From now on the server may know the batch by this number.
    Json& batch = restorable_.front();
    if (!batch.contains("ri")) batch["ri"] = GetSession()->GetSessionData()->GetIndex();
    DoSave(restorable_);
    LogInfo("StateSaver::Restore('<green>loaded from cache</>', '%s')", ToLogText(batch).c_str());

    SendRestored(batch);
}

void StateSaver::SendRestored(Json batch) {
    std::string names = TextOf(batch, "cmd");
    stringReplaceAll(names, SerializableMark, "");
    batch["cmd"] = names;
    sender_->Send(std::make_unique<RestorableRequestBuilder>(this, std::move(batch)));
}

bool StateSaver::Postpones(Context::Error::Code code) {
    using Code = Context::Error::Code;
    if (code == Code::RequestCanceled) return false; // it can't even be written
    const bool unreachable = (code >= Code::Timeout && code <= Code::UnresolvedHost) || code == Code::WebSocketClosed;
    if (unreachable || probing_ || !HasRestorable()) return true;

    Json& batch = restorable_.front();
    const int tries = NumberOf<int>(batch, TriesKey) + (serverAnswers_ ? 1 : 0);
    batch[TriesKey] = tries;
    DoSave(restorable_);
    return tries < MaximumTries;
}

} // namespace VXN::Utils
