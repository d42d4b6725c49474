#pragma once
#include <utility>

namespace System::ScopeFunctions {

// The result of `block` for `self`.
template <typename T, typename Block>
decltype(auto) let(T&& self, Block&& block) {
    return std::forward<Block>(block)(std::forward<T>(self));
}

// `self`, after `block` has seen it.
template <typename T, typename Block>
T&& also(T&& self, Block&& block) {
    std::forward<Block>(block)(self);
    return std::forward<T>(self);
}

}
