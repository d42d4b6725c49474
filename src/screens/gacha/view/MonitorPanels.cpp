/*
 * Fills and moves the monitor's texts about the character on the stage. The text lines share a
 * base that steps through a list and keeps a clock, while the subclasses turn time into a
 * position. ParamPanel and SkillPanel work in two halves: show writes the content when the
 * character changes, and update, called per frame, passes the visible flag to the animator and
 * moves what is running. ParamPanel also needs setup before either of them.
 */
#include "screens/gacha/view/MonitorPanels.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "math/NTweener.h"
#include "screens/catalog/CatalogName.h"
#include "screens/gacha/view/ParamBlocks.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Ex_ActressTableAccessor.h"
#include "tables/gacha/Gacha3_PrizeTableAccessor.h"
#include "tables/gacha/Gacha_GroupTableAccessor.h"
#include "tables/scenario/Voice_Actor_ListTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "ui/marks/Attributes.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include <sstream>

namespace Pages::Frame::GachaTop::SubPages::GachaView::MonitorUI::Normal {

COMPONENT(ParamPanel)
COMPONENT(SkillPanel)

using base::Hash;
using PMath::NTweener;

// --- lines

TxtLineBase::TxtLineBase(::UI::UITextEx* label)
    : sizeX_(label->transform()->parent()->object()->rect()->size().x),
      pos0_(label->rectTransform()->anchoredPosition()),
      label_(label) {}

// An empty list blanks the label here, because restart then returns without touching it.
void TxtLineBase::reset(std::vector<std::string> texts) {
    texts_ = std::move(texts);
    if (texts_.empty()) label_->setText("");
    restart();
}

void TxtLineBase::restart() {
    if (texts_.empty()) return;
    index_ = -1;
    next();
}

void TxtLineBase::next() {
    t_ = 0;
    // With three lines the index runs 0, 1, 2, 0. The list mustn't be empty, or this divides by
    // zero; the callers check that. The size is cast to int so that -1 isn't turned into a huge
    // unsigned number.
    index_ = (index_ + 1) % int(texts_.size());
    label_->setText(texts_[size_t(index_)]);
    // Puts the new text at its starting place in the same frame, or it would flash where the old
    // one ended.
    update(0);
}

void TxtLineBase::place(float x) { label_->rectTransform()->setAnchoredPosition({x, pos0_.y}); }

void NewsTxtLine::reset(std::vector<std::string> texts) {
    place(pos0_.x);
    // Chosen so that sizeX_ - posX_ equals the label's own place: with a width of 400 and a place
    // of 10 it is 390, and the first move starts from 10 without a jump. It must be set before the
    // base's reset, which already calls update(0).
    posX_ = sizeX_ - pos0_.x;
    restT_ = 0;
    TxtLineBase::reset(std::move(texts));
}

void NewsTxtLine::update(float dt) {
    constexpr float RestTime = 2.5f, Speed = 150;
    if (texts_.empty()) return;
    // The rest time is zeroed in reset alone, so once it is used up the later lines run straight
    // through.
    if ((restT_ += dt) < RestTime) return;
    posX_ += dt * Speed;
    place(sizeX_ - posX_);
    // The line is out on the left after its own width plus the panel's: 350 and 400 make 750,
    // which takes 5 s at this speed. The next one then starts at the right edge.
    if (posX_ <= label_->calcPreferredSize().x + sizeX_) return;
    posX_ = 0;
    next();
}

void FlavorTxtLine::update(float dt) {
    constexpr float In = 0.5f, Rest = 3.1f, Out = 3.7f;
    if (texts_.empty()) return;
    TxtLineBase::update(dt);
    // Checked before placing, so the share of the way out below stays under 1.
    if (t_ >= Out) return next();
    // Comes in from the left within 0.5 s, stands until 3.1 s and leaves to the right during the
    // last 0.6 s.
    if (t_ < In)
        place(NTweener::easeOutQuint(-sizeX_, pos0_.x, t_ / In));
    else
        place(t_ < Rest ? pos0_.x : NTweener::easeInQuint(pos0_.x, sizeX_, (t_ - Rest) / (Out - Rest)));
}

// --- who she is

void ParamPanel::fields(engine::Fields& f) {
    f("anim_", anim_, "Closed; IsOpen?: Opening > Open; OpenShot!: Shot > Open");
    f("rarityStars_", rarityStars_, 4);
    f("nameLbl_", nameLbl_);
    f("cvLbl_", cvLbl_);
    f("flavorLbl_", flavorLbl_);
    f("goodAttrIcon_", goodAttrIcon_);
    f("goodWepIcon_", goodWepIcon_);
    f("sklIcon_", sklIcon_);
    f("sklLbl_", sklLbl_);
    f("prmBlocks_", prmBlocks_, 2);
    f("prmBlkSftT_", prmBlkSftT_);
    f("prmBlkSftSepT_", prmBlkSftSepT_);
    f("cvMessageTableName_", cvMessageTableName_);
}

void ParamPanel::setup(TexClusterForImage::ManagerRoot* texMngr) {
    // The line takes the label's present position as its resting place, so it must be made before
    // anything moves the label. show and update use it unchecked.
    flavorTxtLine_ = std::make_unique<FlavorTxtLine>(flavorLbl_.get());
    nameLbl_->setup(texMngr);
    if (sklIcon_) sklIcon_->setup(texMngr);
}

static std::vector<std::string> linesOf(const std::string& text) {
    std::vector<std::string> lines;
    std::istringstream in(text);
    for (std::string line; std::getline(in, line);) lines.push_back(line);
    // An empty text still gives one blank line, so the result is never an empty list.
    if (lines.empty()) lines.emplace_back();
    return lines;
}

// Keeps the texts of the picked-up prizes by catalog id, already split into lines, so changing the
// character doesn't read the table again.
void ParamPanel::readFlavours(const GachaManager::GachaInfo& gacha) {
    flavorTxtCache_.clear();
    const Gacha3_PrizeTableAccessor prizes(Singleton<Gacha_GroupTableAccessor>::Instance()->getPrize(gacha.id));
    for (Hash key : prizes.HashKeys())
        if (prizes.getPickup(key))
            flavorTxtCache_[prizes.getCatalogId(key)] = linesOf(Configs::getMessageStr(prizes.getFlavorText(key)));
}

void ParamPanel::show(const std::shared_ptr<GachaManager::GachaInfo>& gacha, const GachaManager::Pickup& pickup) {
    if (gacha != lastGacha_) {
        lastGacha_ = gacha;
        readFlavours(*gacha);
    }
    // Filling the panel restarts the flavour line and the blocks, so a repeated call for the same
    // character must stop here.
    if (pickup.catId == lastCatId_) return;
    lastCatId_ = pickup.catId;

    const UserData::Chara& chara = *pickup.movieChara;
    const size_t rarity = CatalogTableAccessor::rarityOf(chara.Id());
    nameLbl_->setName(chara.Id());
    const Hash actor = Singleton<Ex_ActressTableAccessor>::Instance()->getCvId(chara.ExActressId());
    const std::string voice =
        Configs::getMessageStr(Singleton<Voice_Actor_ListTableAccessor>::Instance()->getName(actor));
    cvLbl_->setText(cvMessageTableName_.empty() ? voice
                                                : base::format(Configs::getMessageStr(cvMessageTableName_), voice));
    // Rarity 3 lights the first three of the four stars.
    for (size_t i = 0; i < rarityStars_.size(); i++) rarityStars_[i]->setActive(i < rarity);

    const auto flavour = flavorTxtCache_.find(pickup.catId);
    if (flavour == flavorTxtCache_.end())
        Diagnostics::Error::warn("flavor text is not found:cId=" +
                                 Singleton<CatalogTableAccessor>::Instance()->getKeyFromHash(pickup.catId) +
                                 ", gId=" + std::to_string(gacha->id.value));
    // Reset even if no text was found; a blank line replaces the words about the previous
    // character.
    flavorTxtLine_->reset(flavour == flavorTxtCache_.end() ? std::vector<std::string>{""} : flavour->second);

    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    const int attribute = charas->getGoodAttr(chara.Id());
    // Attribute 4 becomes index 0 and 5 becomes 1. 0 is caught apart, as the subtraction would
    // make it -4 and not -1.
    if (goodAttrIcon_) goodAttrIcon_->setIdx(attribute ? attribute - 4 : -1);
    if (goodWepIcon_)
        goodWepIcon_->setIcon(int(charas->getGoodLWeapon(chara.Id())) - 1, int(charas->getGoodSWeapon(chara.Id())) - 1);
    const auto skills = Singleton<SkillactiveTableAccessor>::Instance();
    const std::string icon = skills->getIcon(chara.SpSklId());
    if (sklIcon_) sklIcon_->load(icon, icon);
    if (sklLbl_) sklLbl_->setText(Configs::getMessageStr(skills->getName(chara.SpSklId())));
    // Starts the clock anew together with the types set below, so updateBlocks goes on from the
    // same values.
    blockT_ = 0;
    for (size_t i = 0; i < prmBlocks_.size(); i++)
        prmBlocks_[i]->init(pickup.movieChara, OnePrmBlock::PrmType(i % OnePrmBlock::PrmTypes));
}

void ParamPanel::updateBlocks(float dt) {
    blockT_ += dt;
    const int count = int(prmBlocks_.size());
    for (int i = 0; i < count; i++) {
        // Block i runs i times the separation behind the first; until its delay is over its time
        // stays 0.
        const float own = std::max(0.f, blockT_ - float(i) * prmBlkSftSepT_);
        // A shift time of 0 or less stops the turning and avoids a division by zero.
        const int turns = prmBlkSftT_ > 0 ? int(own / prmBlkSftT_) : 0;
        // Each turn moves on by the number of blocks, so that together they show the next group.
        // With two blocks, 2 s and 0.1 s apart, at 2.05 s the first has gone from type 0 to 2
        // while the second is still at 1; soon after 2.1 s it goes to 3, both before the modulo.
        prmBlocks_[size_t(i)]->prmType = OnePrmBlock::PrmType((i + turns * count) % OnePrmBlock::PrmTypes);
        prmBlocks_[size_t(i)]->update(dt);
    }
}

void ParamPanel::update(float dt) {
    flavorTxtLine_->update(dt);
    updateBlocks(dt);
    anim_->setFlag("IsOpen", visible);
    // On becoming visible the panel begins with the first flavour line again, wherever the hidden
    // one had got to.
    if (visible && !lastVis_) flavorTxtLine_->restart();
    lastVis_ = visible;
}

void ParamPanel::openShot() { anim_->setTrigger("OpenShot"); }

// --- what she can do

void SkillPanel::fields(engine::Fields& f) {
    f("anim_", anim_, "Closed; IsOpen?: Opening > Open");
    f("nameLbl_", nameLbl_);
    f("descLbl_", descLbl_);
}

void SkillPanel::show(const UserData::Chara& chara) {
    if (lastChara_ == &chara) return;
    lastChara_ = &chara;
    const auto skills = Singleton<SkillactiveTableAccessor>::Instance();
    nameLbl_->setText(Configs::getMessageStr(skills->getName(chara.SpSklId())));
    descLbl_->setText(Configs::getMessageStr(skills->getDesc(chara.SpSklId())));
}
void SkillPanel::update() { anim_->setFlag("IsOpen", visible); }
// Jumps to the state directly, past the transitions. The flag is left alone, so a panel that is
// still wanted opens again from there.
void SkillPanel::closeImmediate() { anim_->play("Closed"); }

}
