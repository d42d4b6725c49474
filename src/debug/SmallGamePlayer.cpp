#include "debug/SmallGamePlayer.h"
#include "engine/Object.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "screens/minigames/defense/Defense.h"
#include "screens/minigames/defense/GameManager.h"
#include "screens/minigames/defense/Ground.h"
#include "screens/minigames/puzzle/DragMove.h"
#include "screens/minigames/shooting/GameManager.h"
#include "screens/minigames/shooting/Shooting.h"
#include <cmath>

using engine::Vector2;

std::string SmallGamePlayer::next() const {
    const auto* board = engine::Object::findFirst<Scenario::MiniGame::DragPuzzle::DragMove::Manager>();
    if (!board) return "";
    for (int cell = 0; const auto* here = board->getElem(cell); ++cell) {
        if (here->Index == cell) continue;
        for (int other = cell + 1; const auto* tile = board->getElem(other); ++other)
            if (tile->Index == cell) return tile->object()->name() + " " + here->object()->name();
    }
    return "";
}

// What comes at her on the way to a place and in the moment after, and how well she would shoot from there.
float SmallGamePlayer::costOf(const Shooting::GameManager& game, Vector2 from, Vector2 to) {
    float cost = 0;
    const auto avoid = [&](Vector2 what, Vector2 speed, float reach) {
        for (float t = 0; t < 0.7f; t += 0.05f) {
            const Vector2 ship = from + (to - from) * std::min(1.f, t / 0.2f);
            const float distance = (what + speed * t - ship).length();
            if (distance < reach) cost += (reach - distance) * 60 * (1 - t);
        }
    };
    for (const auto* bullet = game.BulletManager()->ActiveNodes(); bullet; bullet = bullet->next())
        if (!bullet->isPlayers) avoid(bullet->pos, bullet->v, bullet->info->colRadius + 0.35f);

    float aside = 4; // from under the nearest target
    const auto aimAt = [&](Vector2 target) {
        if (target.y > to.y + 0.5f) aside = std::min(aside, std::abs(target.x - to.x));
    };
    const auto* own = game.Player();
    for (const auto* unit = game.UnitManager()->ActiveNodes(); unit; unit = unit->next()) {
        if (unit == &own->Target()) continue;
        avoid(unit->pos, {0, -2}, unit->info->colRadius + 0.5f);
        aimAt(unit->pos);
    }
    if (const auto* boss = engine::Object::findFirst<Shooting::Boss::Body>())
        if (const engine::Transform* body = boss->transform()->find("Body")) {
            const engine::Vector3 at = game.transform()->pointToLocal(body->position());
            avoid({at.x, at.y}, {}, 2.2f);
            aside = std::abs(at.x - to.x);
        }
    float gift = 1.5f;
    for (const auto* item = game.ItemManager()->ActiveNodes(); item; item = item->next())
        gift = std::min(gift, (item->pos - to).length());
    return cost + aside + gift * 1.5f;
}

std::optional<Vector2> SmallGamePlayer::steer() {
    if (const auto radar = Defense::GameManager::Instance()) return flick(*radar);
    const auto* game = Shooting::GameManager::Instance();
    const auto* ship = game ? game->Player() : nullptr;
    if (!ship || ship->IsWaiting()) return {};
    const Vector2 at = ship->Pos();
    if (std::exchange(ship_, ship) != ship) wanted_ = at;
    const auto& display = *Shooting::Shooting::Instance()->DisplayManager();
    const engine::Rect field = display.WorldRect();

    const float home = field.min().y + 1.4f;
    Vector2 best = at;
    float least = 1e9f;
    for (float x = -1.2f; x <= 1.2f; x += 0.2f)
        for (float y = -0.6f; y <= 0.6f; y += 0.3f) {
            const Vector2 to{std::clamp(at.x + x, field.min().x + 0.4f, field.max().x - 0.4f),
                             std::clamp(at.y + y, field.min().y + 0.4f, field.centre().y)};
            const float cost = costOf(*game, at, to) + 0.4f * std::abs(to.y - home);
            if (cost < least) {
                least = cost;
                best = to;
            }
        }
    wanted_ = wanted_ + (at - wanted_) * 0.02f; // what an edge has kept from the ship
    const Vector2 way = best - wanted_;
    const Vector2 step = way * std::min(1.f, 0.15f / std::max(0.001f, way.length()));
    wanted_ = wanted_ + step;
    return step * (1 / display.screenToWorldPos({1, 0}).x);
}

// --- the radar

// Down at a gun, up and away in the next frame, and a moment's rest.
std::optional<Vector2> SmallGamePlayer::flick(const Defense::GameManager& game) {
    const std::optional<Vector2> from = aim(game);
    if (flickFrame_ == 0 && !from) return {};
    flickFrame_ = (flickFrame_ + 1) % 6;
    if (flickFrame_ == 1) return from;
    return flickFrame_ == 2 ? std::optional(flick_) : std::nullopt;
}

// Watches what comes down, and chooses the lowest that no shot flies at yet. Answers where the gun is that reaches it.
std::optional<Vector2> SmallGamePlayer::aim(const Defense::GameManager& game) {
    constexpr float Length = 300, ShotSpeed = 313; // pixels, and what a gun makes of so fast a flick
    constexpr float Flick = 4 / 60.f;              // seconds until it fires
    const float dt = Defense::Defense::DeltaTime();
    if (!game.isRunning || dt <= 0) return {};
    clock_ += dt;
    const engine::Vector3 middle = game.transform()->position();
    const auto placeOf = [middle](const engine::Component& it) { return (it.transform()->position() - middle).xy(); };

    Falling* target = nullptr;
    std::map<int, Falling> falling;
    for (const auto* enemy : game.EnemySpawn().object()->getAllInChildren<Defense::Enemy>()) {
        const Vector2 at = placeOf(*enemy);
        const auto before = falling_.find(enemy->objectId.value);
        Falling& now = falling[enemy->objectId.value];
        now = {at, before == falling_.end() ? Vector2() : (at - before->second.at) * (1 / dt),
               before == falling_.end() ? clock_ : before->second.due};
        if (now.due < clock_ && (!target || at.y < target->at.y)) target = &now;
    }
    falling_ = std::move(falling);
    if (!target || flickFrame_ != 0) return {};

    const Defense::Gunner* gun = nullptr;
    for (const auto* each : game.BulletMan().object()->getAllInChildren<Defense::Gunner>())
        if (!each->isBreak && each->getAmmoCount() > 0 &&
            (!gun || std::abs(placeOf(*each).x - target->at.x) < std::abs(placeOf(*gun).x - target->at.x)))
            gun = each;
    if (!gun) return {};
    const Vector2 speed = target->speed, way = target->at + speed * Flick - placeOf(*gun);
    const float a = ShotSpeed * ShotSpeed - speed.lengthSquared(), b = engine::dot(way, speed);
    const float seconds = (b + std::sqrt(b * b + a * way.lengthSquared())) / a;
    const Vector2 meeting = way + speed * seconds;
    if (placeOf(*gun).y + meeting.y > game.ScreenRect().max().y) return {}; // out of sight yet
    target->due = clock_ + seconds + 0.3f;
    flick_ = meeting * (Length / meeting.length());
    const auto* lens = Defense::Defense::Instance()->getInChildren<engine::Camera>();
    return (lens->worldToScreen(gun->transform()->position()) - lens->worldToScreen(middle)).xy();
}
