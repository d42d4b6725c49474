/*
 * Loads the title picture of a prize ahead of time and shows it on one of up to four plates,
 * chosen by the kind of prize. Root::preload asks the chosen plate for its data and parks the
 * answer in loadingData_; prepareShow moves it to forUseData_, and show hands it to the plate that
 * made it while the others hide. The order is setup once, then for each prize preload, a wait for
 * IsLoaded, prepareShow, and show as often as wanted. A missing picture leaves the plate without
 * an image but doesn't hold up the sequence.
 */
#include "screens/gacha/movie/TitleFxPlane.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Texture.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"

namespace Pages::Frame::GachaTop::SubPages::Movie::TitleFxPlane {

COMPONENT(BodyName)
COMPONENT(BodyItem)
COMPONENT(Root)

using base::Hash;
using Category = CatalogTableAccessor::Category;
using Diagnostics::Error;
using engine::Stream;
using engine::Texture2D;
using engine::Unit;

// --- a plate

Stream<BodyBase::Data> BodyBase::preload(const ResultInfo& result) {
    const auto [id, name] = assetOf(result);
    auto texture = name.empty() ? Stream<engine::Ref<Texture2D>>::value(nullptr)
                                : IO::AsyncAssetLoader::loadAssetBundleAssetAsync<Texture2D>(
                                      Configs::AssetPathConverter()->convertAssetBundlePath(name), name)
                                      .catchError([name](std::exception_ptr) {
                                          // The failure becomes a null texture, so the stream
                                          // still yields data and Root::IsLoaded still turns true;
                                          // ViewMovie waits for that flag before it shows a prize.
                                          Error::stop("\"" + name + "\" didn't arrive");
                                          return Stream<engine::Ref<Texture2D>>::value(nullptr);
                                      });
    // The data carries the plate that made it, so Root::show needn't choose again from the result.
    return texture.map([id, self = engine::Ref<BodyBase>(this)](const engine::Ref<Texture2D>& loaded) -> Data {
        return std::make_shared<LoadingData>(LoadingData{id, loaded, self});
    });
}

void BodyBase::show(const Data& data) {
    // Compared by pointer: repeated calls with the same data do nothing, while a new preload of
    // the same prize makes new data and is presented anew.
    if (data == ld_) return;
    ld_ = data;
    mainAnim_->setFlag("Visible", true);
    present(*data);
}

void BodyBase::hide() {
    if (!ld_) return;
    // Forgetting the data lets show present it again after a hide.
    ld_ = nullptr;
    mainAnim_->setFlag("Visible", false);
}

static void showTexture(::UI::UIRawImageEx& image, Texture2D* texture) {
    // With no texture the image goes off, or the picture of an earlier prize would stay visible.
    image.setEnabled(texture);
    if (texture) image.setTexture(texture);
}

void BodyName::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Panel; Rarity#:");
    f("nameImg_", nameImg_);
}
std::pair<Hash, std::string> BodyName::assetOf(const ResultInfo& result) const {
    const Hash id = result.movieChara->Id();
    return {id, Singleton<Chara_BaseTableAccessor>::Instance()->getNamePlate(id)};
}
void BodyName::present(const LoadingData& data) {
    const auto* line = CatalogTableAccessor::lineOf(data.cId);
    mainAnim_->setInteger("Rarity", line ? line->rarity : 0);
    showTexture(*nameImg_, data.texture.get());
}

void BodyItem::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Panel; IsPresent:; IsCostume:; IsAccessory:; IsCosTicket:");
    f("iconImg_", iconImg_);
    f("nameLbl_", nameLbl_);
}
std::pair<Hash, std::string> BodyItem::assetOf(const ResultInfo& result) const {
    const Hash id = result.prizeInfo.mainCat.cId;
    const auto* line = CatalogTableAccessor::lineOf(id);
    return {id, line ? line->icon : ""};
}
void BodyItem::present(const LoadingData& data) {
    const auto* line = CatalogTableAccessor::lineOf(data.cId);
    const Category category = line ? line->category : Category{};
    mainAnim_->setInteger("Rarity", line ? line->rarity : 0);
    if (nameLbl_) nameLbl_->setText(line ? Configs::getMessageStr(line->getName()) : "");
    mainAnim_->setFlag("IsPresent", category == Category::Present || category == Category::ExpPresent);
    mainAnim_->setFlag("IsCostume", category == Category::Costume);
    mainAnim_->setFlag("IsAccessory", category == Category::Accessory);
    mainAnim_->setFlag("IsCosTicket", data.cId == base::hashName("ticket_003_01"));
    showTexture(*iconImg_, data.texture.get());
}

// --- all of them

void Root::fields(engine::Fields& f) {
    f("bodyNameTemplate_", bodyNameTemplate_);
    f("bodyGupTemplate_", bodyGupTemplate_);
    f("bodyGupMaxTemplate_", bodyGupMaxTemplate_);
    f("bodyItemTemplate_", bodyItemTemplate_);
}

void Root::setup() {
    auto make = [this](const auto& prefab) -> BodyBase* {
        // A template that isn't set gives no plate, so bodyFor may return null.
        if (!prefab) return nullptr;
        auto* made = engine::instantiate(prefab.get(), transform());
        made->object()->setActive(true);
        return made;
    };
    bodyName_ = make(bodyNameTemplate_);
    bodyGup_ = make(bodyGupTemplate_);
    bodyGupMax_ = make(bodyGupMaxTemplate_);
    bodyItem_ = make(bodyItemTemplate_);
}

BodyBase* Root::bodyFor(const ResultInfo& result) const {
    if (result.prizeInfo.mainCat.cate != Category::Character) return bodyItem_;
    // For a character, isDupCancel unset gives bodyName_; with it set, withUpg chooses bodyGup_
    // and its absence bodyGupMax_.
    if (!result.prizeInfo.isDupCancel) return bodyName_;
    return result.prizeInfo.withUpg ? bodyGup_ : bodyGupMax_;
}

Stream<Unit> Root::preload(const ResultInfo& result) {
    // Data that no prepareShow has claimed is dropped with a warning, so there is room for one
    // title in waiting.
    if (loadingData_) {
        Error::warn("");
        loadingData_ = nullptr;
    }
    IsLoaded = false;
    BodyBase* body = bodyFor(result);
    // Without a plate the data is null, IsLoaded still turns true, and show then merely hides all
    // plates.
    auto data = body ? body->preload(result) : Stream<BodyBase::Data>::value(nullptr);
    return data.map([this](const BodyBase::Data& loaded) {
        loadingData_ = loaded;
        IsLoaded = true;
    });
}

void Root::prepareShow() {
    // Emptying loadingData_ makes room for the next preload while show goes on using this data.
    forUseData_ = std::exchange(loadingData_, nullptr);
    IsLoaded = false;
}

void Root::show() {
    BodyBase* shown = forUseData_ ? forUseData_->parent.get() : nullptr;
    if (shown) shown->show(forUseData_);
    for (const auto& body : {bodyName_, bodyGup_, bodyGupMax_, bodyItem_})
        if (body && body.get() != shown) body->hide();
}

void Root::hide() {
    for (const auto& body : {bodyName_, bodyGup_, bodyGupMax_, bodyItem_})
        if (body) body->hide();
}

}
