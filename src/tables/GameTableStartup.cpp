/*
 * Creates the singletons of the tables ahead of use and reports progress as a stream. The routine
 * sets up the messages first, then runs one step in each frame, then unloads resources and only at
 * the end marks the startup as done. Once that mark is set, a further call to setupAsync gets a
 * finished stream and doesn't start the routine.
 */
#include "tables/GameTableStartup.h"
#include "app/AppInfo.h"
#include "app/RegularGarbageCollector.h"
#include "core/Singleton.h"
#include "engine/Stream.h"
#include "tables/MessageTableAccessor.h"
#include "tables/battle/AttackeventTableAccessor.h"
#include "tables/battle/BallisticsparameterTableAccessor.h"
#include "tables/battle/Battle_Ui_IconTableAccessor.h"
#include "tables/battle/BattlecameraparameterTableAccessor.h"
#include "tables/battle/BattledefinesTableAccessor.h"
#include "tables/battle/BattledivisionsettingTableAccessor.h"
#include "tables/battle/BulletparameterTableAccessor.h"
#include "tables/battle/CombopatternTableAccessor.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "tables/battle/FunnelparamsTableAccessor.h"
#include "tables/battle/ShoteventTableAccessor.h"
#include "tables/battle/StepparamsTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/scenario/Actress_VoiceTableAccessor.h"
#include "tables/skills/BadstatusTableAccessor.h"
#include "tables/skills/BadstatusresistTableAccessor.h"
#include "tables/skills/BadstatuswreakTableAccessor.h"
#include "tables/skills/Power_Color_ParameterTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "tables/skills/SkilldetailTableAccessor.h"
#include "tables/skills/SkillpassiveTableAccessor.h"
#include "tables/skills/SkilltriggerTableAccessor.h"

namespace {

// Expands to one lambda for each accessor, in the order of the template arguments. They capture
// nothing, so they fit into plain function pointers.
template <class... Accessors>
std::vector<void (*)()> stepsFor() {
    return {[] { Singleton<Accessors>::Instance(); }...};
}

// Only pointers are stored when the program starts; no table is opened until a step is called. The
// order here is the order of opening.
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
    // Nothing is opened on such a device, yet the startup counts as done, so later calls finish at
    // once.
    if (AppInfo::SystemMemorySizeType() <= AppInfo::MemorySizeType::Low) {
        startup->IsValid = true;
        progress.yield(1);
        co_return;
    }
    // With 24 tables the count is 25. A message value of 0.5 shows as 0.02, the first table gives
    // 0.04 and the last 0.96; the final 1 comes after the unloading.
    const float count = static_cast<float>(steps.size()) + 1; // the messages are one step
    // The setup gets the address of a flag that lives in this coroutine, so it has to be awaited
    // before the coroutine ends.
    auto messages = Singleton<MessageTableAccessor>::share()->setupAsync(&isCancelled).doOnValue([=](float value) {
        progress.next(value / count);
    });
    co_await messages.run(); // an error ends them too
    for (size_t i = 0; i < steps.size(); ++i) {
        // Also catches a cancellation during the messages. IsValid stays false, so the next call
        // runs the routine again.
        if (isCancelled) co_return;
        steps[i]();
        progress.next(static_cast<float>(i + 1) / count);
        // Spreads the loading over frames, and gives the flag a chance to change between steps.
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
