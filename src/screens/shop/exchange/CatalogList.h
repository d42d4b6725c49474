/*
 * Lays out the page for one exchange group. Root holds the group's data and the list, ElemInfo is
 * the data behind a row, and Elem draws it. ScrollHolder keeps the rows in order of SortPriority,
 * while Rsc shows a single balance. The owner creates a page with Root::show and later hands it
 * newer data through Root::refresh, which replaces the ElemInfo objects instead of changing them.
 */
#pragma once
#include "screens/shop/exchange/TitleList.h"
#include "ui/marks/MiniAlertMark.h"

namespace UI {
class UIButtonEx;
class UIImageEx;
namespace NumericText {
class Root;
}
}
namespace Common::CatalogIcon {
class AutoHandler;
}
namespace Common::ResourceIcon {
class Handler;
}

// What one group has to offer.
namespace Common::ItemShop::CatalogList {

// State of one offer at the moment the list was built. The flags do not follow later changes of
// the balance or the inventory.
struct ElemInfo : PageLayout::BaseHolders::ElemInfo {
    ElemInfo(base::Hash groupId, const Offer& offer);
    base::Hash id, groupId;
    std::string name, desc;
    Offer data;
    // The order matters: IsLimited is computed from IsLimitType, so it must be declared after it.
    bool IsResEnough, IsLimitType, IsLimited, IsSoldOut, IsAlreadyGot, IsLocked;
    float SortPriority() const; // what can't be had comes last
    // IsResEnough is left out on purpose of the mask: an offer the player can't afford is greyed,
    // not covered.
    bool IsVisibleMask() const { return IsLimited || IsSoldOut || IsAlreadyGot || IsLocked; }
    base::Hash CatId() const override { return id; }
};

class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void firstInitialize(PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         TexClusterForImage::ManagerRoot* texMngr) override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;
    void update(float dt) override;

private:
    void showStock(const ElemInfo& info);
    void showMask(const ElemInfo& info);

    engine::Ref<CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UITextEx> name_, desc_, unlimited_, exchangelimit_, btnText_;
    engine::Ref<::UI::UITextEx> limitedText_, soldoutText_, alreadyGotText_, lockedText_;
    engine::Ref<::UI::NumericText::Root> price_, stock_;
    engine::Ref<ResourceIcon::Handler> resourceIcon_;
    engine::Ref<engine::Object> exchangelimitRoot_, notEnouh_, mask_;
    engine::Ref<::UI::UIImageEx> btnFrame_;
    engine::Ref<MiniAlertMark::Handler> alertMark_;
    // frameColour_ is the frame's own colour, taken in firstInitialize as the base for tinting.
    // The other two colour the price, for enough and too little balance.
    engine::Colour frameColour_, priceColor_ = engine::Colour::white(), errorColor_{1, 0, 0, 1};
};

class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    // Puts the row at its sorted place, so callers may push offers in whatever order they come.
    void push(const Info& info);

protected:
    void onHolding(const InputSystem::FingerInput::DraggedParam& param,
                   PageLayout::BaseHolders::InnerElemData* elem) override;
};

// How much the player has of something that is traded for.
class Rsc : public ComponentEx {
public:
    using OnGemShop = std::function<void()>;
    void setup(base::Hash resource, OnGemShop onGemShop);
    void refresh();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<ResourceIcon::Handler> icon_;
    engine::Ref<::UI::NumericText::Root> resource_;
    engine::Ref<::UI::UIButtonEx> addGemButton_;
    // Set by setup; refresh depends on it.
    base::Hash id_;
};

class Root : public RootBase {
public:
    // Upper bound for the balance slots; further resources of a group are not shown.
    static constexpr int RESOURCES_MAX = 4;
    using OnSelected = std::function<void(const std::shared_ptr<ElemInfo>&)>;
    using OnGemShop = std::function<void(const Group&)>;
    // Clones the template under parent and returns the running page. isBack is inverted and passed
    // to showCore.
    static Root* show(const Root* blockTemplate, engine::RectTransform* parent,
                      TexClusterForImage::ManagerRoot* texMngr, const Group& group, bool isBack, OnSelected onSelected,
                      OnGemShop onGemShop);
    void refresh(const Group& group); // the view stays where it is
    const std::string& GroupId() const { return data_.id; }
    // An empty filterId excludes nothing.
    static bool isExclude(base::Hash filterId, base::Hash catId);
    void fields(engine::Fields& f) override;

private:
    void setup(TexClusterForImage::ManagerRoot* texMngr, OnSelected onSelected, OnGemShop onGemShop);
    void resetItemHolder(float viewPos, base::Hash filterId); // below 0: as it is
    void openFilter(TexClusterForImage::ManagerRoot* texMngr);

    engine::Ref<TexClusterForImage::ImageWithTexCluster> banner_;
    engine::Ref<::UI::UITextEx> expireAt_;
    engine::Ref<engine::Object> expireAtBase_, filterIcon_, emptyObj_;
    std::vector<engine::Ref<Rsc>> resources_;
    engine::Ref<ScrollHolder> holder_;
    engine::Ref<::UI::UIButtonEx> filterButton_;
    // An own copy, so the page does not depend on the caller's Group staying alive.
    Group data_;
    // Empty while no filter is set. It is kept here so that refresh can rebuild the list with the
    // same choice.
    base::Hash filterId_;
};

}
