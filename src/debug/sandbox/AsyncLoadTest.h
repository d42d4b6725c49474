#pragma once
#include "core/ComponentEx.h"
#include "engine/widgets/Image.h"

namespace Sandbox {

// Pictures that are loaded in every way there is. Each way is a button; a new one ends the one before.
class AsyncLoadTestBase : public ComponentEx {
public:
    void immediateGui() override;
    void destroyed() override { cancel_.dispose(); }
    void fields(engine::Fields& f) override { f("imgaes_", imgaes_); }

protected:
    using Texture = engine::Ref<engine::Texture>;

    virtual void showButtons() = 0;
    virtual void clear();
    static bool button(const char* name);
    void show(size_t place, const Texture& texture) { imgaes_.at(place)->setTexture(texture); }
    // Keeps the load until it has ended, well or not.
    template <class T>
    void track(const engine::Stream<T>& load, std::function<void(const T&)> next = {}) {
        engine::Subscription running =
            load.bindTo(*this).subscribe(std::move(next), [](std::exception_ptr) {}, [this] { cancel_ = {}; });
        if (!running.isDisposed()) cancel_ = running;
    }

    std::vector<engine::Ref<engine::RawImage>> imgaes_;
    engine::Subscription cancel_;
};

}
