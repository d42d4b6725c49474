/*
 * Fills the resource bar with what the gacha costs. The entries are collected first, their costs
 * are made into element infos, and a copy of the template is built from these.
 */
#include "screens/gacha/view/ResBarRoot.h"
#include "core/Singleton.h"
#include "tables/gacha/Gacha_GroupTableAccessor.h"
#include "ui/marks/ResourceIcon.h"

namespace Pages::Frame::GachaTop::SubPages::GachaView {

COMPONENT(ResBarRoot)

void ResBarRoot::fields(engine::Fields& f) { f("packTemplate_", packTemplate_); }

void ResBarRoot::setup(const GachaManager& gachaMngr, TexClusterForImage::ManagerRoot* texMngr) {
    using Mode = GachaManager::GachaInfo::Mode;
    std::vector<GachaManager::EntryPtr> entries{gachaMngr.Current};
    const auto gacha = gachaMngr.CurGacha();
    // With a pack id, the list is built anew from GachaList, so the current entry isn't taken
    // twice. Entries for festa only are left out.
    if (gacha && gacha->groupPackId != base::Hash()) {
        entries.clear();
        for (const auto& other : gachaMngr.GachaList)
            if (!other->isFestaOnly && other->groupPackId == gacha->groupPackId) entries.push_back(other);
    }
    std::vector<base::Hash> costs = makeCosts(entries);
    const bool isSeason = gacha && (gacha->mode == Mode::Season || gacha->mode == Mode::Box);
    if (isSeason && Singleton<Gacha_GroupTableAccessor>::Instance()->getShowGemBtn(gacha->id)) add(costs, {});

    std::vector<ResourceBar::Pack::ElemInfo> infos;
    for (base::Hash cost : costs) infos.emplace_back(cost);
    body_ = engine::instantiate(packTemplate_.get(), transform());
    body_->object()->setActive(true);
    body_->rebuild(infos, texMngr, isSeason);
    body_->show(true, true);
    // Asked of the finished list, so a cost added for the gem button above counts too.
    IsNeed2ShowLawBtn = std::ranges::any_of(infos, &ResourceBar::Pack::ElemInfo::isGem);
}

}
