/*
 * Puts models on the cells of a hex grid and colours those that bear keys. An update of the map
 * runs as begin(), then place() for the cells, then end(), which removes what wasn't named in
 * between. place() copies a template and lets the copy set itself up from its hex; the kinds with
 * keys turn them into a gradient texture for their renderers.
 */
#include "screens/frontier/StatueMdl.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Texture.h"
#include "screens/frontier/KeyColorList.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap::Ground::StatueMdl {

COMPONENT(Elem)
COMPONENT(Elem4GuardATF)
COMPONENT(Elem4KeyHint)
COMPONENT(Root)

void ElemWithKeys::fields(engine::Fields& f) {
    Elem::fields(f);
    f("keyColorList_", keyColorList_);
    f("needGradTexMR_", needGradTexMR_);
}

// Stripes of these colours, which wander over it.
void ElemWithKeys::show(const std::vector<uint8_t>& keys, float scale) {
    // Without keys the renderers keep the look of the template.
    if (keys.empty()) return;
    gradTex_ = keyColorList_->generateGradTex(keys);
    engine::PropertyBlock look;
    look.setTexture("_GradTex", gradTex_.get());
    look.setVector("_GradParam", keyColorList_->gradParam(gradTex_->width(), scale));
    for (const auto& renderer : needGradTexMR_) renderer->apply(look);
}

void Elem4GuardATF::fields(engine::Fields& f) {
    ElemWithKeys::fields(f);
    f("gradScale_", gradScale_);
}

// needKeys is indexed by key, and any entry other than 0 counts: {0, 2, 0, 1} gives the keys 1 and
// 3. Without a hex the list stays empty and show() does nothing.
void Elem4GuardATF::setup(const HexData* hex) {
    std::vector<uint8_t> keys;
    for (size_t key = 0; hex && key < hex->needKeys.size(); key++)
        if (hex->needKeys[key]) keys.push_back(uint8_t(key));
    show(keys, gradScale_);
}

void Elem4KeyHint::setup(const HexData* hex) {
    if (hex) show(hex->givenKeys, 1);
}

void Root::clear() {
    for (const auto& statue : statues_)
        if (statue) engine::destroy(statue->object());
    statues_.clear();
}

void Root::begin(HexGrid grid) {
    // An index depends on the number of rows, so statues of a grid with other measures can't be
    // kept.
    if (grid.columns != grid_.columns || grid.rows != grid_.rows) clear();
    grid_ = grid;
    statues_.resize(size_t(grid.columns) * size_t(grid.rows));
    isNamed_.assign(statues_.size(), false);
}

void Root::end() {
    // The slot is emptied along with the destruction, so that the next round finds no dead statue
    // in it.
    for (size_t i = 0; i < statues_.size(); i++)
        if (statues_[i] && !isNamed_[i]) engine::destroy(std::exchange(statues_[i], nullptr)->object());
}

void Root::place(Cell cell, const engine::Ref<Elem>& model, const HexData* hex) {
    // With 5 rows, the cell at x 2 and y 3 has index 13.
    const size_t index = size_t(cell.x) * size_t(grid_.rows) + size_t(cell.y);
    engine::Ref<Elem>& statue = statues_.at(index);
    // Marked before the early return, or end() would remove a statue that stays.
    isNamed_[index] = true;
    // A statue from the same template isn't set up again: hex matters only when a copy is made.
    if (statue ? statue->Origin == model : !model) return;
    if (statue) engine::destroy(statue->object());
    statue = nullptr;
    if (!model) return;
    statue = engine::instantiate(model, transform());
    // Remembered for the comparison above in the next round.
    statue->Origin = model;
    statue->object()->setLayerOfBranch(object()->layer());
    statue->transform()->setLocalPosition(grid_.place(cell));
    statue->setup(hex);
}

}
