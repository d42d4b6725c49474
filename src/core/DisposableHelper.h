#pragma once
#include <utility>

namespace Core {

// Ends what may not be there: a subscription, or a pointer to something with `dispose` or `Dispose`.
class DisposableHelper {
public:
    template <typename T>
    static void disposeSafe(const T& disposable) {
        if (!disposable) return;
        if constexpr (requires { disposable->dispose(); })
            disposable->dispose();
        else if constexpr (requires { disposable->Dispose(); })
            disposable->Dispose();
        else
            disposable.dispose();
    }
    template <typename T>
    static void disposeAndNullSafe(T& variable) {
        disposeSafe(std::exchange(variable, T{}));
    }
};

}
