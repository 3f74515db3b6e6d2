#pragma once

#include "Classes/Cutscenes/CSResourcesPreloaderListener.h"
#include "Classes/Data/ById.h"
#include "Classes/Resources/TexturesReserverProvider.h"
#include "engine/core/ListenerList.h"

// Loads the pictures of a cutscene's pages, one page after another, ahead of its player. Whoever plays cutscenes is one.
class CSResourcesPreloader : public TexturesReserverProvider {
public:
    CSResourcesPreloader() = default;
    ~CSResourcesPreloader() override;

    void addCSResourcesPreloaderListener(CSResourcesPreloaderListener* listener) { preloaderListeners_.add(listener); }
    void delCSResourcesPreloaderListener(CSResourcesPreloaderListener* listener) { preloaderListeners_.remove(listener); }

    // Lets go of the cutscene before and begins with the first page. False where it has no pages, or is chosen already.
    bool setupCSID(const std::string& cutsceneID);
    const std::string& getCSID() const { return preloadedCSID_; }

    // A page without pictures, and one that isn't known, have nothing to be waited for.
    bool isCSResForPagePreloaded(const std::string& page) const;
    // Out of turn; true where its pictures are there already.
    bool preloadCSResForPage(const std::string& page);
    // Of those that have been asked for.
    bool isAllPagesResLoaded() const;

    void onGroupLoaded(int id) override;

private:
    struct sPageResGroupState {
        std::vector<std::string> textures;
        int groupID = -1; // not asked for yet
    };

    bool isPageLoaded(const sPageResGroupState& page) const;
    void preloadNextPage();

    std::string preloadedCSID_;
    ById<sPageResGroupState> preloadedPages_;
    engine::ListenerList<CSResourcesPreloaderListener> preloaderListeners_;
};
