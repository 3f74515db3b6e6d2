#include "server-sdk/Catalogue.h"

#include "server-sdk/account/Commands.h"
#include "server-sdk/commands/ClaimReward.h"
#include "server-sdk/commands/CloseSession.h"
#include "server-sdk/commands/Deactivate.h"
#include "server-sdk/commands/GetFriends.h"
#include "server-sdk/commands/GetLeaderboard.h"
#include "server-sdk/commands/HandleEvent.h"
#include "server-sdk/commands/HandleMessage.h"
#include "server-sdk/commands/ImpersonationResponse.h"
#include "server-sdk/commands/OpenSession.h"
#include "server-sdk/commands/Refresh.h"
#include "server-sdk/commands/RegisterLeaderboard.h"
#include "server-sdk/commands/ReportCrash.h"
#include "server-sdk/commands/ReportLogs.h"
#include "server-sdk/commands/RequestImpersonation.h"
#include "server-sdk/commands/Reset.h"
#include "server-sdk/commands/SendRewardTo.h"
#include "server-sdk/commands/Subscribe.h"
#include "server-sdk/commands/SyncFirebaseConfig.h"
#include "server-sdk/commands/Unsubscribe.h"
#include "server-sdk/commands/UpdateDLC.h"
#include "server-sdk/modules/DLC.h"
#include "server-sdk/modules/Event.h"
#include "server-sdk/modules/Leaderboard.h"
#include "server-sdk/modules/Message.h"
#include "server-sdk/modules/Offer.h"
#include "server-sdk/modules/Reward.h"
#include "server-sdk/modules/UpdateData.h"
#include "server-sdk/modules/Warning.h"
#include "server-sdk/subscriptions/ImpersonationRequest.h"
#include "server-sdk/subscriptions/ImpersonationStatus.h"

namespace VXN {

namespace {

template <class Base, class... Kinds> std::vector<std::unique_ptr<Base>> OneOfEach(auto... arguments) {
    std::vector<std::unique_ptr<Base>> all;
    (all.push_back(std::make_unique<Kinds>(arguments...)), ...);
    return all;
}

} // namespace

std::vector<std::unique_ptr<Commands::BaseCommand>> CreateCommands() {
    using namespace Commands;
    namespace Account = Plugins::SablewrightId::Commands;
    auto commands = OneOfEach<BaseCommand, RegisterLeaderboard, GetLeaderboard, OpenSession, CloseSession, Refresh,
                              RequestImpersonation, ImpersonationResponse, HandleEvent, ClaimReward, Reset, GetFriends,
                              HandleMessage, ReportLogs, SendRewardTo, UpdateDLC, ReportCrash, Deactivate,
                              SyncFirebaseConfig, Subscribe, Unsubscribe, Account::Login, Account::LoginVerify,
                              Account::RIDVerify, Account::SuggestProfile, Account::GetProfile, Account::SetProfile,
                              Account::AccountDelete>();

    // Requests of the ad SDK, relayed by Manager::Adsystem.
    for (const char* name : {"ads-ss", "ads-fp", "ads-pl", "ads-invite", "ads-appsWall", "ads-err", "ads-DLC"})
        commands.push_back(std::make_unique<BaseCommand>(nullptr, name, false));
    return commands;
}

std::vector<std::unique_ptr<Modules::BaseModule>> CreateModules() {
    using namespace Modules;
    return OneOfEach<BaseModule, UpdateData, DLC, Event, Leaderboard, Message, Offer, Reward, Warning>();
}

std::vector<std::unique_ptr<Subscriptions::BaseSubscription>> CreateSubscriptions(const Object* parent) {
    using namespace Subscriptions;
    return OneOfEach<BaseSubscription, ImpersonationRequest, ImpersonationStatus>(parent);
}

} // namespace VXN
