#pragma once

#include "corvel/value/BValue.h"
#include "engine/core/ListenerList.h"

#include <map>
#include <string>

// How relative positions and sizes treat what the screen shows beyond the design ratio.
enum eResolutionEarsPolicy {
    REP_NONE = 0,
    REP_SIDES = 1,      // the design area has the full height and stands in the middle of the width
    REP_TOP_BOTTOM = 2, // it has the full width and lies in the middle of the height
};

class BConfigurationDelegate {
public:
    virtual ~BConfigurationDelegate() = default;
    virtual void onBConfigurationDebugValChanged(const std::string& name, const BValue& value) {}
};

// The screen's geometry, from which relative positions and sizes are worked out, and the debug values.
class BConfiguration {
public:
    virtual ~BConfiguration() = default;

    void addConfigurationDelegate(BConfigurationDelegate* delegate) { delegates_.add(delegate); }
    void delConfigurationDelegate(BConfigurationDelegate* delegate) { delegates_.remove(delegate); }

    // Sizes whose sides aren't both above 1 are ignored.
    void setGameDesignSize(const engine::Size& size) { store(gameDesignSize_, size); }
    const engine::Size& getGameDesignSize() const { return gameDesignSize_; }
    void setGLViewDesignSize(const engine::Size& size) { store(glViewDesignSize_, size); }
    const engine::Size& getGLViewDesignSize() const { return glViewDesignSize_; }
    void setGameDesignRatio(const engine::Size& ratio) { store(gameDesignRatio_, ratio); }
    const engine::Size& getGameDesignRatio() const { return gameDesignRatio_; }

    void setResolutionEarsPolicy(eResolutionEarsPolicy policy) { earsPolicy_ = policy; }
    eResolutionEarsPolicy getResolutionEarsPolicy() const { return earsPolicy_; }
    bool checkResolutionEarsPolicy(eResolutionEarsPolicy policy) const { return earsPolicy_ == policy; }
    // Relative font sizes count in parts of the design height: thousandths, unless set.
    void setFontScaleCoef(float coefficient) { fontScaleCoef_ = coefficient; }
    float getFontScaleCoef() const { return fontScaleCoef_; }
    void setOCIPolygonsClearPercentPoly(bool clear) { clearPercentPoly_ = clear; }
    bool getOCIPolygonsClearPercentPoly() const { return clearPercentPoly_; }

    // Named values that survive restarts in the profile store's default slot.
    void setDebugValue(const std::string& name, const BValue& value);
    const BValue& getDebugValue(const std::string& name, const BValue& otherwise) const;
    void loadDebugValues();
    void saveDebugValues();

private:
    static void store(engine::Size& place, const engine::Size& size) {
        if (size.width > 1 && size.height > 1) place = size;
    }

    engine::ListenerList<BConfigurationDelegate> delegates_;
    bool clearPercentPoly_ = true;
    engine::Size gameDesignSize_{1136, 640}, gameDesignRatio_{16, 9}, glViewDesignSize_{1136, 640};
    eResolutionEarsPolicy earsPolicy_ = REP_NONE;
    float fontScaleCoef_ = 1000;
    std::map<std::string, BValue> debugValues_;
};
