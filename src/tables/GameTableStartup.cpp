#include "tables/GameTableStartup.h"
#include "app/AppInfo.h"
#include "app/RegularGarbageCollector.h"
#include "core/Singleton.h"
#include "engine/Stream.h"
#include "tables/Actress_VoiceTableAccessor.h"
#include "tables/AttackeventTableAccessor.h"
#include "tables/BadstatusTableAccessor.h"
#include "tables/BadstatusresistTableAccessor.h"
#include "tables/BadstatuswreakTableAccessor.h"
#include "tables/BallisticsparameterTableAccessor.h"
#include "tables/Battle_Ui_IconTableAccessor.h"
#include "tables/BattlecameraparameterTableAccessor.h"
#include "tables/BattledefinesTableAccessor.h"
#include "tables/BattledivisionsettingTableAccessor.h"
#include "tables/BulletparameterTableAccessor.h"
#include "tables/Chara_BaseTableAccessor.h"
#include "tables/CombopatternTableAccessor.h"
#include "tables/EnemyparameterTableAccessor.h"
#include "tables/Equipment_BaseTableAccessor.h"
#include "tables/FunnelparamsTableAccessor.h"
#include "tables/MessageTableAccessor.h"
#include "tables/Power_Color_ParameterTableAccessor.h"
#include "tables/ShoteventTableAccessor.h"
#include "tables/SkillactiveTableAccessor.h"
#include "tables/SkilldetailTableAccessor.h"
#include "tables/SkillpassiveTableAccessor.h"
#include "tables/SkilltriggerTableAccessor.h"
#include "tables/StepparamsTableAccessor.h"
#include "tables/Weapon_BaseTableAccessor.h"

namespace {

template <class... Accessors>
std::vector<void (*)()> stepsFor() {
    return {[] { Singleton<Accessors>::Instance(); }...};
}

const std::vector<void (*)()> steps =
    stepsFor<Chara_BaseTableAccessor, Actress_VoiceTableAccessor, Weapon_BaseTableAccessor, Equipment_BaseTableAccessor,
             SkillactiveTableAccessor, SkillpassiveTableAccessor, SkilltriggerTableAccessor, SkilldetailTableAccessor,
             BadstatusTableAccessor, BadstatuswreakTableAccessor, BadstatusresistTableAccessor,
             BulletparameterTableAccessor, BallisticsparameterTableAccessor, EnemyparameterTableAccessor,
             ShoteventTableAccessor, AttackeventTableAccessor, CombopatternTableAccessor, FunnelparamsTableAccessor,
             BattledefinesTableAccessor, BattlecameraparameterTableAccessor, BattledivisionsettingTableAccessor,
             StepparamsTableAccessor, Battle_Ui_IconTableAccessor, Power_Color_ParameterTableAccessor>();

engine::Routine preload(engine::Observer<float> progress, engine::CancelFlag isCancelled) {
    auto startup = Singleton<GameTableStartup>::share();
    if (AppInfo::SystemMemorySizeType() <= AppInfo::MemorySizeType::Low) {
        startup->IsValid = true;
        progress.yield(1);
        co_return;
    }
    const float count = static_cast<float>(steps.size()) + 1; // the messages are one step
    auto messages = Singleton<MessageTableAccessor>::share()->setupAsync(&isCancelled).doOnValue([=](float value) {
        progress.next(value / count);
    });
    co_await messages.run(); // an error ends them too
    for (size_t i = 0; i < steps.size(); ++i) {
        if (isCancelled) co_return;
        steps[i]();
        progress.next(static_cast<float>(i + 1) / count);
        co_await engine::nextFrame();
    }
    co_await RegularGarbageCollector::unloadResources().run();
    startup->IsValid = true;
    progress.yield(1);
}

}

engine::Stream<float> GameTableStartup::setupAsync() {
    return IsValid ? engine::Stream<float>::value(1) : engine::Stream<float>::fromRoutine(preload);
}
