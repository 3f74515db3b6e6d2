#pragma once

#include "engine/core/ListenerList.h"

#include "corvel/value/BValue.h"

#include <map>
#include <string>
#include <vector>

// The player's account with the social network.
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

private:
    engine::ListenerList<BFacebookListener> listeners_;
};
