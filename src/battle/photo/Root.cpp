/*
 * Opens photo mode over a running battle, steps it and saves pictures from it. show gathers the
 * party and the bosses, borrows the camera, starts the drawing and all but stops the clock; hide
 * undoes this from the values that show has saved. In between, eachUpdate drives the camera, the
 * subjects and the views through updateCore. capture runs as a routine beside these steps: it
 * waits for the large picture, encodes it, exports it and reports the outcome.
 */
#include "battle/photo/Root.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "base/DateTime.h"
#include "base/Format.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/photo/CamRTMngr.h"
#include "battle/photo/CameraCtrl.h"
#include "battle/photo/Subjects.h"
#include "battle/photo/Views.h"
#include "battle/photo/editor/Manager.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Diagnostics.h"
#include "core/RxEx.h"
#include "core/time/TimerStatics.h"
#include "engine/Time.h"
#include "engine/drawing/Picture.h"
#include "engine/machine/Device.h"
#include "engine/widgets/Canvas.h"
#include "platform/FileExporter.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/windows/Toast.h"
#include <filesystem>

COMPONENT(BattleSnapMode::Root)

namespace BattleSnapMode {

using Common::LoadingEffect;

Root::Root() = default;
Root::~Root() = default;

void Root::fields(engine::Fields& f) {
    f("otherUICG_", otherUICG_);
    f("closeBtn_", closeBtn_);
    f("sysBtnLsnr_", sysBtnLsnr_);
    f("camCtrl_", camCtrl_);
    f("fxCam_", fxCam_);
    f("renderTgtImg_", renderTgtImg_);
    f("helpView_", helpView_);
    f("postFxUI_", postFxUI_);
    f("loadingMark_", loadingMark_);
}

bool Root::EnableHighResoRend() { return AppInfo::SystemMemorySizeType() > AppInfo::MemorySizeType::Low; }

// Leaves the object inactive and the system button listener off until show.
void Root::setup() {
    closeBtn_->onClick.add([this] { close(); });
    helpView_->setup();
    postFxUI_->setup([this] { start(capture()); });
    camCtrl_->setup();
    object()->setActive(false);
    sysBtnLsnr_->setForceDisabled(true);
}

void Root::setOthersVisible(bool isVisible) {
    for (const auto& group : otherUICG_) {
        if (!group) continue;
        group->setAlpha(isVisible ? 1 : 0);
        // Transparency alone would leave the hidden display open to touches.
        group->setTakesHits(isVisible);
    }
}

// --- opening and closing

static bool isBoss(const UnitBase& unit) {
    using Type = EnemyParams::Type;
    // A unit without an enemy part or without params counts as no boss.
    const EnemyBase* enemy = unit.EnemyBase();
    const EnemyParams* params = enemy ? enemy->enemyParams() : nullptr;
    return params &&
           (params->type == Type::MBossBody || params->type == Type::LBossBody || params->type == Type::LBossTransform);
}

void Root::show(Action onBack) {
    // A second call would save the slowed clock as the one to return to; its onBack is dropped
    // too.
    if (isVis_) return;
    onBack_ = std::move(onBack);
    setOthersVisible(false);
    Common::Toast::Root::hideAll();
    // Members whose avatar or provider is absent are left out, so they are neither hidden nor
    // covered.
    for (const auto& unit : UnitManager::Instance()->getPlayerList())
        if (unit && unit->AvatarCtrl() && unit->AvatarCtrl()->getProvider())
            avatars_.push_back(std::make_unique<Avatar>(*unit->AvatarCtrl()->getProvider()));
    for (const auto& unit : UnitManager::Instance()->getEnemyList())
        if (unit && isBoss(*unit)) bossNodes_.push_back(std::make_unique<BossNode>(*unit->EnemyBase()));
    // Has to come first, since the next line finds the render manager on the object of the
    // borrowed camera.
    camCtrl_->begin();
    if (!camRTMngr_) camRTMngr_ = camCtrl_->SrcCam.CamBody->object()->get<CamRTMngr>();
    camRTMngr_->begin(renderTgtImg_);
    lastTimeScl_ = engine::Time::timeScale();
    // One real second is now 0.1 milliseconds of battle.
    engine::Time::setTimeScale(0.0001f);
    lastMipMapLv_ = engine::Texture::skippedLevels();
    engine::Texture::setSkippedLevels(0);
    object()->setActive(true);
    sysBtnLsnr_->setForceDisabled(false);
    // Set before the updateCore call below, which returns at once while this is false.
    isVis_ = true;
    fxCam_->beginFadeIn();
    Sound::Player::playSE("btl_snp_begin_fx");
    // Hiding at once puts the line at rate 0, from which the show that follows fades in.
    helpView_->hide(true);
    helpView_->show(false);
    postFxUI_->begin(camRTMngr_, camCtrl_);
    updateCore(0, true);
}

void Root::hide() {
    if (!isVis_) return;
    isVis_ = false;
    setOthersVisible(true);
    // Destroying the subjects turns the renderers they had hidden back on. onBack_ isn't called
    // here; that is left to close.
    avatars_.clear();
    bossNodes_.clear();
    camCtrl_->end();
    camRTMngr_->end();
    postFxUI_->end();
    engine::Time::setTimeScale(lastTimeScl_);
    engine::Texture::setSkippedLevels(lastMipMapLv_);
    object()->setActive(false); // a picture that is being taken is given up
    sysBtnLsnr_->setForceDisabled(true);
}

void Root::close() {
    hide();
    // The callback is taken out before it runs, so it runs once, and it may call show with a new
    // one.
    if (const Action back = std::exchange(onBack_, nullptr)) back();
}

// With the display: whoever leads away from the battle sets the clock.
void Root::destroyed() {
    if (!isVis_) return;
    avatars_.clear();
    bossNodes_.clear();
    // The skipped levels are a global setting that would outlive this object.
    engine::Texture::setSkippedLevels(lastMipMapLv_);
}

void Root::clearCamCache() { camCtrl_->clearCache(); }

// --- each frame

void Root::eachUpdate() {
    // Unscaled time, as the slowed clock would leave the camera and the fades almost still.
    updateCore(Timer::Statics::unscaledFixedDeltaT(2, false), false);
    if (!isVis_ || !sysBtnLsnr_->IsEscapeKeyTapped(false)) return;
    Sound::Player::playSE("btl_snp_end_btn");
    close();
}

// The camera moves first, because the subjects are tested against its new position. The cover list
// is built afresh in each step, so a hip that is no longer visible loses its cover.
void Root::updateCore(float dt, bool isFirst) {
    if (!isVis_) return;
    camCtrl_->update(dt);
    const engine::Camera& camera = *camCtrl_->SrcCam.CamBody;
    auto& covered = camRTMngr_->PGPosList();
    covered.clear();
    for (const auto& avatar : avatars_) {
        avatar->update(camera, camCtrl_->CenterPos());
        if (!isFirst && avatar->IsHipVis()) covered.push_back({avatar->CurHipSq().spTop, avatar->CurHipSq().spBtm});
    }
    for (const auto& boss : bossNodes_) boss->update(camera);
    fxCam_->update(dt, isFirst);
    helpView_->update(dt);
    // A change in the effects makes the picture out of date, so it has to be drawn again.
    if (postFxUI_->update(dt)) camRTMngr_->markDirty();
    // Set before the mark's update, which reads it to choose its alpha.
    loadingMark_->setVisible(!camRTMngr_->IsRenderingFinished());
    loadingMark_->update(dt, camCtrl_->IsControlling());
}

// --- pictures

static constexpr const char* Folder = "Corvanthe";

std::string Root::pictureName() { return engine::device().localNow().text("yyyyMMddhhmmssfff"); }

engine::Routine Root::capture() {
    Common::LoadingMark loading(LoadingEffect::Type::Clear);
    bool isSaved = false;
    try {
        // A camera that coasts on would keep changing the view that is about to be drawn.
        camCtrl_->stopMovement();
        co_await RxEx::makeFromCB([this](Action done) { camRTMngr_->beginFastHRRendering(std::move(done)); });
        engine::RenderTexture* picture = camRTMngr_->MainRT();
        const engine::Ref<engine::Texture2D> image = new engine::Texture2D(picture->width(), picture->height(), false);
        // readPixels takes from the active target, so the picture is made active for the copy and
        // the earlier target is put back afterwards.
        engine::RenderTexture* before = engine::RenderTexture::active();
        engine::RenderTexture::setActive(picture);
        image->readPixels({0, 0, float(picture->width()), float(picture->height())});
        engine::RenderTexture::setActive(before);
        // Encoding runs on the pool so that frames go on meanwhile; the lambda's capture is still
        // evaluated on this thread.
        const base::Bytes png = co_await engine::Stream<base::Bytes>::onPool(
            [picture = image->picture()] { return engine::writePng(picture); }); // textures belong to this thread
        Common::FileExporter::export_(Folder, pictureName(), "png", png, [&](bool ok) { isSaved = ok; });
    } catch (const std::exception& error) {
        Diagnostics::Error::warn(std::string("the picture can't be taken: ") + error.what());
    }
    // Reached after a failure too, since exceptions end in the handler above and isSaved then
    // stays false.
    loading.end();
    const std::filesystem::path folder = Common::FileExporter::folderOf(Folder);
    // Only the last two parts are shown: /data/Pictures/Corvanthe becomes Pictures/Corvanthe.
    const std::string place = folder.parent_path().filename() / folder.filename();
    const char* text = isSaved ? "SNAPMODE_MSG_COMMON_SSCAP_SUCCESS" : "SNAPMODE_MSG_COMMON_SSCAP_FAILURE";
    Common::Toast::Root::show(isSaved ? Common::Toast::Mode::Normal : Common::Toast::Mode::Important,
                              base::format(Configs::getMessageStr(text), place), false);
}

}
