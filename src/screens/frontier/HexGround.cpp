/*
 * Turns the hexes of a map into meshes and statues on the ground, and animates how they come in.
 * build picks a kind and icons for each hex and hands them to buildCore, which fills the meshes,
 * statues and key hints and keeps grid_ and hidden_ for later calls. showSearchGlid and choose
 * read these, so they need a build first. appear sets the clock in matFaderCtrl_ back to 0, and
 * update moves it on; raiseStatues takes the height of statues and icons from that same clock.
 */
#include "screens/frontier/HexGround.h"
#include "engine/drawing/Renderer.h"
#include "screens/frontier/MatFaderCtrl.h"
#include "screens/frontier/StatueMdl.h"
#include "screens/frontier/VisInfoSetList.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(HexGround)

using engine::Colour, engine::Vector3;
using Icon = Ground::StIconMesh::Status;

// What acts on enemies and on the player only matters where there is somebody to fight, and what changes rewards only
// where there are any.
static std::vector<Icon> iconsOf(const HexData& hex) {
    std::vector<Icon> icons;
    if (hex.status != HexData::Status::UnLock || hex.buffs->hashes.empty()) return icons;
    const auto add = [&](BuffData::Group group, Icon up, Icon down) {
        // A group whose balance is 0 gets no icon, so a hex with buffs can still end up with an
        // empty list.
        if (const int balance = hex.buffs->balance(group); balance != 0) icons.push_back(balance > 0 ? up : down);
    };
    if (hex.isBattle) {
        add(BuffData::Group::Enemy, Icon::PowUpEne, Icon::PowDwnEne);
        add(BuffData::Group::Player, Icon::PowUpAct, Icon::PowDwnAct);
    }
    if (hex.type != HexData::Type::Normal) add(BuffData::Group::Reward, Icon::PowUpRwd, Icon::PowDwnRwd);
    return icons;
}

void HexGround::build(const MapData& map) {
    if (std::exchange(mapId_, map.id()) != map.id()) { // the same model bears other keys there
        statues_->clear();
        statuesKeyHint_->clear();
    }
    std::vector<Looks> cells;
    cells.reserve(map.hexes.size());
    // A hex without a kind is left out altogether: its cell gets no base and does not count as
    // hidden for a search.
    for (const HexPtr& hex : map.hexes)
        if (const auto kind = Ground::kindOf(*hex)) cells.push_back({hex->cell, *kind, iconsOf(*hex), hex.get()});
    buildCore(map.grid, cells);
}

// Takes null because Looks may carry only a cell. Once cleared, a hex stops hinting at its keys
// unless it is Endless.
static bool hintsAtKeys(const HexData* hex) {
    return hex && !hex->givenKeys.empty() &&
           (hex->status == HexData::Status::UnLock || (hex->isClear() && hex->type == HexData::Type::Endless));
}

void HexGround::buildCore(HexGrid grid, const std::vector<Looks>& cells) {
    grid_ = grid;
    hidden_.clear();
    statues_->begin(grid);
    statuesKeyHint_->begin(grid);
    for (const Looks& cell : cells) {
        const Ground::VisInfoSet& look = visInfos_->get(cell.kind);
        const Vector3 middle = grid.place(cell.cell), above = middle + Vector3(0, lblOfsY3D_, 0);
        cMeshBase_->add(middle, HexGrid::Radius, baseCVI_);
        cMeshUpper_->add(middle, HexGrid::Radius, look.cellVis_);
        if (look.labelMat_) lMesh_->add(above, look.labelMat_.get());
        if (!cell.icons.empty()) siMesh_->add(above, cell.icons);
        statues_->place(cell.cell, look.statue_, cell.hex);
        // Called for every cell between begin and end, with null where no hint is due.
        statuesKeyHint_->place(cell.cell, hintsAtKeys(cell.hex) ? keyHint_ : nullptr, cell.hex);
        if (cell.kind == Ground::GlidType::Hidden) hidden_.push_back(cell.cell);
    }
    statues_->end();
    statuesKeyHint_->end();
    for (Ground::MeshBase* mesh : std::initializer_list<Ground::MeshBase*>{
             cMeshBase_.get(), cMeshUpper_.get(), cMeshSearch_.get(), lMesh_.get(), siMesh_.get()})
        mesh->flash();
    // The net depends on the pitch alone, so it is built once and serves every later map.
    if (!std::exchange(hasNet_, true)) nMesh_->rebuild(HexGrid::Pitch);
    matFaderCtrl_->rebuild(cMeshBase_->Renderer(), cMeshUpper_->Renderer(), lMesh_->Renderer(), nMesh_->Renderer());
}

// Rows go up and down in turn, and get shorter.
void HexGround::showSearchGlid(int centreX, int centreY, int range) {
    const Ground::VisInfo& look = visInfos_->get(Ground::GlidType::Search).cellVis_;
    // With range 2 and an even centreX, i = 0 gives three cells in row centreY, i = 1 three in
    // centreY - 1, i = 2 one in centreY + 1, and i = 3 has half 0 and gives none: seven cells. An
    // odd centreX swaps the two sides. Range 1 leaves only the centre.
    for (int i = 0; i < 2 * range; i++) {
        const int row = centreY + ((i + centreX) % 2 ? -(i + 1) : i + 1) / 2, half = std::min(2 * range - 1 - i, range);
        for (int x = centreX - half + 1; x < centreX + half; x++)
            if (std::ranges::find(hidden_, Cell{x, row}) != hidden_.end())
                cMeshSearch_->add(grid_.place({x, row}), HexGrid::Radius, look);
    }
    cMeshSearch_->flash();
}

// What stands on the ground grows up from it, once that has come.
void HexGround::raiseStatues() {
    constexpr float Begins = 0.9f, Takes = 0.25f; // s
    // At animT 1.0 this is 0.1 / 0.25 = 0.4; from 1.15 on it stays at 1.
    const float height = engine::clamp01((matFaderCtrl_->animT - Begins) / Takes);
    // raised_ begins at -1, which no height equals, so the first call gets through and sets
    // everything up.
    if (std::exchange(raised_, height) == height) return;
    siMesh_->Renderer()->setEnabled(height > 0);
    for (engine::Component* statues :
         std::initializer_list<engine::Component*>{statues_.get(), statuesKeyHint_.get()}) {
        statues->object()->setActive(height > 0);
        statues->transform()->setLocalScale({1, std::max(height, 0.01f), 1});
    }
}

void HexGround::appear() {
    matFaderCtrl_->animT = 0;
    // Applied right away, so that nothing of the former state stays until the next update.
    matFaderCtrl_->update();
    raiseStatues();
}

void HexGround::update(float dt, const engine::Transform& eye) {
    nMesh_->follow(eye, HexGrid::Pitch);
    // The clock moves first, so that the fader and the statues show the same moment.
    matFaderCtrl_->animT += dt;
    matFaderCtrl_->update();
    raiseStatues();
}

void HexGround::choose(const HexData* hex) {
    chosen_->setActive(hex);
    if (hex) chosen_->transform()->setPosition(grid_.place(hex->cell));
}

void HexGround::fields(engine::Fields& f) {
    f("visInfos_", visInfos_);
    f("baseCVI_", baseCVI_);
    f("lblOfsY3D_", lblOfsY3D_);
    f("cMeshBase_", cMeshBase_);
    f("cMeshUpper_", cMeshUpper_);
    f("cMeshSearch_", cMeshSearch_);
    f("nMesh_", nMesh_);
    f("lMesh_", lMesh_);
    f("siMesh_", siMesh_);
    f("statues_", statues_);
    f("statuesKeyHint_", statuesKeyHint_);
    f("keyHint_", keyHint_);
    f("matFaderCtrl_", matFaderCtrl_);
    f("chosen_", chosen_);
}

}
