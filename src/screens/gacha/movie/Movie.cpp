/*
 * Turns the prizes of a draw into presentation data and leads the player from the movie view to
 * the result view. setup builds the shared result list, prepares the stage and then shows the
 * movie view; when that view calls back, showResult puts the result view in its place and destroys
 * the first. Both views work with the same stage and list. The cover between prizes is kept as one
 * function, uncover_, which ends whatever is shown at the moment.
 */
#include "screens/gacha/movie/Movie.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "screens/gacha/SubPageRoot.h"
#include "screens/gacha/movie/LoadingIcon.h"
#include "screens/gacha/movie/MovieStage.h"
#include "screens/gacha/movie/ViewMovie.h"
#include "screens/gacha/movie/ViewResult.h"
#include "sound/MirelVoicePlayer.h"
#include "sound/Player.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gacha/Gacha3_PrizeTableAccessor.h"
#include "tables/gacha/Gacha_GroupTableAccessor.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/LoadingMark.h"
#include "ui/covers/TransitionFade.h"
#include "ui/covers/UniversalFader.h"
#include "ui/pages/VexilHeader.h"
#include "user/Chara.h"

namespace Pages::Frame::GachaTop::SubPages::Movie {

COMPONENT(Main)

using base::Hash;
using Category = CatalogTableAccessor::Category;
using Mode = GachaManager::GachaInfo::Mode;

void ViewBase::showCore(Main* parent, TexClusterForImage::ManagerRoot* texMngr, Stage* stage, ResultInfos results) {
    parent_ = parent;
    texMngr_ = texMngr;
    stage_ = stage;
    results_ = std::move(results);
    object()->setActive(true);
}

void Main::fields(engine::Fields& f) {
    f("stage_", stage_);
    f("viewMovie_", viewMovie_);
    f("viewResult_", viewResult_);
    f("upgFx_", upgFx_);
    f("ldFx_", ldFx_);
    f("fader_", fader_);
}

Movie::UpgFx::Handler* Main::UpgFx() const { return upgFx_; }

// --- how a prize is presented

static ResultInfo resultOf(const GachaManager::Result::Prize& prize, const Gacha3_PrizeTableAccessor& prizes) {
    const Hash row = prize.prizeId, chara = prizes.getMovieCharaId(row);
    // A prize with this flag takes its movie, voice and text from the Dup columns; the background
    // and the character come from the same row either way.
    const bool again = prize.isDupCancel;
    Hash costume, accessory;
    // The first costume among the extras counts, but a costume as the main prize replaces it
    // below. With neither, the hash stays empty.
    for (const GachaManager::CatData& item : prize.subCats)
        if (item.cate == Category::Costume && costume == Hash()) costume = item.cId;
    if (prize.mainCat.cate == Category::Costume) costume = prize.mainCat.cId;
    if (prize.mainCat.cate == Category::Accessory) accessory = prize.mainCat.cId;
    const auto player = Sound::MirelVoicePlayer::Instance();
    const Hash speaker = Singleton<Chara_BaseTableAccessor>::Instance()->getExActressId(chara);
    return {prize,
            again ? prizes.getDupMovieAssetName(row) : prizes.getMovieAssetName(row),
            prizes.getBgImgName(row),
            {player ? player->getCueSheet(speaker, Sound::MirelVoicePlayer::AssetType::Strengthen) : "",
             again ? prizes.getDupVoiceId(row) : prizes.getVoiceId(row),
             Configs::getMessageStr(again ? prizes.getDupVoiceText(row) : prizes.getVoiceText(row))},
            std::make_shared<UserData::Chara>(chara, 1, 0, 0, 0, costume, std::vector<Hash>{accessory}, nullptr,
                                              nullptr, nullptr, nullptr, Hash())};
}

void Main::setup(std::shared_ptr<GachaManager> gachaMngr, std::function<void()> onBack, std::function<void()> onRetry) {
    gachaMngr_ = std::move(gachaMngr);
    const auto& groups = *Singleton<Gacha_GroupTableAccessor>::Instance();
    const Hash group = gachaMngr_->GachaResult->srcEntry->id;
    const Gacha3_PrizeTableAccessor prizes(groups.getPrize(group));
    auto results = std::make_shared<std::vector<ResultInfo>>();
    for (const auto& prize : gachaMngr_->GachaResult->prizes) results->push_back(resultOf(prize, prizes));
    results_ = results;
    // Leaves before the stage is set up. view_ stays null, so update does no more than its base
    // part.
    if (results_->empty()) return onBack(); // there is nothing to show, whatever was paid

    std::vector<std::string> motions;
    if (const auto list = groups.getMovieMotList(group))
        for (int i = 0; i < list.Count(); i++) motions.push_back(list[i]);
    // The stage outlives the movie view and may still raise these events after showResult has
    // cleared viewMovie_, hence the checks.
    stage_->setup(*gachaMngr_, {[this] {
                                    if (viewMovie_) viewMovie_->sglPlayCaptureSE();
                                },
                                [this] {
                                    if (viewMovie_) viewMovie_->sglPlayCaptureVoice();
                                },
                                motions, motions.empty() ? "" : motions.front(), results_});
    view_ = viewMovie_.get();
    viewMovie_->show(this, texManager_, stage_.get(), results_,
                     [this, onBack, onRetry](int resultIdx) { showResult(resultIdx, onBack, onRetry); });
    if (auto header = Common::VexilHeader::Root::Instance()) header->IsVisible = false;
    if (SubPageRoot* root = Parent()) root->FooterVis(false);
    // This first cover stands until playLdFadeOut or playLdFadeIn is called; if neither is,
    // destroyed ends it.
    uncover_ = [mark = Common::showLoading(Common::LoadingEffect::Type::ConnectingDark)] { mark->end(); };
}

void Main::showResult(int resultIdx, std::function<void()> onBack, std::function<void()> onRetry) {
    const Mode mode = gachaMngr_->CurGacha() ? gachaMngr_->CurGacha()->mode : Mode::Normal;
    // onRetry reaches the view only in these two modes, otherwise it gets null. Without a current
    // gacha the mode counts as Normal.
    const bool mayRetry = mode == Mode::Tutorial || mode == Mode::Retry;
    viewResult_->show(this, texManager_, stage_.get(), results_,
                      {resultIdx, std::move(onBack), mayRetry ? std::move(onRetry) : nullptr, mode == Mode::Tutorial});
    // Bound to the view, so that the timer doesn't reach for it once it is gone.
    engine::timer(2).bindTo(*viewResult_).subscribe([this](int64_t) { // who presses on sees the prizes
        confirmBy(viewResult_->BackBtn());
    });
    // view_ moves on before the movie view is destroyed, so the next update already drives the new
    // one.
    view_ = viewResult_.get();
    engine::destroy(viewMovie_->object());
    viewMovie_ = nullptr;
}

bool Main::update(float dt) {
    if (!SubPageCore::update(dt)) return false;
    if (!view_) return true;
    stage_->update(dt);
    view_->update(dt);
    ldFx_->update();
    fader_->update(dt);
    return true;
}

void Main::destroyed() {
    // Without this, a loading mark that is still up would outlast the page.
    if (auto uncover = std::exchange(uncover_, nullptr)) uncover();
    if (SubPageRoot* root = Parent()) root->FooterVis(true);
}

// --- what a prize sounds like

void Main::playCaptureSE(Hash catId) {
    Sound::Player::playSE(CatalogTableAccessor::rarityOf(catId) >= 3 ? "p_gacha_capture_r" : "p_gacha_capture_n");
}

void Main::playCaptureVoice(const VoiceInfo& info) {
    if (auto player = Sound::MirelVoicePlayer::Instance()) player->playVoice(info.cueSheet, info.id, -1);
    // The lips follow the text even when there is no voice player.
    stage_->playLipSync(info.text);
}

// --- the cover between two prizes

void Main::playLdFadeOut(Cover cover) {
    // The old cover ends before the new one starts, and the exchange empties uncover_ first, so no
    // cover is ended twice. If the icon follows itself, its flag goes false and true again before
    // the next update, and the animator sees no change.
    if (auto uncover = std::exchange(uncover_, nullptr)) uncover();
    // Icon leaves the fader as it is; the other two also bring up the image and block touches.
    if (cover != Cover::Icon) fader_->visible = fader_->blockRaycast = true;
    if (cover == Cover::WhiteDark)
        uncover_ = [mark = Common::showLoading(Common::LoadingEffect::Type::ConnectingDark)] { mark->end(); };
    else
        uncover_ = ldFx_->show();
}

void Main::playLdFadeIn() {
    if (auto uncover = std::exchange(uncover_, nullptr)) uncover();
    fader_->visible = false;
    Common::UniversalFader::TransitionFade::Instance().fadeIn();
}

bool Main::isLdFadeIsRunning() const {
    const auto* fader = Common::UniversalFader::TransitionFade::Instance().Fader();
    // Both fades count: the one shared by the app, which may have no fader, and the page's own.
    return (fader && fader->IsRunning()) || fader_->IsRunning();
}

}
