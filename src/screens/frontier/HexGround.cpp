#include "screens/frontier/HexGround.h"
#include "core/Diagnostics.h"
#include "engine/Renderer.h"
#include "engine/Routine.h"
#include "engine/Time.h"
#include <cmath>

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(HexGround)

using engine::Colour, engine::Vector2, engine::Vector3;
using Plate = HexLook::Plate;
using Mark = HexLook::Mark;

// --- what a hex is like

static HexLook byType(HexData::Type type) {
    using Type = HexData::Type;
    switch (type) {
    case Type::Normal: return {};
    case Type::Enemy: return {Plate::None, Mark::Enemy};
    case Type::Boss: return {Plate::None, Mark::Boss};
    case Type::Rare: return {Plate::None, Mark::Rare};
    case Type::Scenario: return {Plate::None, Mark::Scenario};
    case Type::Bonus: return {Plate::None, Mark::Bonus};
    case Type::Endless: return {Plate::None, Mark::Endless};
    case Type::PowUpEne: return {Plate::None, Mark::Up, Mark::Enemy};
    case Type::PowUpAct: return {Plate::None, Mark::Up, Mark::Person};
    case Type::PowUpRwd: return {Plate::None, Mark::Up, Mark::Bonus};
    case Type::PowDwnEne: return {Plate::None, Mark::Down, Mark::Enemy};
    case Type::PowDwnAct: return {Plate::None, Mark::Down, Mark::Person};
    case Type::PowDwnRwd: return {Plate::None, Mark::Down, Mark::Bonus};
    }
    Diagnostics::Error::stop("invalid hexType:" + std::to_string(int(type)));
    return {};
}

HexLook HexLook::of(const HexData& hex) {
    using Status = HexData::Status;
    if (hex.status == Status::Secret) return {};
    if (hex.status == Status::Disable) return {Plate::Edge};
    const Plate plate = hex.isClear() ? Plate::Reached : hex.status == Status::Lock ? Plate::Locked : Plate::Open;
    if (hex.isTimed) return {plate, Mark::Timed};
    if (hex.isGuarded) return {plate, Mark::Guard};
    if (hex.term == HexData::Term::Start) return {Plate::Special, Mark::Start};
    if (hex.term == HexData::Term::End) return {hex.isClear() ? plate : Plate::Special, Mark::Goal};
    if (hex.isClear() && hex.hint != base::Hash() && hex.repeatsHint) return {plate, Mark::Hint};
    HexLook look = byType(hex.type);
    look.plate = plate;
    return look;
}

// --- the mesh

namespace {

struct Pile {
    std::vector<Vector3> places;
    std::vector<Colour> colours;
    std::vector<Vector2> uvs;
    std::vector<int> triangles;

    void reserve(size_t count) {
        places.reserve(count);
        colours.reserve(count);
        uvs.reserve(count);
        triangles.reserve(count * 3 / 2);
    }
    int corner(Vector3 place, Colour colour, Vector2 uv = {}) {
        places.push_back(place);
        colours.push_back(colour);
        uvs.push_back(uv);
        return int(places.size()) - 1;
    }
    void quad(int a, int b, int c, int d) { // around it
        for (const int each : {a, b, c, a, c, d}) triangles.push_back(each);
    }
    void into(engine::Object& object) const {
        engine::Ref<engine::Mesh> mesh = new engine::Mesh(object.name());
        mesh->setPositions(places);
        mesh->setColours(colours);
        mesh->setUv(std::span<const Vector2>(uvs));
        mesh->setTriangles(triangles);
        object.get<engine::MeshFilter>()->setMesh(mesh.get());
    }
};

constexpr Vector3 corners[]{{1, 0, 0},  {0.5f, 0, 0.8660254f},   {-0.5f, 0, 0.8660254f},
                            {-1, 0, 0}, {-0.5f, 0, -0.8660254f}, {0.5f, 0, -0.8660254f},
                            {1, 0, 0}};

void addRing(Pile& pile, Vector3 middle, float inner, float outer, Colour colour) {
    for (int i = 0; i < 6; i++)
        pile.quad(pile.corner(middle + corners[i] * inner, colour), pile.corner(middle + corners[i] * outer, colour),
                  pile.corner(middle + corners[i + 1] * outer, colour),
                  pile.corner(middle + corners[i + 1] * inner, colour));
}

// Lit from within, with a bright rim, and as thick as a plate.
void addPlate(Pile& pile, Vector3 middle, Colour face, Colour rim, Colour light = Colour::white()) {
    constexpr float thickness = 0.22f, inner = HexGrid::Radius * 0.93f;
    const Vector3 below{0, -thickness, 0};
    const Colour side = (rim * 0.45f).withAlpha(1),
                 glow = lerpUnclamped(face, light, light == Colour::white() ? 0.1f : 0.5f);
    for (int i = 0; i < 6; i++) {
        const Vector3 a = middle + corners[i] * HexGrid::Radius, b = middle + corners[i + 1] * HexGrid::Radius;
        pile.quad(pile.corner(a, side), pile.corner(b, side), pile.corner(b + below, side * 0.4f),
                  pile.corner(a + below, side * 0.4f));
        for (const int each : {pile.corner(middle, glow), pile.corner(middle + corners[i] * inner, face),
                               pile.corner(middle + corners[i + 1] * inner, face)})
            pile.triangles.push_back(each);
    }
    addRing(pile, middle, inner, HexGrid::Radius, rim);
}

// One of the pictures, upright for who looks from the south.
void addMark(Pile& pile, Vector3 middle, float size, Mark mark, Colour colour) {
    constexpr int across = 4;
    constexpr float share = 1.0f / across;
    const Vector2 uv{float(int(mark) % across) * share, 1 - float(int(mark) / across + 1) * share};
    const float half = size / 2;
    pile.quad(pile.corner(middle + Vector3(-half, 0, -half), colour, uv),
              pile.corner(middle + Vector3(-half, 0, half), colour, uv + Vector2(0, share)),
              pile.corner(middle + Vector3(half, 0, half), colour, uv + Vector2(share, share)),
              pile.corner(middle + Vector3(half, 0, -half), colour, uv + Vector2(share, 0)));
}

void addGem(Pile& pile, Vector3 middle, Colour colour) {
    constexpr float half = 0.13f;
    const Colour dark = (colour * 0.6f).withAlpha(1);
    pile.quad(pile.corner(middle + Vector3(-half, 0, 0), colour),
              pile.corner(middle + Vector3(0, 0, half * 1.5f), colour), pile.corner(middle + Vector3(half, 0, 0), dark),
              pile.corner(middle + Vector3(0, 0, -half * 1.5f), dark));
}

// One for each key, side by side.
void addGems(Pile& pile, Vector3 middle, const std::vector<size_t>& keys) {
    constexpr float step = 0.32f;
    float x = -step / 2 * float(keys.size() - 1);
    for (const size_t key : keys) {
        addGem(pile, middle + Vector3(x, 0, 0), HexGround::colourOfKey(key));
        x += step;
    }
}

// What acts here on enemies, on the player and on the rewards: each has its place, and points up or down. Where there
// is nobody to fight and nothing to get, it doesn't matter.
void addBuffs(Pile& marks, Vector3 middle, const HexData& hex, Colour helps, Colour hinders) {
    float x = -0.36f;
    for (const auto group : {BuffData::Group::Enemy, BuffData::Group::Player, BuffData::Group::Reward}) {
        const bool matters = group == BuffData::Group::Reward ? hex.type != HexData::Type::Normal : hex.isBattle;
        const int balance = matters ? hex.buffs->balance(group) : 0;
        const bool isGood = (balance > 0) != (group == BuffData::Group::Enemy);
        if (balance != 0)
            addMark(marks, middle + Vector3(x, 0, -0.6f), 0.4f, balance > 0 ? Mark::Up : Mark::Down,
                    isGood ? helps : hinders);
        x += 0.36f;
    }
}

}

Colour HexGround::colourOfKey(size_t key) {
    static constexpr Colour colours[]{{1, 0.42f, 0.36f}, {0.35f, 0.72f, 1}, {0.45f, 0.9f, 0.5f},
                                      {1, 0.84f, 0.35f}, {0.8f, 0.55f, 1},  {0.95f, 0.95f, 1}};
    return colours[key % std::size(colours)];
}

void HexGround::build(const MapData& map) {
    grid_ = map.grid;
    Pile plates, marks;
    plates.reserve(map.hexes.size() * 80);
    marks.reserve(map.hexes.size() * 8);
    for (const HexPtr& hex : map.hexes) {
        const HexLook look = HexLook::of(*hex);
        const Vector3 middle = grid_.place(hex->cell), above = middle + Vector3(0, 0.02f, 0);
        Colour ink = Colour::white();
        switch (look.plate) {
        case Plate::None: continue;
        case Plate::Edge: addRing(plates, middle, 0.95f, HexGrid::Radius, edge_); continue;
        case Plate::Locked:
            addPlate(plates, middle, locked_, edge_);
            ink = ink.withAlpha(0.45f);
            break;
        case Plate::Open: addPlate(plates, middle, open_, accent_); break;
        case Plate::Reached:
            addPlate(plates, middle, reached_, open_, accent_); // a lamp burns there
            ink = ink.withAlpha(0.4f);
            break;
        case Plate::Special: addPlate(plates, middle, good_ * 0.55f, good_); break;
        }
        if (look.second != Mark::None) {
            addMark(marks, above + Vector3(-0.3f, 0, 0.1f), 0.6f, look.mark, ink);
            addMark(marks, above + Vector3(0.3f, 0, 0.1f), 0.7f, look.second, ink);
        } else if (look.mark != Mark::None) {
            addMark(marks, above, 1.15f, look.mark, ink);
        }
        if (hex->isGuarded) {
            std::vector<size_t> keys;
            for (size_t key = 0; key < hex->needKeys.size(); key++)
                if (hex->needKeys[key]) keys.push_back(key);
            addGems(plates, above + Vector3(0, 0, -0.66f), keys);
        } else if (hex->status == HexData::Status::UnLock) {
            addBuffs(marks, above, *hex, good_, accent_);
        }
        // Keys that can be got here.
        if (hex->status == HexData::Status::UnLock || (hex->isClear() && hex->type == HexData::Type::Endless))
            addGems(plates, above + Vector3(0, 0, 0.64f), {hex->givenKeys.begin(), hex->givenKeys.end()});
    }
    plates.into(*plates_);
    marks.into(*marks_);
}

// --- what moves

void HexGround::choose(const HexData* hex) {
    chosen_->setActive(hex);
    if (hex) chosen_->transform()->setPosition(grid_.place(hex->cell) + Vector3(0, 0.04f, 0));
}

void HexGround::pulse(Vector3 place, Colour colour) {
    engine::Object* ring = engine::instantiate(ring_.get(), transform());
    ring->transform()->setPosition(place + Vector3(0, 0.06f, 0));
    ring->setActive(true);
    start(spread(ring, colour));
}

engine::Routine HexGround::spread(engine::Ref<engine::Object> ring, Colour colour) {
    constexpr float length = 0.7f;
    for (float time = 0; ring && time < length; time += engine::Time::delta()) {
        const float rate = 1 - std::pow(1 - time / length, 2.0f), size = 1 + 3 * rate;
        ring->transform()->setLocalScale({size, size, 1});
        engine::PropertyBlock look;
        look.setColour("_Color", colour.withAlpha(1 - rate));
        ring->get<engine::MeshRenderer>()->apply(look);
        co_await engine::nextFrame();
    }
    if (ring) engine::destroy(ring.get());
}

void HexGround::fields(engine::Fields& f) {
    f("plates_", plates_);
    f("marks_", marks_);
    f("ring_", ring_);
    f("chosen_", chosen_);
    f("locked_", locked_);
    f("open_", open_);
    f("accent_", accent_);
    f("reached_", reached_);
    f("good_", good_);
    f("edge_", edge_);
}

}
