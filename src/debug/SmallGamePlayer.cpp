#include "debug/SmallGamePlayer.h"
#include "engine/Object.h"
#include "engine/Transform.h"
#include "screens/minigames/puzzle/DragMove.h"
#include "screens/minigames/shooting/GameManager.h"
#include "screens/minigames/shooting/Shooting.h"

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
