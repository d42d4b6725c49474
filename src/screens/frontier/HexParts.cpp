/*
 * Fills the small widgets that show a reward, a number of keys or a price. They can be shown again
 * with other contents: icons are set up on first use, and later calls only change what they
 * display.
 */
#include "screens/frontier/HexParts.h"
#include "app/Game.h"
#include "core/Singleton.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/ScrollHolders.h"
#include "tables/frontier/Frontier_MapTableAccessor.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(RewardIcon)
COMPONENT(KeyCount)
COMPONENT(ResourceLine)

using base::Hash;

void RewardIcon::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("got_", got_);
    f("button_", button_);
}

void RewardIcon::show(TexClusterForImage::ManagerRoot* texManager, Hash id, int64_t count, bool isGot) {
    const bool isThere = id != Hash();
    // Kept in a member because the tap handler, added once, reads it when tapped and so tells of
    // the reward shown at that time.
    id_ = id;
    object()->setActive(isThere);
    if (!isThere) return;
    got_->setActive(isGot);
    if (!icon_->IsInitialized()) {
        icon_->setup(texManager);
        button_->onClick.add([this, texManager] {
            Common::CatalogHolder::ScrollHoldersRoot::showElemDetailWin(
                texManager, std::make_shared<Common::CatalogHolder::ElemInfo>(id_));
        });
    }
    icon_->load(id, count);
    // Checked after loading, as there may be no Body to mark.
    if (icon_->Body) icon_->Body->isValid = !isGot;
}

void KeyCount::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("count_", count_);
}

void KeyCount::show(Hash map, size_t key, const std::string& text) {
    const std::string picture = Singleton<Frontier_MapTableAccessor>::Instance()->getKeyIcon(map, int(key));
    if (!icon_->IsInitiaized()) icon_->setup(Game::TexManager());
    // Without a picture nothing is loaded, and the icon keeps what it had.
    if (!picture.empty()) icon_->load(picture, picture);
    setText(text);
}

void KeyCount::setText(const std::string& text) { count_->setText(text); }

void ResourceLine::fields(engine::Fields& f) {
    f("icons_", icons_);
    f("need_", need_);
    f("have_", have_);
    f("normal_", normal_);
    f("notEnough_", notEnough_);
}

void ResourceLine::reset(int64_t have, int64_t need, Mode mode) {
    for (const auto& icon : icons_) icon->reset(mode);
    showNumbers(have, need);
}

void ResourceLine::reset(int64_t have, int64_t need, Hash item) {
    // An empty item stands for gold, which has a mode instead of an item id.
    if (item == Hash()) return reset(have, need, Mode::Gold);
    for (const auto& icon : icons_) icon->reset(item);
    showNumbers(have, need);
}

void ResourceLine::showNumbers(int64_t have, int64_t need) {
    // Set before the tests for missing labels, so isEnough holds even where no number is
    // displayed. Having exactly what is needed is enough: 5 of 5 gives true.
    isEnough_ = have >= need;
    if (need_) need_->setValue(double(need), true);
    if (!have_) return;
    have_->setValue(double(have), true);
    have_->setColour(isEnough_ ? normal_ : notEnough_);
}

}
