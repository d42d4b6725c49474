#pragma once
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace System::Linq {

template <typename Sequence, typename Proc>
void Do(Sequence&& self, Proc&& proc) {
    for (auto&& element : self) proc(element);
}

// Pieces of a list, the last one maybe shorter. They are views: what changes in the list shows in later pieces. A size
// below 1 throws where the walk begins.
template <typename T>
class Chunks {
public:
    Chunks(const std::vector<T>& source, int size) : source_(&source), size_(size) {}

    class Iterator {
    public:
        std::span<const T> operator*() const {
            return std::span(*source_).subspan(at_, std::min<size_t>(size_, source_->size() - at_));
        }
        Iterator& operator++() { return at_ += size_, *this; }
        bool operator==(std::nullptr_t) const { return at_ >= source_->size(); }

    private:
        friend class Chunks;
        Iterator(const std::vector<T>* source, int size) : source_(source), size_(size) {}
        const std::vector<T>* source_;
        size_t size_, at_ = 0;
    };
    Iterator begin() const {
        if (size_ < 1) throw std::invalid_argument("Chunk size must be greater than 0. (chunkSize)");
        return Iterator(source_, size_);
    }
    std::nullptr_t end() const { return nullptr; }

private:
    const std::vector<T>* source_;
    int size_;
};

template <typename T>
Chunks<T> Chunk(const std::vector<T>& self, int chunkSize) {
    return {self, chunkSize};
}

// Pieces of `count` UTF-16 units. A character of two units isn't torn apart: it stays whole in the earlier piece.
std::vector<std::string> SubstringAtCount(std::string_view text, int count);

}
