/*
 * Rebuilds the row of reward icons from scratch at each refresh and fits the width of the pop to
 * it.
 */
#include "screens/festa/RewardPop.h"
#include "base/Text.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "screens/catalog/CatalogIcon.h"

namespace Pages::Frame::QuestTop::SubPages::FestaTop {

COMPONENT(RewardPop)

void RewardPop::fields(engine::Fields& f) {
    f("elemTemplate_", elemTemplate_);
    f("scenaIcon_", scenaIcon_);
    f("compIcon_", compIcon_);
    f("elemParent_", elemParent_);
    f("elemW_", elemW_);
}

void RewardPop::refresh(const Next& rewards) {
    // The list is emptied first, so the new icons are not mixed with the old ones.
    for (const auto& icon : std::exchange(elem_, {}))
        if (icon) engine::destroyNow(icon->object());
    const bool hasEpisodes = !rewards.FestaScenarios().empty();
    scenaIcon_->setActive(hasEpisodes);
    compIcon_->setActive(rewards.IsCompleted().value_or(false));
    // The episode icon takes the first place, so rewards start one step later. With a step of 100,
    // episodes and two rewards put the icons at 100 and 200 and make the width 300.
    float x = hasEpisodes ? elemW_ : 0;
    for (const auto reward : rewards.Rewards()) {
        auto* icon = elem_.emplace_back(engine::instantiate(elemTemplate_.get(), elemParent_.get())).get();
        icon->rectTransform()->setAnchoredPosition({x, 0});
        icon->setup(texMngr_);
        icon->load(StrId::cnv(base::trimmed(reward.CatalogId().value_or(""))), reward.Amount());
        x += elemW_;
    }
    rectTransform()->setWidth(x);
}

}
