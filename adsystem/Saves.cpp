/*
 * Passes the work on a player's saved game to a Java peer and registers the listener's methods
 * under their native names. Save data crosses as byte arrays both ways, and the times come back as
 * 64-bit numbers.
 */
#include "adsystem/Saves.h"

#include "adsystem/Native.h"

#include <algorithm>

namespace adsystem {

ISaves::ISaves() {
    // Each string has to match a native method on the Java side; the last one ends in "Changed"
    // though the C++ method doesn't.
    connect("Saves", this, {
        native<&ISaves::OnSavesModuleReady>("nativeOnSavesModuleReady"),
        native<&ISaves::OnPlayerConnect>("nativeOnPlayerConnect"),
        native<&ISaves::OnPlayerDisconnect>("nativeOnPlayerDisconnect"),
        native<&ISaves::OnPlayerConnectionError>("nativeOnPlayerConnectionError"),
        native<&ISaves::OnSavesConnectionError>("nativeOnSavesConnectionError"),
        native<&ISaves::OnSavesConflict>("nativeOnSavesConflict"),
        native<&ISaves::OnSavesStateChange>("nativeOnSavesStateChanged"),
    });
}

bool Saves::IsPlayerSet() const { return call<bool>("IsPlayerSet", "()Z"); }
bool Saves::IsConflictPending() const { return call<bool>("IsConflictPending", "()Z"); }
bool Saves::IsSavePending() const { return call<bool>("IsSavePending", "()Z"); }
void Saves::SetPlayerId(std::string_view playerId) { call("SetPlayerId", "(Ljava/lang/String;)V", playerId); }
void Saves::UnsetPlayerId() { call("UnsetPlayerId", "()V"); }

// The temporary Local lives until the end of the statement, so it still holds the array while the
// bytes are read.
Bytes Saves::Read() const { return java::bytes(call<java::Local<jbyteArray>>("Read", "()[B").get()); }
void Saves::Write(const Bytes& data) { call("Write", "([B)V", byteArray(data)); }

void Saves::ResolveConflict(int conflict, const Bytes& data, bool first, bool second) {
    call("ResolveConflict", "(I[BZZ)V", conflict, byteArray(data), first, second);
}

void Saves::Flush() { call("Flush", "()V"); }

int Saves::GetDeviceId(char* buffer, int size) const {
    const auto id = call<std::string>("GetDeviceId", "()Ljava/lang/String;");
    const int length = static_cast<int>(id.size());
    // Without a buffer only the length is told, so a caller can ask first and then bring length +
    // 1 bytes.
    if (!buffer || size <= 0) return length;
    int end = std::min(length, size - 1);
    // In UTF-8 a byte of the form 10xxxxxx continues a character, so a cut before one moves back.
    // Take the bytes 61 C3 A9 and size 3: end starts at 2, finds A9 there and drops to 1, so one
    // letter is written and 3 is returned.
    const auto continuesCharacter = [&](int at) { return at < length && (id[static_cast<size_t>(at)] & 0xC0) == 0x80; };
    while (end > 0 && continuesCharacter(end)) --end;
    std::copy_n(id.data(), end, buffer);
    buffer[end] = 0;
    return length;
}

int64_t Saves::GetTimestamp() const { return call<jlong>("GetTimestamp", "()J"); }
int64_t Saves::GetLastResponseTimestamp() const { return call<jlong>("GetLastResponseTimestamp", "()J"); }
int64_t Saves::GetServerTime() const { return call<jlong>("GetServerTime", "()J"); }

} // namespace adsystem
