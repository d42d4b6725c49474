#pragma once
#include <algorithm>
#include <stdexcept>
#include <vector>

namespace Sandbox {

struct QRect {
    float sx = 0, sy = 0, ex = 0, ey = 0; // from the smaller corner to the larger one

    float x() const { return (sx + ex) / 2; }
    float y() const { return (sy + ey) / 2; }
    bool contains(const QRect& r) const { return r.sx >= sx && r.ex <= ex && r.sy >= sy && r.ey <= ey; }
    bool contains(float px, float py) const { return sx <= px && px <= ex && sy <= py && py <= ey; }
    bool collides(const QRect& r) const {
        return sx < r.ex && sy < r.ey && r.sx < ex && r.sy < ey;
    } // more than touching
    QRect loose() const { // twice as large
        const float w = (ex - sx) / 2, h = (ey - sy) / 2;
        return {sx - w, sy - h, ex + w, ey + h};
    }
};

// Finds what may touch a rectangle. An item lies in the smallest cell that has its centre and, drawn twice as large,
// all of it; so small things stay deep down, also on the borders of cells. To move one, remove it and insert it again.
template <class T>
class LooseQuadTree {
public:
    static constexpr int MAX_LEVEL = 9;
    struct Item {
        T item{};
        QRect rect;
        int cell = -1; // none
    };

    void setup(int level, const QRect& area) {
        if (level < 0 || level >= MAX_LEVEL) throw std::out_of_range("a quadtree has 1 to 9 levels");
        cells_.clear();
        cells_.resize(((size_t(1) << 2 * (level + 1)) - 1) / 3);
        cells_[0].rect = area;
        for (int i = 0; first(i) < int(cells_.size()); ++i) split(i);
    }
    // False where it is too large, or its centre lies outside.
    bool insert(Item& item) { return insert(0, item); }
    bool remove(Item& item) {
        if (item.cell < 0) return false;
        std::erase(cells_[size_t(item.cell)].items, &item);
        for (int i = std::exchange(item.cell, -1); i >= 0; i = parent(i)) --cells_[size_t(i)].count;
        return true;
    }
    // `action(item)` for each one of the cells around; the exact test is the caller's. Gives how many there were.
    int query(const QRect& rect, const auto& action) { return query(0, rect, action); }

private:
    struct Cell {
        QRect rect;
        std::vector<Item*> items;
        int count = 0; // with those of the cells below
    };
    static int first(int cell) { return 4 * cell + 1; }
    static int parent(int cell) { return cell ? (cell - 1) / 4 : -1; }

    void split(int cell) {
        const QRect r = cells_[size_t(cell)].rect;
        for (int i = 0; i < 4; ++i)
            cells_[size_t(first(cell) + i)].rect = {i & 1 ? r.x() : r.sx, i & 2 ? r.y() : r.sy, i & 1 ? r.ex : r.x(),
                                                    i & 2 ? r.ey : r.y()};
    }
    bool insert(int index, Item& item) {
        Cell& cell = cells_[size_t(index)];
        if (!cell.rect.contains(item.rect.x(), item.rect.y()) || !cell.rect.loose().contains(item.rect)) return false;
        ++cell.count;
        for (int i = 0; i < 4 && first(index) < int(cells_.size()); ++i)
            if (insert(first(index) + i, item)) return true;
        cell.items.push_back(&item);
        item.cell = index;
        return true;
    }
    int query(int index, const QRect& rect, const auto& action) {
        const Cell& cell = cells_[size_t(index)];
        if (!cell.count || !cell.rect.loose().collides(rect)) return 0;
        for (Item* item : cell.items) action(*item);
        int found = int(cell.items.size());
        for (int i = 0; i < 4 && first(index) < int(cells_.size()); ++i) found += query(first(index) + i, rect, action);
        return found;
    }

    std::vector<Cell> cells_; // those of each level behind the ones above
};

}
