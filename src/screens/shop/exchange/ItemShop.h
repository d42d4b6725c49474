#pragma once
#include "screens/shop/exchange/Offer.h"
#include "ui/windows/FullscreenWindow.h"

namespace TexClusterForImage {
class ManagerRoot;
}

// Trades one thing for another.
namespace Common::ItemShop {

class RootBase;
namespace TitleList {
class Root;
}
namespace CatalogList {
struct ElemInfo;
class Root;
}

class Body : public FullscreenWindow::BodyBaseT<Body, engine::Unit> {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    static FullscreenWindow::RootFrame* show(TexMngr* texMngr, std::function<void(bool isBoughtAnything)> onClose);
    void setup(TexMngr* texMngr);
    void refresh(const std::optional<Group>& group); // as an answer has it; none: all groups anew
    void onCloseBtn() override;
    static std::string getDurationText(int64_t expireAt); // nothing for 0
    static bool isOverResource(const Offer& offer, int64_t count);
    static int64_t mostOf(const Offer& offer); // how often she can take it
    void fields(engine::Fields& f) override;

private:
    using Row = std::shared_ptr<CatalogList::ElemInfo>;
    CatalogList::Root* items() const; // null while the groups are shown
    void setupShopList(bool isBack);
    void showItems(const Group& group, bool isBack);
    void updateNewMark(const Group& group);
    void onSelect(const Row& row);
    void ask(const Row& row);
    void onExchange(const Offer& offer, const std::string& groupId, int count);
    void openGemShop(const Group& group);

    engine::Ref<engine::RectTransform> listRoot_;
    engine::Ref<TitleList::Root> titleListTemplate_;
    engine::Ref<CatalogList::Root> catalogListTemplate_;
    TexMngr* texMngr_ = nullptr;
    engine::Ref<RootBase> currentRoot_;
    int64_t callApiTime_ = 0; // when the server told the groups
    engine::Serial listupApiHandle_;
    bool isBoughtAnything_ = false;
};

}
