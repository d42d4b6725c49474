/*
 * Rates twelve directions around a unit by the bullets near her, and picks the quietest one to
 * move to. The ratings are worked out on the first question after update and then kept, so later
 * questions in the frame cost no new calculation. A bullet raises its own sector and the near ones
 * but lowers those at right angles, which lets a sidestep come out as the best way.
 */
#include "battle/control/ai/MovableMap.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/units/UnitBase.h"
#include "engine/Transform.h"
#include <algorithm>

namespace BattleAI {

using engine::Vector3;

// The remainder of a negative number is negative, hence the second one: -1 becomes 11.
static int wrap(int sector) { return (sector % 12 + 12) % 12; }

int MovableMap::getSectorIndex(Vector3 direction) {
    const float angle = engine::angle(Vector3::forward(), direction);
    // Half a sector is added so that sector 0 reaches 15 degrees to either side of ahead. 90
    // degrees to the right gives 105 / 30 = 3, to the left 285 / 30 = 9.
    return int((direction.x < 0 ? -angle : angle) + SECTOR_DEGREE / 2 + 360) % 360 / SECTOR_DEGREE;
}

static Vector3 directionOf(int sector) {
    return engine::Quaternion::euler(0, float(sector) * 30, 0) * Vector3::forward();
}

// 1 for a bullet that is nearly there, 0 for one that will be there in 50 frames.
static float threatOf(const BulletBase& bullet, Vector3 local, const UnitBase& owner) {
    constexpr float THREAT_FRAME_MIN = 50, THREAT_FRAME_MAX = 6;
    const float distance = local.length();
    // At a distance of 30 and a speed of 1 this is 28 frames, which makes near 0.5. Past 50 frames
    // near is negative, and the maximum in calculate drops it.
    const float arrival = std::max(0.f, distance - 2) / (bullet.getSpeed() + 0.00001f);
    const float near = (THREAT_FRAME_MIN - arrival) / (THREAT_FRAME_MIN - THREAT_FRAME_MAX);
    const Vector3 way = bullet.getPosition() - owner.transform()->position();
    return near * (dot(local.normalized(), way.normalized()) + 3) / 4;
}

void MovableMap::calculate() {
    if (std::exchange(isCalculated_, true)) return;
    threat_ = {};
    BulletManager* bullets = BulletManager::Instance();
    if (!bullets) return;
    constexpr float BEHIND_RANGE = -3;
    constexpr size_t SAMPLING_NUM = 5;
    struct LocalBullet {
        const BulletBase* bullet;
        Vector3 position;
        float distanceSqr;
    };
    static std::vector<LocalBullet> near; // keeps its memory
    near.clear();
    using Attribute = CollisionAttributeType;
    const engine::Matrix4 toLocal = owner_.transform()->toLocal();
    for (const auto& bullet :
         bullets->getActiveBulletList(owner_.MainCtrl() ? Attribute::EnemyBullet : Attribute::PlayerBullet)) {
        if (!bullet || bullet->isFinish()) continue;
        const Vector3 local = toLocal.point(bullet->getPosition());
        if (local.z >= BEHIND_RANGE) near.push_back({bullet, local, local.lengthSquared()});
    }
    std::ranges::sort(near, {}, &LocalBullet::distanceSqr);

    std::array<float, DIVIDE_COUNT> base{};
    // Only the five nearest bullets count, and in one sector the worst of them, not the sum.
    for (size_t i = 0; i < std::min(near.size(), SAMPLING_NUM); i++) {
        const LocalBullet& b = near[i];
        float& sector = base[size_t(getSectorIndex({b.position.x, 0, b.position.z}))];
        sector = std::max(sector, threatOf(*b.bullet, b.position, owner_));
    }
    constexpr float spread[] = {1, 0.6333333f, 0.2666667f, -0.1f}; // to itself and its neighbours
    // A threat of 1 ahead leaves 0.63 on sectors 1 and 11, 0.27 on 2 and 10, and -0.1 on 3 and 9.
    for (int sector = 0; sector < DIVIDE_COUNT; sector++)
        for (int k = 0; k < 4; k++) {
            threat_[size_t(wrap(sector + k))] += base[size_t(sector)] * spread[k];
            if (k > 0) threat_[size_t(wrap(sector - k))] += base[size_t(sector)] * spread[k];
        }
}

float MovableMap::getRoughThreat() {
    calculate();
    return *std::ranges::max_element(threat_);
}

Vector3 MovableMap::getSafeDirection(Vector3 direction, float force, float range) {
    std::array<float, DIVIDE_COUNT> trendMask{};
    if (force != 0 && !(direction == Vector3())) {
        const int wanted = getSectorIndex(direction);
        // A range of 0.5 gives 6 sectors, and the pull fades to each side: the third neighbour
        // gets half the force.
        const float width = engine::clamp01(range) * 360 / SECTOR_DEGREE;
        trendMask[size_t(wanted)] = -force;
        for (int e = 1; float(e) < width; e++)
            trendMask[size_t(wrap(wanted + e))] = trendMask[size_t(wrap(wanted - e))] =
                -force * (1 - float(e) / (width + 0.00001f));
    }
    calculate();
    int best = -1;
    // Starting from 0 means that only a sector below 0 can win; with no bullets and no force there
    // is none.
    float lowest = 0;
    for (int sector = 0; sector < DIVIDE_COUNT; sector++) {
        const float threat = threat_[size_t(sector)] + trendMask[size_t(sector)];
        if (!isExclude_[size_t(sector)] && threat < lowest) lowest = threat, best = sector;
    }
    return best < 0 ? Vector3() : directionOf(best);
}

void MovableMap::lockSector(Vector3 worldDirection) {
    const int sector = getSectorIndex(owner_.transform()->directionToLocal(worldDirection));
    // 150 degrees in all. Locks add up until unlockSector.
    for (int i = -2; i <= 2; i++) isExclude_[size_t(wrap(sector + i))] = true;
}

}
