/*
 * Wraps an equality and a hash function in one object, whose two call operators differ by their
 * number of arguments.
 */
#pragma once
#include <functional>
#include <stdexcept>

namespace Container {

// Equality of keys made from functions. One object serves an unordered map both as its hash and as its equality.
template <class T>
class LambdaComparer {
public:
    // Without a hash function every key gets 0: lookups stay right, but search one single bucket.
    explicit LambdaComparer(std::function<bool(const T&, const T&)> lambdaComparer)
        : LambdaComparer(std::move(lambdaComparer), [](const T&) { return 0; }) {}
    // Keys that compare equal must get the same hash, or a map won't find them.
    LambdaComparer(std::function<bool(const T&, const T&)> lambdaComparer, std::function<int(const T&)> lambdaHash)
        : lambdaComparer_(std::move(lambdaComparer)), lambdaHash_(std::move(lambdaHash)) {
        if (!lambdaComparer_) throw std::invalid_argument("lambdaComparer");
        if (!lambdaHash_) throw std::invalid_argument("lambdaHash");
    }

    bool Equals(const T& x, const T& y) const { return lambdaComparer_(x, y); }
    int GetHashCode(const T& item) const { return lambdaHash_(item); }

    bool operator()(const T& x, const T& y) const { return Equals(x, y); }
    // A negative hash wraps to a large number, the same one each time.
    size_t operator()(const T& item) const { return size_t(GetHashCode(item)); }

private:
    std::function<bool(const T&, const T&)> lambdaComparer_;
    std::function<int(const T&)> lambdaHash_;
};

}
