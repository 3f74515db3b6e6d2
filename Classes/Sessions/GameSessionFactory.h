#pragma once

#include "corvel/view/BGDFactory.h"

#include <optional>

class GameSession;
class SessionLogic;
class UIAdaptiveView;

// The game's view factory, one for each scene: makes the session of the scene's view, its close-ups and the classes
// registered in SessionCreators.h, and lets session and window manager follow what is built.
class GameSessionFactory : public BGDFactory {
public:
    // The session that is made next takes the logic over; until then it stays the caller's.
    void setGameSessionLogic(SessionLogic* logic) { logic_ = logic; }
    void setSessionCreationEnabled(bool enabled) { sessionCreationEnabled_ = enabled; }
    void setGameSession(GameSession* session);
    // Null before it is made, and once it is gone.
    GameSession* getGameSession() const { return session_.get(); }

    // For the session, where there is one.
    void onSceneOpen();
    void onSceneClosed(const std::string& nextSceneID);
    void onBeforeLostFocus();
    void onLostFocus();
    void onGainFocus();
    void onAfterGainFocus();

    NodePtr bgdFactoryCreateViewHook(sBGDViewInfo& info, const std::string& skin) override;
    NodePtr bgdFactoryCreateNodeHook(const Path& path, sBGDNodeInfo& info, const std::string& skin) override;
    bool bgdFactoryNodeSkipped(const Path& path, sBGDNodeInfo& info, const std::string& skin) override;
    bool bgdFactorySetupNodeConstructInfo(engine::Node* node, sBGDNodeConstructInfo& info) override;
    void bgdFactoryNodeConstructed(engine::Node* node) override;
    void bgdFactoryActionConstructed(const std::string& track, engine::Node* node, engine::Action* action) override;

private:
    NodePtr createGameNode(sBGDNodeInfo& info);
    NodePtr createSession();
    NodePtr createCloseup();
    void noteAdaptiveView(engine::Node* node);
    void saveLanguageDependentNodeInfoIfNeeded(const sBGDNodeInfo& info);
    void extractLanguageDependentNode(sBGDNodeInfo info, engine::Node& container);

    bool sessionCreationEnabled_ = true;
    engine::WeakPtr<GameSession> session_;
    SessionLogic* logic_ = nullptr;
    // The outermost one of those being built.
    engine::WeakPtr<UIAdaptiveView> adaptiveView_;
    engine::WeakPtr<engine::Node> languageContainer_;
    std::optional<sBGDNodeInfo> languageElement_;
};
