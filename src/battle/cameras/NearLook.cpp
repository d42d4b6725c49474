#include "battle/cameras/NearLook.h"
#include "avatar/AttachmentParts.h"
#include "avatar/MirelAvatarProvider.h"
#include "battle/Battle.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/cameras/LiveCameraCtrl.h"
#include "battle/cameras/LiveCameraManager.h"
#include "battle/sync/SynchronizedObject2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"

COMPONENT(NearLook)

constexpr float CloseUp = 3;                         // m
constexpr float TooNear = 1.6f, Back = 2;            // m: a friend so near isn't drawn, and comes back from there on
constexpr float FadeTime = 0.3f;                     // s
constexpr float Settled = 0.15f;                     // s: who is in the way for a moment only stays as she is
constexpr float Aside = 1.5f;                        // widths: whoever comes back stands well beside the player
constexpr float FilmDepth = 3.5f;                    // m behind her that are hers, too
constexpr float HalfWidth = 0.4f, HalfHeight = 0.8f; // m, of a girl

// Whether who stands at `here` hides whoever the player moves, as the camera sees them. So many times their widths
// count.
static bool coversPlayer(const engine::Camera& camera, engine::Vector3 here, float widths) {
    const UnitBase* player = UnitManager::currentPlayer();
    if (!player) return false;
    const engine::Vector3 right = camera.transform()->right(), there = player->getCenter();
    const engine::Vector3 a = camera.worldToScreen(here), b = camera.worldToScreen(there);
    if (a.z <= 0 || b.z - a.z < HalfWidth) return false;
    const float metre = std::abs(camera.worldToScreen(here + right).x - a.x) +
                        std::abs(camera.worldToScreen(there + right).x - b.x); // as both see it, in pixels
    return std::abs(a.x - b.x) < widths * HalfWidth * metre && std::abs(a.y - b.y) < widths * HalfHeight * metre;
}

// Enemies who hide her have a hole where she is: its middle on the screen, its radius in heights of it, and how far she
// is.
static void openView(engine::Vector4 hole) { engine::Material::globals().setVector("_Heroine", hole); }
static void openView(const engine::Camera& camera, engine::Vector3 her) {
    const engine::Vector3 at = camera.worldToViewport(her);
    const float radius = std::abs(camera.worldToViewport(her + engine::Vector3(0, HalfHeight, 0)).y - at.y);
    openView({at.x, at.y, 1.3f * radius, at.z > 0 ? at.z - HalfWidth : 0});
}

// Where it sees whom she aims at, as in a fight.
static bool isFromBehind(const engine::Camera& camera, const UnitBase& player) {
    return dot(camera.transform()->forward(), player.transform()->forward()) > 0;
}

void NearLook::disabled() {
    if (isEnabled()) openView({}); // else the game only stands still
}

void NearLook::setup(Common::Avatar::MirelAvatarProvider* figure) {
    figure_ = figure;
    shown_ = 1;
    otherwise_ = 0;
    isHidden_ = false;
    head_ = {};
}

void NearLook::eachLateUpdate() {
    const Battle* battle = Battle::Instance();
    const auto* cameras = BattleCameraSwitcher::Instance();
    if (!battle || !cameras || !figure_) return;
    const CutDemoManager* cuts = battle->CutMan();
    const auto* lens =
        cuts && cuts->IsRunning() ? cuts->getInChildren<engine::Camera>() : nullptr; // of the present cut
    const engine::Camera* camera = lens ? lens : cameras->CurrentCamera();
    if (!camera) return;
    const engine::Vector3 up{0, HalfHeight, 0};
    const LiveCameraManager* film = cameras->getLiveCameraManager();
    const bool isSpecial = film && film->IsRunning();
    const UnitBase* heroine = UnitManager::currentPlayer();
    const bool isStaged = isSpecial && heroine && heroine->object() == object() && film->LiveCamtrl()->IsStaged();
    const engine::Vector3 here = isStaged ? film->LiveCamtrl()->FigurePosition() : transform()->position();
    const float away = (camera->transform()->position() - here).length();
    if (const auto* sync = get<SynchronizedObject2>(); sync && sync->IsRemote()) {
        const bool isFilm = isSpecial || battle->IsDemo();
        // Half of her would be a cloud of dots, so she never stays at that.
        const bool isInTheWay = away < (isHidden_ ? Back : TooNear) ||
                                coversPlayer(*camera, transform()->position() + up, isHidden_ ? Aside : 1);
        otherwise_ = isInTheWay == isHidden_ ? 0 : otherwise_ + engine::Time::delta();
        if (isFilm)
            isHidden_ = false;
        else if (otherwise_ > Settled)
            isHidden_ = isInTheWay;
        const float wanted = isHidden_ ? 0 : 1;
        const float step = isFilm ? 1 : engine::Time::delta() / FadeTime;
        const float there = std::clamp(wanted, shown_ - step, shown_ + step);
        if (there != shown_) {
            figure_->setAvatarAlpha(shown_ = there);
            for (const auto& jets : figure_->getVernier()) // on her back: not among what is hers
                for (engine::Material* material : jets->AllMaterial()) material->setNumber("_Cutoff", there);
        }
    }
    if (const UnitBase* player = UnitManager::currentPlayer(); player && player->object() == object()) {
        if (isStaged) // but whom she strikes
            openView({0.5f, 0.5f, 10, film->LiveCamtrl()->StageDepth()});
        else if (isSpecial && !isFromBehind(*camera, *player)) // nobody stands around her whom it films
            openView({0.5f, 0.5f, 10, camera->worldToViewport(player->getCenter()).z + FilmDepth});
        else if (battle->IsDemo() || (!player->isAlive && !Battle::isOnline()))
            openView({}); // her fall carries her far up, and whoever struck her would be gone
        else
            openView(*camera, player->getCenter());
    }
    head_.show(figure_->Avatar(), (lens || isSpecial) && away < CloseUp);
}
