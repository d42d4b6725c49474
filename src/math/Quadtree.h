/*
 * Sorts objects into a tree of cells so that possible contacts are found without comparing
 * everything with everything. Manager gets a cell number from Area, switches on that cell and its
 * ancestors, and links the caller's Leaf into the cell's list. A query reads a cell with its
 * descendants and then its ancestors; a traversal goes down from the root with the elements met
 * above on a stack. Leaves and activeCells_ point into one array of cells that setup builds, so
 * setup comes before any registration.
 */
#pragma once
#include <cstdint>
#include <vector>

// Finds what may touch what in a rectangle of the plane. An object lies in the smallest cell that holds its whole
// bounding rectangle, so it can touch only what lies in the same cell, above or below it. The exact test is the
// caller's.
namespace PCollision2D::Quadtree {

template <typename T>
class Cell;

// An object's place in the tree, which the caller keeps beside the object.
template <typename T>
class Leaf {
public:
    explicit Leaf(int id) : id_(id) {}
    ~Leaf() { remove(); }
    Leaf(const Leaf&) = delete;
    Leaf& operator=(const Leaf&) = delete;
    bool remove(); // false when it is in no cell

    // Queries and traversals dereference it without a test, so it must be set before one of them
    // reaches the leaf.
    T* element = nullptr;
    Cell<T>* cell = nullptr;
    Leaf *prev = nullptr, *next = nullptr;
    const int id_;
};

template <typename T>
class Cell {
public:
    explicit Cell(uint32_t spatialIndex) : spatialIndex_(spatialIndex) {}
    uint32_t getSpatialIndex() const { return spatialIndex_; }
    Leaf<T>* getHeadLeaf() const { return head_; }
    uint32_t getChildFlag() const { return child_; }
    void setChildFlag(int index) { child_ |= 1u << (index & 31); }
    void clearChildFlag(int index) { child_ &= ~(1u << (index & 31)); }

    // Puts the leaf at the head. Its prev needs no reset, since outside a cell it is null from
    // construction or from remove().
    bool push(Leaf<T>* leaf) {
        if (!leaf || leaf->cell) return false;
        leaf->cell = this;
        leaf->next = head_;
        if (head_) head_->prev = leaf;
        head_ = leaf;
        return true;
    }
    void onRemove(Leaf<T>* leaf) {
        if (head_ == leaf) head_ = leaf->next;
    }
    void clear() {
        while (head_) head_->remove();
        child_ = 0;
    }

private:
    Leaf<T>* head_ = nullptr; // the latest
    uint32_t spatialIndex_, child_ = 0;
};

template <typename T>
bool Leaf<T>::remove() {
    if (!cell) return false;
    // Comes before the links are reset, because onRemove takes the new head from this leaf's next.
    cell->onRemove(this);
    if (prev) prev->next = next;
    if (next) next->prev = prev;
    prev = next = nullptr;
    cell = nullptr;
    return true;
}

// The area and its cells, numbered level by level and in each level in Morton order: the children of cell i are 4i + 1
// to 4i + 4.
class Area {
public:
    // An exclusive bound: the finest level is at most 8, which makes 87381 cells in all.
    static constexpr int MAX_LEVEL = 9;
    static constexpr uint32_t outside = 0xFFFFFFFF;

    // The smallest cell that holds the rectangle; beyond the right or bottom edge there is none.
    uint32_t getSpatialIndex(float left, float top, float right, float bottom) const;
    uint32_t getMortonNumberFromPosition(float x, float y) const;
    static uint32_t get2DMortonNumber(uint32_t x, uint32_t y) { return bitSeparate32(x) | bitSeparate32(y) << 1; }
    static uint32_t bitSeparate32(uint32_t n);
    static uint32_t getChildSpatialIndex(uint32_t spatialIndex) { return 4 * spatialIndex + 1; }
    // Cells 5 to 8 give 1. The root wraps to 0x3FFFFFFF, which is past every cell count and so
    // ends the climb in queryToUpper.
    static uint32_t getParentSpatialIndex(uint32_t spatialIndex) {
        return (spatialIndex - 1) >> 2;
    } // of the root: none

    float getWidth() const { return right_ - left_; }
    float getHeight() const { return bottom_ - top_; }
    uint32_t getMaxCell() const { return maxCell_; }
    int getMaxLevel() const { return maxLevel_; }

protected:
    bool setupArea(int level, float left, float top, float right, float bottom);
    void clip(float& left, float& top, float& right, float& bottom) const;

private:
    uint32_t column(float x) const;
    uint32_t row(float y) const;

    // Units of 1 keep column and row from dividing by 0 before setup, and a maxCell_ of 0 has
    // every registration refused.
    float left_ = 0, top_ = 0, right_ = 0, bottom_ = 0, unitWidth_ = 1, unitHeight_ = 1;
    uint32_t maxCell_ = 0;
    int maxLevel_ = 0;
};

template <typename T>
class Manager : public Area {
public:
    // Leaves belong to the caller and may outlive the tree. Clearing nulls their cell, so ~Leaf
    // doesn't reach into cells that are gone.
    ~Manager() { clear(); }

    bool setup(int maxLeaves, int level, float left, float top, float right, float bottom) {
        if (!setupArea(level, left, top, right, bottom)) return false;
        // Lets the leaves go while their old cells still exist. A refused level has already
        // returned above, with the old tree untouched.
        clear();
        cellArray_.clear();
        cellArray_.reserve(getMaxCell());
        for (uint32_t i = 0; i < getMaxCell(); ++i) cellArray_.emplace_back(i);
        activeCells_.assign(getMaxCell(), nullptr);
        // Only room set aside; the number of leaves isn't limited by it.
        workStack_.reserve(maxLeaves);
        return true;
    }

    bool register_(float left, float top, float right, float bottom, Leaf<T>* leaf) {
        uint32_t index = getSpatialIndex(left, top, right, bottom);
        if (index >= getMaxCell()) return false;
        activateCell(index);
        return activeCells_[index]->push(leaf);
    }
    bool clipRegister(float left, float top, float right, float bottom, Leaf<T>* leaf) {
        clip(left, top, right, bottom);
        return register_(left, top, right, bottom, leaf);
    }
    bool unregister(Leaf<T>* leaf) {
        // Read before remove(), which nulls it. Leaf::remove alone doesn't switch off a cell that
        // it empties; release does.
        Cell<T>* old = leaf->cell;
        if (leaf->remove()) release(old);
        return true;
    }
    // Out of the tree where the new rectangle is.
    bool move(float left, float top, float right, float bottom, Leaf<T>* leaf) {
        uint32_t index = getSpatialIndex(left, top, right, bottom);
        Cell<T>* old = leaf->cell;
        if (old && old->getSpatialIndex() == index) return true;
        leaf->remove();
        if (index < getMaxCell()) {
            activateCell(index);
            activeCells_[index]->push(leaf);
        }
        // Done after the push, so that ancestors shared by both cells aren't switched off and on
        // again. A rectangle without a cell leaves the leaf out of the tree, and the result is
        // still true.
        if (old) release(old);
        return true;
    }

    void clear() {
        // An inactive root means an empty tree, as activateCell works its way up to the root.
        if (!activeCells_.empty() && activeCells_[0]) clearAt(0);
    }
    bool clearAt(uint32_t spatialIndex) {
        Cell<T>* cell = activeCells_[spatialIndex];
        if (!cell) return true;
        // Children go first, because clear() below wipes the flags that lead to them.
        eachChild(*cell, [&](uint32_t child) { return clearAt(child); });
        cell->clear();
        activeCells_[spatialIndex] = nullptr;
        return true;
    }

    // `action(er, element)` for each element that may touch the rectangle, until it gives false.
    template <typename Er, typename Action>
    void query(float left, float top, float right, float bottom, Er&& er, Action&& action) {
        clip(left, top, right, bottom);
        uint32_t index = getSpatialIndex(left, top, right, bottom);
        // An inactive cell has nothing to visit at or below it, but its ancestors may still hold
        // elements. The climb starts at the parent, so the cell's own elements aren't visited
        // twice.
        if (index < getMaxCell() && activeCells_[index] && !queryToLower(index, er, action)) return;
        queryToUpper(getParentSpatialIndex(index), er, action);
    }
    template <typename Er, typename Action>
    bool queryToLower(uint32_t spatialIndex, Er&& er, Action&& action) {
        Cell<T>& cell = *activeCells_[spatialIndex];
        return eachLeaf(cell, [&](T& element) { return action(er, element); }) &&
               eachChild(cell, [&](uint32_t child) { return queryToLower(child, er, action); });
    }
    template <typename Er, typename Action>
    bool queryToUpper(uint32_t spatialIndex, Er&& er, Action&& action) {
        for (; spatialIndex < getMaxCell(); spatialIndex = getParentSpatialIndex(spatialIndex)) {
            Cell<T>* cell = activeCells_[spatialIndex];
            if (cell && !eachLeaf(*cell, [&](T& element) { return action(er, element); })) return false;
        }
        return true;
    }

    // `action(one, other)` for each pair that may touch. False ends the present run, not the walk.
    template <typename Action>
    void traverse(Action&& action) {
        workStack_.clear();
        if (!activeCells_.empty() && activeCells_[0]) traverseAt(0, workStack_, action);
    }
    template <typename Action>
    void traverseAt(uint32_t spatialIndex, std::vector<T*>& stack, Action&& action) {
        Cell<T>& cell = *activeCells_[spatialIndex];
        // The stack up to here holds the elements of the ancestors, and each leaf of this cell is
        // paired with them. With A in the root, B and C in cell 1 and D in cell 2, A meets B, C
        // and D, and B meets C, but D meets neither B nor C.
        size_t above = stack.size();
        for (Leaf<T>* one = cell.getHeadLeaf(); one; one = one->next) {
            for (Leaf<T>* other = one->next; other && action(*one->element, *other->element);) other = other->next;
            for (size_t i = 0; i < above && action(*one->element, *stack[i]);) ++i;
        }
        if (!cell.getChildFlag()) return;
        eachLeaf(cell, [&](T& element) { return stack.push_back(&element), true; });
        eachChild(cell, [&](uint32_t child) { return traverseAt(child, stack, action), true; });
        // Drops this cell's elements before a sibling is walked, since elements of sibling
        // branches can't touch.
        stack.resize(above);
    }

    // Two entries for each pair; null for an empty tree.
    int getCollisionList(std::vector<T*>*& list) {
        list = nullptr;
        collisionCandidates_.clear();
        if (activeCells_.empty() || !activeCells_[0]) return 0;
        traverse([&](T& one, T& other) {
            collisionCandidates_.push_back(&one);
            collisionCandidates_.push_back(&other);
            return true;
        });
        list = &collisionCandidates_;
        return static_cast<int>(collisionCandidates_.size());
    }

    // With all above it that aren't.
    bool activateCell(uint32_t spatialIndex) {
        // Stops at the first active cell, whose ancestors are active already. In an empty tree
        // cell 6 sets flag 1 of cell 1, which sets flag 0 of the root.
        for (uint32_t index = spatialIndex; !activeCells_[index]; index = getParentSpatialIndex(index)) {
            activeCells_[index] = &cellArray_[index];
            if (index == 0) break;
            uint32_t parent = getParentSpatialIndex(index);
            cellArray_[parent].setChildFlag(static_cast<int>(index - getChildSpatialIndex(parent)));
        }
        return true;
    }
    const std::vector<Cell<T>*>& getActiveCells() const { return activeCells_; } // null where a cell is empty

private:
    template <typename F>
    static bool eachLeaf(Cell<T>& cell, F&& f) {
        // The callback must not unlink the leaf, as its next is read afterwards and remove() nulls
        // it.
        for (Leaf<T>* leaf = cell.getHeadLeaf(); leaf; leaf = leaf->next) {
            if (!f(*leaf->element)) return false;
        }
        return true;
    }
    template <typename F>
    static bool eachChild(Cell<T>& cell, F&& f) {
        for (uint32_t i = 0; i < 4; ++i) {
            if (cell.getChildFlag() >> i & 1 && !f(getChildSpatialIndex(cell.getSpatialIndex()) + i)) return false;
        }
        return true;
    }
    // Undoes activateCell from below: a cell without leaves and children is switched off and its
    // flag in the parent cleared, then the parent is tested in the same way.
    void release(Cell<T>* cell) {
        while (!cell->getHeadLeaf() && !cell->getChildFlag()) {
            uint32_t index = cell->getSpatialIndex();
            activeCells_[index] = nullptr;
            if (index == 0) return;
            uint32_t parent = getParentSpatialIndex(index);
            cell = &cellArray_[parent];
            cell->clearChildFlag(static_cast<int>(index - getChildSpatialIndex(parent)));
        }
    }

    std::vector<Cell<T>> cellArray_;
    std::vector<Cell<T>*> activeCells_;
    std::vector<T*> workStack_, collisionCandidates_;
};

}
