#pragma once
#include <cstdint>
#include <deque>
#include <vector>

namespace MergedTex {

// Hands out rectangles of a square page: in rows whose heights are powers of two, each cut into pieces from the left.
class TextureAllocator {
public:
    struct IElement {
        uint32_t Width = 0, Height = 0, PosX = 0, PosY = 0; // from the lower left, in pixels
    };

    // Rows are 2^min to 2^max high, 1 to 31 each.
    TextureAllocator(uint32_t texWidth, uint32_t minElemHBitIndex, uint32_t maxElemHBitIndex);
    const IElement* allocate(uint32_t width, uint32_t height); // null: nothing is that large
    void deallocate(const IElement* elem);

private:
    struct Element : IElement {
        Element *lineNext = nullptr, *linePrev = nullptr; // in its row; of one in the pool, the next there
        Element *freeNext = nullptr, *freePrev = nullptr;
        bool isUsing = false;
    };
    size_t getFreeListIndex(uint32_t height) const;
    uint32_t getFixedHeight(uint32_t height) const;
    uint32_t heightOf(size_t list) const { return minElemH_ << list; }
    Element* newElement(uint32_t width, uint32_t height, uint32_t posX, uint32_t posY);
    void deleteElement(Element* tgt);
    void pushFree(Element* elem);
    void unlinkFree(Element* elem);
    Element* takeRight(Element* left); // into its left neighbour, where both are one row's
    static bool areOneRow(const Element* a, const Element* b);

    uint32_t minElemHBitIndex_, minElemH_;
    std::vector<Element*> freeList_; // by height
    std::deque<Element> elements_;
    Element* completelyAbandonedElements_ = nullptr;
};

}
