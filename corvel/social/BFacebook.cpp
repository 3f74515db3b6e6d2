/*
 * Connects the game with a Java class for Facebook. Requests for lists and pictures return nothing
 * themselves; the answers come back later through the exported functions at the end, which post
 * them to the stage's scheduler. There the singleton parses them, updates what it keeps and tells
 * the listeners. Answers with friends, requests or pictures are dropped until facebookInit() has
 * been called; those about login and gifts are not.
 */
#include "corvel/social/BFacebook.h"

#include "engine/core/Json.h"
#include "engine/files/Files.h"
#include "engine/host/JavaMachine.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <optional>

namespace java = engine::java;
using engine::Value;

namespace {

constexpr const char* facebookClass = "com/libbfacebook/BFacebook";
// JNI signature of a void method with five strings. It can't tell them apart, so the order in each
// call must match the Java side.
constexpr const char* fiveTexts = "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;)V";

// The elements of an answer's "data" in which all these members are texts. Nothing for an answer without such a list.
std::optional<Value::List> recordsOf(const std::string& json, std::initializer_list<const char*> members) {
    const std::optional<Value> answer = engine::valueFromJson(json);
    if (!answer || !(*answer)["data"].isList()) return std::nullopt;
    Value::List records = (*answer)["data"].asList();
    // A record goes as soon as one of the members is no text, so the callers use asText() on these
    // members without a test. If "id" and "name" are required, a record with only an "id" is
    // dropped.
    for (const char* member : members) std::erase_if(records, [&](const Value& record) { return !record[member].isText(); });
    return records;
}

template <class... Parameters, class... Arguments> void post(void (BFacebook::*answer)(Parameters...), Arguments... arguments) {
    // The arguments are captured by value, since the task may run after the Java call has
    // returned. Without a stage the answer is dropped.
    if (engine::Stage::exists()) engine::Stage::get().scheduler().post([=] { (BFacebook::getInstance().*answer)(arguments...); });
}

} // namespace

BFacebook& BFacebook::getInstance() {
    static BFacebook facebook;
    return facebook;
}

// --- To Java

void BFacebook::facebookInit(unsigned) {
    initialised_ = true;
    java::call(facebookClass, "facebookInit", "()V");
}

void BFacebook::facebookLogin(unsigned mode) { java::call(facebookClass, "facebookLogin", "(I)V", static_cast<jint>(mode)); }
void BFacebook::facebookLogout() { java::call(facebookClass, "facebookLogout", "()V"); }
bool BFacebook::facebookIsLoggedIn() const { return java::call<bool>(facebookClass, "facebookIsLoggedIn", "()Z"); }
std::string BFacebook::getFBUserID() const { return java::call<std::string>(facebookClass, "getFBUserID", "()Ljava/lang/String;"); }
void BFacebook::loadAppFriendList() { java::call(facebookClass, "loadAppFriendList", "()V"); }
void BFacebook::loadInvitableFriendList() { java::call(facebookClass, "loadInvitableFriendList", "()V"); }
void BFacebook::checkAllPendingRequests() { java::call(facebookClass, "checkAllPendingRequests", "()V"); }
void BFacebook::deleteAppRequest(const std::string& request) { java::call(facebookClass, "deleteAppRequest", "(Ljava/lang/String;)V", request); }

void BFacebook::loadUserPicture(const std::string& user, int width, int height, const std::string& key) {
    // Three strings come first, then the two ints; the writable folder goes in second place,
    // before the key.
    java::call(facebookClass, "loadUserPicture", "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;II)V", user,
               engine::Files::get().writableFolder(), key, width, height);
}

void BFacebook::sendPresentToFriend(const std::string& friendID, const std::string& title, const std::string& message, const std::string& object,
                                    const std::string& data) {
    // The friend goes last here, though it comes first in this method's parameters.
    java::call(facebookClass, "sendPresentToFriend", fiveTexts, title, message, object, data, friendID);
}

void BFacebook::askForItemFromFriends(const std::string& title, const std::string& message, const std::string& object, const std::string& data) {
    std::string friends;
    // Ids 12 and 34 give "12,34,"; without friends the text is empty. The list is the one from the
    // last accepted answer.
    for (const auto& [id, name] : appFriends_) friends += id + ",";
    java::call(facebookClass, "askForItemFromFriends", fiveTexts, title, message, object, data, friends);
}

// --- Its answers

void BFacebook::onLogin(const std::string& user, const std::string& error) {
    listeners_.each([&](BFacebookListener& listener) {
        // An error outranks the user: a login counts as a success only with an empty error text.
        if (error == "canceled") listener.onFacebookLoginCanceled();
        else if (!error.empty()) listener.onFacebookLoginError(error);
        else listener.onFacebookLoginSuccess(user);
    });
}

void BFacebook::onAppFriends(const std::string& json) {
    const auto friends = recordsOf(json, {"id", "name"});
    // Tested before clearing, so a damaged answer leaves the old list in place, while an empty
    // "data" list empties it.
    if (!initialised_ || !friends) return;
    appFriends_.clear();
    for (const Value& person : *friends) appFriends_.try_emplace(person["id"].asText(), person["name"].asText());
    listeners_.each([this](BFacebookListener& listener) { listener.onFacebookAppFriendsReceived(appFriends_); });
}

void BFacebook::onInvitableFriends(const std::string& json) {
    const auto friends = recordsOf(json, {"id", "name", "picture"});
    if (!initialised_ || !friends) return;
    invitableFriends_.clear();
    for (const Value& person : *friends) invitableFriends_.try_emplace(person["id"].asText(), person["name"].asText(), person["picture"].asText());
    listeners_.each([this](BFacebookListener& listener) { listener.onFacebookInvitableFriendsRecieved(invitableFriends_); });
}

void BFacebook::onPendingRequests(const std::string& json) {
    const auto pending = recordsOf(json, {"id"});
    if (!initialised_ || !pending) return;
    std::map<std::string, std::map<std::string, BValue>> requests;
    for (const Value& request : *pending) {
        // Records with the same id share one entry; a later text replaces an earlier one of the
        // same name.
        auto& values = requests[request["id"].asText()];
        const std::pair<const char*, const Value&> members[] = {{"user_id", request["from"]["id"]}, {"action_type", request["action_type"]},
                                                                {"object_id", request["object"]["id"]}, {"data", request["data"]}};
        // Members that are no text are left out, so listeners must expect any of the four to be
        // missing.
        for (const auto& [name, member] : members)
            if (member.isText()) values[name] = member.asText();
        // Deletion is requested before the listeners are called; the map is local, so they must
        // copy what they want to keep.
        deleteAppRequest(request["id"].asText());
    }
    listeners_.each([&](BFacebookListener& listener) { listener.onFacebookRequestRecieved(requests); });
}

void BFacebook::onUserPicture(const std::string& json) {
    const Value picture = engine::valueFromJson(json).value_or(Value());
    if (!initialised_ || !picture["fb_id"].isText() || !picture["path"].isText()) return;
    const std::string user = picture["fb_id"].asText(), key = picture["key"].asText(), path = picture["path"].asText();
    userPictures_[user][key] = path;
    listeners_.each([&](BFacebookListener& listener) { listener.onFacebookUserPictureRecieved(user, path, key); });
}

void BFacebook::updateSendGiftState(eBFacebookGiftState state) {
    listeners_.each([state](BFacebookListener& listener) { listener.onFacebookGirtSent(state); });
}

// --- From Java, on any thread

extern "C" {

// JNI finds these functions by name, built from package, class and method, so a rename on either
// side must be made on both, odd spellings included. The strings are converted here, as a jstring
// is valid only during the call.
JNIEXPORT void JNICALL Java_com_libbfacebook_BFacebook_loginCallback(JNIEnv*, jclass, jstring user, jstring error) {
    post(&BFacebook::onLogin, java::text(user), java::text(error));
}

JNIEXPORT void JNICALL Java_com_libbfacebook_BFacebook_loadAppFriendListResponce(JNIEnv*, jclass, jstring json) {
    post(&BFacebook::onAppFriends, java::text(json));
}

JNIEXPORT void JNICALL Java_com_libbfacebook_BFacebook_loadInvitableFriendListResponce(JNIEnv*, jclass, jstring json) {
    post(&BFacebook::onInvitableFriends, java::text(json));
}

JNIEXPORT void JNICALL Java_com_libbfacebook_BFacebook_checkAllPendingRequestsResponce(JNIEnv*, jclass, jstring json) {
    post(&BFacebook::onPendingRequests, java::text(json));
}

// Shares its name with the Java method that BFacebook::loadUserPicture() calls, but takes one
// string. The short JNI name suffices as long as only one of the two is native.
JNIEXPORT void JNICALL Java_com_libbfacebook_BFacebook_loadUserPicture(JNIEnv*, jclass, jstring json) {
    post(&BFacebook::onUserPicture, java::text(json));
}

JNIEXPORT void JNICALL Java_com_libbfacebook_BFacebook_sendPresentToFriendCompleted(JNIEnv*, jclass) {
    post(&BFacebook::updateSendGiftState, BFacebook::Completed);
}

JNIEXPORT void JNICALL Java_com_libbfacebook_BFacebook_sendPresentToFriendError(JNIEnv*, jclass) {
    post(&BFacebook::updateSendGiftState, BFacebook::Error);
}

JNIEXPORT void JNICALL Java_com_libbfacebook_BFacebook_sendPresentToFriendCanceled(JNIEnv*, jclass) {
    post(&BFacebook::updateSendGiftState, BFacebook::Canceled);
}
}
