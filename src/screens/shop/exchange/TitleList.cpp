#include "screens/shop/exchange/TitleList.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "net/webapi/records/CommonReward.h"
#include "screens/shop/exchange/ItemShop.h"
#include "tables/items/Item_Exchange_GroupTableAccessor.h"
#include "ui/text/UITextEx.h"

namespace Common::ItemShop {

Group::Group(const WebApi::Decoder::CommonItemExchangeGroupType& record)
    : id(record.GroupId().value_or("")), expireAt(record.ExpireAt()) {
    for (const auto item : record.Items())
        items.push_back({.exchangeId = item.ExchangeId().value_or(""),
                         .catalogId = item.CatalogId().value_or(""),
                         .materialId = item.MaterialId().value_or(""),
                         .lockMessage = item.LockMessage().value_or(""),
                         .amount = item.Amount(),
                         .costAmount = item.CostAmount(),
                         .remainCount = item.RemainCount(),
                         .limitType = item.LimitType(),
                         .resetAt = item.ResetScheduledAt().value_or(0),
                         .isNew = item.IsNew().value_or(false),
                         .isLocked = !item.IsUnlock().value_or(true),
                         .sortPriority = float(item.SortPriority().value_or(0))});
}

namespace TitleList {

COMPONENT(Elem)
COMPONENT(ScrollHolder)
COMPONENT(Root)

ElemInfo::ElemInfo(Group group) : data(std::move(group)) {
    const auto& groups = *Singleton<Item_Exchange_GroupTableAccessor>::Instance();
    const base::Hash id = StrId::cnv(data.id);
    sortPriority = groups.getSortPriority(id);
    spriteName_ = groups.getListBanner(id);
}

void Elem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("expireAt_", expireAt_);
    f("expireAtBase_", expireAtBase_);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) {
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, info);
    object()->setName(Info()->data.id); // its banner has no text for a walk to find
    expireAt_->setText(Body::getDurationText(Info()->data.expireAt));
    expireAtBase_->setActive(Info()->data.expireAt != 0);
}

void Root::fields(engine::Fields& f) { f("holder_", holder_); }

Root* Root::show(const Root* blockTemplate, engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr,
                 const std::vector<Group>& groups, bool isBack, OnSelected onSelected) {
    Root* root = engine::instantiate(blockTemplate, parent);
    root->object()->setActive(true);
    root->showCore(false, !isBack, 0);
    root->holder_->setup(texMngr, [onSelected](const ScrollHolder::Info& info) { onSelected(info->data); });
    for (const Group& group : groups) root->holder_->push(std::make_shared<ElemInfo>(group));
    root->holder_->resetViewPos(0);
    return root;
}

}

}
