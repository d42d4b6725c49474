/*
 * Fills in the speaker's name at once and her portrait when its texture arrives. setup finds the
 * picture's name in the tables, and loadTexture serves it from texCache_ or loads it, moving
 * state_ from Loading to Complete on the way.
 */
#include "scenario/view/Icon.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Texture.h"
#include "scenario/Loads.h"
#include "scenario/view/MessageWindow.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/scenario/NpcTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/text/UITextEx.h"

namespace Scenario {

COMPONENT(Icon)

using engine::Stream, engine::Unit;
using Texture = engine::Ref<engine::Texture>;

void Icon::fields(engine::Fields& f) {
    f("tellerName_", tellerName_);
    f("tellerNameBase_", tellerNameBase_);
    f("icon_", icon_);
    f("anin_", anin_, "Default!: Default*; Noise!: Noise*; WhiteNoise?: WhiteNoise*");
}

// A zero hash gives no name and asks no table. The character table goes first; an id it lacks is
// looked up among the NPCs.
static std::string pictureOf(base::Hash teller) {
    if (!teller.value) return "";
    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    return charas->containsKeyHash(teller) ? charas->getIcon2(teller)
                                           : Singleton<NpcTableAccessor>::Instance()->getIcon(teller);
}

Stream<Unit> Icon::setup(base::Hash tellerHash, bool isName) {
    if (tellerName_) tellerName_->setText(MessageWindow::tellerName(tellerHash, WindowSetting::TellerType::Normal));
    if (tellerNameBase_) tellerNameBase_->setActive(isName);
    if (!icon_) return Stream<Unit>::value({});
    // The name is found now, but loading and the change of state_ wait until somebody subscribes.
    return Stream<Unit>::defer([this, name = pictureOf(tellerHash)] {
               return loadTexture(name).map([this](const Texture& picture) { icon_->setTexture(picture); });
           })
        .bindTo(*this);
}

Stream<Texture> Icon::loadTexture(const std::string& texName) {
    state_ = LoadState::Loading;
    const auto complete = [this] { state_ = LoadState::Complete; };
    // No name still yields a value, a null texture, so setup replaces the last speaker's portrait
    // instead of leaving it.
    if (texName.empty()) return Stream<Texture>::value(nullptr).finally(complete);
    if (auto known = texCache_.find(texName); known != texCache_.end())
        return Stream<Texture>::value(known->second).finally(complete);
    // finally sets Complete however the load ends, so a failed one does not leave state_ at
    // Loading.
    return loadAsset<engine::Texture2D>(texName)
        .map(
            [this, texName](const engine::Ref<engine::Texture2D>& loaded) { return texCache_[texName] = loaded.get(); })
        .finally(complete);
}

}
