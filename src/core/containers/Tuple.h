#pragma once
#include <memory>

namespace Container {

// A few values in one, each copy for itself.
template <class... T>
struct TupleSt;
template <class T1, class T2>
struct TupleSt<T1, T2> {
    T1 item1;
    T2 item2;
};
template <class T1, class T2, class T3>
struct TupleSt<T1, T2, T3> {
    T1 item1;
    T2 item2;
    T3 item3;
};
template <class T1, class T2, class T3, class T4>
struct TupleSt<T1, T2, T3, T4> {
    T1 item1;
    T2 item2;
    T3 item3;
    T4 item4;
};
template <class T1, class T2, class T3, class T4, class T5>
struct TupleSt<T1, T2, T3, T4, T5> {
    T1 item1;
    T2 item2;
    T3 item3;
    T4 item4;
    T5 item5;
};
template <class T1, class T2, class T3, class T4, class T5, class T6>
struct TupleSt<T1, T2, T3, T4, T5, T6> {
    T1 item1;
    T2 item2;
    T3 item3;
    T4 item4;
    T5 item5;
    T6 item6;
};

// The same as one record for all who hold it: what one of them changes, the others see.
template <class... T>
class Tuple {
public:
    explicit Tuple(T... items) : items_(std::make_shared<TupleSt<T...>>(std::move(items)...)) {}
    TupleSt<T...>* operator->() const { return items_.get(); }
    bool operator==(const Tuple&) const = default; // whether it is the same record

private:
    std::shared_ptr<TupleSt<T...>> items_;
};

}
