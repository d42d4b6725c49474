/*
 * Turns rectangles into cell numbers: the corners become a column and a row of the finest level,
 * their bits are interleaved, and the leading bits that both corners share pick the cell.
 */
#include "math/Quadtree.h"
#include "base/Convert.h"

namespace PCollision2D::Quadtree {

bool Area::setupArea(int level, float left, float top, float right, float bottom) {
    if (level >= MAX_LEVEL || level < 0) return false;
    left_ = left, top_ = top, right_ = right, bottom_ = bottom;
    unitWidth_ = getWidth() / static_cast<float>(1 << level);
    unitHeight_ = getHeight() / static_cast<float>(1 << level);
    maxLevel_ = level;
    // One root and four times as many cells on each level below: level 2 gives (64 - 1) / 3 = 21 =
    // 1 + 4 + 16.
    maxCell_ = ((1u << 2 * (level + 1)) - 1) / 3;
    return true;
}

uint32_t Area::column(float x) const { return base::toInteger<uint32_t>((x - left_) / unitWidth_); }
uint32_t Area::row(float y) const { return base::toInteger<uint32_t>((y - top_) / unitHeight_); }

uint32_t Area::getMortonNumberFromPosition(float x, float y) const { return get2DMortonNumber(column(x), row(y)); }

uint32_t Area::getSpatialIndex(float left, float top, float right, float bottom) const {
    uint32_t side = 1u << maxLevel_;
    if (column(left) >= side || column(right) >= side || row(top) >= side || row(bottom) >= side) return outside;
    // In an area of 800 by 800 at level 3, corners in columns 0 and 1 of row 0 have the numbers 0
    // and 1. One level up they agree, so the result is 0 + 5, the first cell of level 2.
    uint32_t first = getMortonNumberFromPosition(left, top), last = getMortonNumberFromPosition(right, bottom);
    int up = 0; // levels above the finest where both corners share a cell
    for (uint32_t differ = first ^ last; differ; differ >>= 2) ++up;
    return (last >> 2 * up) + ((1u << 2 * (maxLevel_ - up)) - 1) / 3;
}

// Puts a zero between the low 16 bits: binary 11 becomes 101.
uint32_t Area::bitSeparate32(uint32_t n) {
    n = (n | n << 8) & 0x00FF00FF;
    n = (n | n << 4) & 0x0F0F0F0F;
    n = (n | n << 2) & 0x33333333;
    return (n | n << 1) & 0x55555555;
}

// The far edges go half a cell inside, into the last column and row.
void Area::clip(float& left, float& top, float& right, float& bottom) const {
    left = std::max(left, left_);
    top = std::max(top, top_);
    // If left lies beyond the area, the max keeps right there too, and no cell is found.
    if (right >= right_) right = std::max(left, right_ - unitWidth_ / 2);
    if (bottom >= bottom_) bottom = std::max(top, bottom_ - unitHeight_ / 2);
}

}
