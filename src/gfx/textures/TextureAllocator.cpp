/*
 * Hands out rectangles of a square page from rows in a few height classes, with one linked list of
 * free elements for each class. allocate takes an element from the lowest class that has one wide
 * enough, and turns spare height into new rows and spare width into a neighbour on the right.
 * deallocate joins free neighbours sideways again but never joins rows, so a row once cut stays
 * cut until the allocator is made anew.
 */
#include "gfx/textures/TextureAllocator.h"
#include <algorithm>
#include <bit>

namespace MergedTex {

TextureAllocator::TextureAllocator(uint32_t texWidth, uint32_t minElemHBitIndex, uint32_t maxElemHBitIndex)
    : minElemHBitIndex_(minElemHBitIndex),
      minElemH_(1u << minElemHBitIndex),
      freeList_(maxElemHBitIndex - minElemHBitIndex + 1) {
    std::vector<Element*> rows;
    uint32_t left = texWidth;
    // Fills the page with the highest rows first, and lower ones get only what is left. With
    // heights 2 and 4, a width of 10 gives rows of 4, 4 and 2.
    for (size_t list = freeList_.size(); list-- > 0;) {
        for (; left >= heightOf(list); left -= heightOf(list))
            rows.push_back(newElement(texWidth, heightOf(list), 0, texWidth - left));
    }
    for (size_t i = rows.size(); i-- > 0;) pushFree(rows[i]); // the first one is handed out first
}

size_t TextureAllocator::getFreeListIndex(uint32_t height) const {
    // With a minimum index of 1, heights 3 and 4 give list 1 and height 5 gives list 2. Height 0
    // wraps around to 32 bits, which is past the lists, so allocate finds nothing.
    const auto bits = uint32_t(std::bit_width(height - 1));
    return bits < minElemHBitIndex_ ? 0 : bits - minElemHBitIndex_;
}

uint32_t TextureAllocator::getFixedHeight(uint32_t height) const {
    return height < 2 ? minElemH_ : std::max(minElemH_, std::bit_ceil(height));
}

TextureAllocator::Element* TextureAllocator::newElement(uint32_t width, uint32_t height, uint32_t posX, uint32_t posY) {
    // Abandoned elements are chained through lineNext, which has to be read before the element is
    // cleared.
    Element* elem = completelyAbandonedElements_;
    if (elem)
        completelyAbandonedElements_ = elem->lineNext;
    else
        elem = &elements_.emplace_back();
    *elem = {};
    elem->Width = width;
    elem->Height = height;
    elem->PosX = posX;
    elem->PosY = posY;
    return elem;
}

void TextureAllocator::deleteElement(Element* tgt) {
    tgt->lineNext = completelyAbandonedElements_;
    completelyAbandonedElements_ = tgt;
}

void TextureAllocator::pushFree(Element* elem) {
    Element*& first = freeList_[getFreeListIndex(elem->Height)];
    elem->isUsing = false;
    elem->freePrev = nullptr;
    elem->freeNext = first;
    if (first) first->freePrev = elem;
    first = elem;
}

void TextureAllocator::unlinkFree(Element* elem) {
    (elem->freePrev ? elem->freePrev->freeNext : freeList_[getFreeListIndex(elem->Height)]) = elem->freeNext;
    if (elem->freeNext) elem->freeNext->freePrev = elem->freePrev;
    elem->freeNext = elem->freePrev = nullptr;
}

const TextureAllocator::IElement* TextureAllocator::allocate(uint32_t width, uint32_t height) {
    Element* elem = nullptr;
    // Takes the first element that is wide enough, not the narrowest.
    for (size_t list = getFreeListIndex(height); list < freeList_.size() && !elem; list++)
        for (elem = freeList_[list]; elem && elem->Width < width;) elem = elem->freeNext;
    if (!elem) return nullptr;
    // Must happen before Height changes, because the height tells which list the element is in.
    unlinkFree(elem);
    elem->isUsing = true;

    // Height 5 needs 8. Out of a row of 32 at y 0 that leaves 24, which becomes a row of 16 at y 8
    // and one of 8 at y 24.
    uint32_t over = elem->Height - getFixedHeight(height); // becomes rows of its own
    const uint32_t end = elem->PosY + elem->Height;
    elem->Height -= over;
    for (size_t list = freeList_.size(); list-- > 0;)
        for (; over >= heightOf(list); over -= heightOf(list))
            pushFree(newElement(elem->Width, heightOf(list), elem->PosX, end - over));

    // A single spare column stays with the element instead of becoming a neighbour.
    if (elem->Width - width >= 2) {
        Element* rest = newElement(elem->Width - width, elem->Height, elem->PosX + width, elem->PosY);
        rest->linePrev = elem;
        rest->lineNext = elem->lineNext;
        if (rest->lineNext) rest->lineNext->linePrev = rest;
        elem->lineNext = rest;
        elem->Width = width;
        pushFree(rest);
    }
    return elem;
}

bool TextureAllocator::areOneRow(const Element* a, const Element* b) {
    // Neighbours in a line can differ in height once one of them was cut lower, and then they form
    // no common rectangle.
    return a && b && a->Height == b->Height && a->PosY == b->PosY;
}

// The right element must be in no free list, since it is recycled here.
TextureAllocator::Element* TextureAllocator::takeRight(Element* left) {
    Element* right = left->lineNext;
    left->Width += right->Width;
    left->lineNext = right->lineNext;
    if (left->lineNext) left->lineNext->linePrev = left;
    deleteElement(right);
    return left;
}

void TextureAllocator::deallocate(const IElement* given) {
    auto* elem = static_cast<Element*>(const_cast<IElement*>(given));
    const bool joinsLeft = areOneRow(elem->linePrev, elem) && !elem->linePrev->isUsing;
    if (joinsLeft) elem = takeRight(elem->linePrev); // which is free already
    if (areOneRow(elem, elem->lineNext) && !elem->lineNext->isUsing) {
        unlinkFree(elem->lineNext);
        takeRight(elem);
    }
    // A left neighbour that took this one in is still in its list, which goes by height and not by
    // width, so pushing it again would link it twice. Freeing 16 between free widths of 32 and 80
    // leaves one element of 128.
    if (!joinsLeft) pushFree(elem);
}

}
