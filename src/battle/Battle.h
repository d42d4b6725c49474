#pragma once
#include "core/CachedSharedMaterials.h"
#include "core/ComponentEx.h"

class BattleResult;
class BattleStartSetting;
namespace engine {
class Text;
}

// The root of a battle, on the template "battle". Nobody fights yet: it names its stage, and a press wins it.
class Battle : public ComponentEx {
public:
    static Battle* Instance() { return instance_g.get(); } // null outside of battles

    void setup(std::shared_ptr<BattleStartSetting> setting, std::shared_ptr<BattleResult> result);
    const BattleStartSetting* Setting() const { return setting_.get(); }
    ::CachedSharedMaterials& CachedSharedMaterials() { return cachedSharedMaterials_; }

    void created() override;
    void fields(engine::Fields& f) override;

private:
    void win();

    static inline engine::Ref<Battle> instance_g;
    std::shared_ptr<BattleStartSetting> setting_;
    std::shared_ptr<BattleResult> result_;
    ::CachedSharedMaterials cachedSharedMaterials_;
    engine::Ref<engine::Text> stage_;
    engine::Ref<engine::Object> win_;
};
