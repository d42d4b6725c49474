/*
 * Offers the special skills of the user's characters that share an actress with the given one, and
 * hands the chosen skill to the caller. skillsFor() gathers the ids; setup() turns them into
 * entries, marks the present one and wires the button. lastSelInfo_ ties these together: a
 * selection moves it, and the button reads it.
 */
#include "screens/catalog/detail/SkillSelectWin.h"
#include "app/Game.h"
#include "core/Singleton.h"
#include "screens/catalog/strip/StripHolder.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Common::SkillSelectWin {

COMPONENT(Body)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;
using UI::BtmCatHolder::Holder::ElemInfo;

void Body::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("submitBtn_", submitBtn_);
}

void Body::create(engine::RectTransform* parent, CharaPtr chara, OnSubmit onSubmit) {
    SimpleWindow::create<Body>(parent, "SkillSelectWindow",
                               {.size = engine::Vector2{788, 939},
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(Game::TexManager(), chara, onSubmit); });
}

// Priorities run from high to low, and a character without a catalog line counts as 0. The stable
// sort keeps equal ones in the order of characterList. A skill that two characters share stays at
// its first place: lists (A, B) and (B, C) give A, B, C.
std::vector<Hash> Body::skillsFor(const UserData::Chara& chara) {
    const auto catalog = Singleton<CatalogTableAccessor>::Instance();
    const auto status = UserStatus::Instance();
    std::vector<std::pair<int, Hash>> charas; // with their priorities, as whole numbers
    for (const auto& [id, each] : status->characterList) {
        if (each->ActressId() != chara.ActressId()) continue;
        const auto* line = catalog->get(id);
        charas.emplace_back(line ? int(line->sortPriority) : 0, id);
    }
    std::ranges::stable_sort(charas, std::greater(), &std::pair<int, Hash>::first);
    std::vector<Hash> skills;
    for (const auto& [priority, id] : charas) {
        const auto ids = Singleton<Chara_BaseTableAccessor>::Instance()->getSpSkillIds(id);
        for (int i = 0; ids && i < ids.Count(); i++)
            if (std::ranges::find(skills, Hash(ids[i])) == skills.end()) skills.push_back(Hash(ids[i]));
    }
    return skills;
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, const CharaPtr& chara, OnSubmit onSubmit) {
    holder_->setup(texMngr, [this](const std::shared_ptr<ElemInfo>& info) {
        // Clearing the old mark has to come first: when the same entry is selected again both
        // pointers are equal, and the other order would leave it unmarked.
        if (lastSelInfo_) lastSelInfo_->isSelected = false;
        lastSelInfo_ = info;
        info->isSelected = true;
        submitBtn_->setInteractable(true);
    });
    for (const Hash skill : skillsFor(*chara)) {
        const auto info = ElemInfo::createForSkill(skill, chara->Id(), skill == chara->SpSklId());
        if (info->isSelected) lastSelInfo_ = info;
        holder_->push(info);
    }
    // With no entry marked the button starts disabled until one is selected, so the click below
    // finds lastSelInfo_ set.
    submitBtn_->setInteractable(lastSelInfo_ != nullptr);
    submitBtn_->onClick.add([this, onSubmit] {
        // Copied before close(), so that the callback needs none of the body's fields afterwards.
        const Hash skill = lastSelInfo_->id;
        close(nullptr, false);
        if (onSubmit) onSubmit(skill);
    });
}

}
