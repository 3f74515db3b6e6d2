#pragma once

#include "corvel/value/BValue.h"
#include "engine/core/ListenerList.h"

#include <map>
#include <string>
#include <vector>

// The player's account with the social network. Java does the work; listeners hear of it on the main thread.
class BFacebook {
public:
    enum eBFacebookGiftState { Completed, Error, Canceled };

    class BFacebookListener {
    public:
        virtual void onFacebookLoginSuccess(const std::string& user) = 0;
        virtual void onFacebookLoginError(const std::string& error) {}
        virtual void onFacebookLoginCanceled() = 0;
        // By id.
        virtual void onFacebookAppFriendsReceived(std::map<std::string, std::string>& friends) {}
        virtual void onFacebookAllFriendsReceived(std::vector<std::string>& friends) {}
        virtual void onFacebookInvitableFriendsRecieved(std::map<std::string, std::pair<std::string, std::string>>& friends) {}
        virtual void onFacebookRequestRecieved(std::map<std::string, std::map<std::string, BValue>>& requests) {}
        virtual void onFacebookRequestError(int code, int subcode) = 0;
        virtual void onFacebookUserPictureRecieved(const std::string& user, const std::string& path, const std::string& key) {}
        virtual void onFacebookGirtSent(eBFacebookGiftState state) {}

    protected:
        ~BFacebookListener() = default;
    };

    static BFacebook& getInstance();
    void addListener(BFacebookListener* listener) { listeners_.add(listener); }
    void delListener(BFacebookListener* listener) { listeners_.remove(listener); }

    void facebookInit(unsigned mode);
    void facebookLogin(unsigned mode);
    void facebookLogout();
    bool facebookIsLoggedIn() const;
    std::string getFBUserID() const;

    // --- Each is answered to the listeners. Requests are deleted as they are handed over.
    void loadAppFriendList();
    void loadInvitableFriendList();
    void checkAllPendingRequests();
    void loadUserPicture(const std::string& user, int width, int height, const std::string& key);
    void sendPresentToFriend(const std::string& friendID, const std::string& title, const std::string& message, const std::string& object,
                             const std::string& data);

    // Of all friends who play the game.
    void askForItemFromFriends(const std::string& title, const std::string& message, const std::string& object, const std::string& data);
    void deleteAppRequest(const std::string& request);

    // --- What this platform lacks
    void facebookShare(bool, const std::string&) {}
    void loadAllFriendList() {}
    void sendDataRequestToFriends(const std::string&, const std::string&, const std::string&) {}
    void inviteFriendsToTheGame(const std::string&, const std::string&, const std::vector<std::string>&) {}
    void checkPermissionAndSharePhotoAfterCaptured(bool, const std::string&) {}
    void sharePhotoWithDialogAfterCaptured(bool, const std::string&) {}
    void setGraphErrorRecoveryDialogState(bool) {}

    // --- Java's answers, once they are on the main thread. Lists and pictures come as JSON, and count from facebookInit on.
    void onLogin(const std::string& user, const std::string& error);
    void onAppFriends(const std::string& json);
    void onInvitableFriends(const std::string& json);
    void onPendingRequests(const std::string& json);
    void onUserPicture(const std::string& json);
    void updateSendGiftState(eBFacebookGiftState state);

private:
    bool initialised_ = false;
    std::map<std::string, std::string> appFriends_;
    std::map<std::string, std::pair<std::string, std::string>> invitableFriends_; // name and picture
    std::map<std::string, std::map<std::string, std::string>> userPictures_;      // files, by user and key
    engine::ListenerList<BFacebookListener> listeners_;
};
