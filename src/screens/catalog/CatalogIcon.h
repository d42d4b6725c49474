#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"

namespace TexClusterForImage {
class ManagerRoot;
}

namespace Common::CatalogIcon {

// The picture of an item of the catalog. Nobody has drawn it yet, so none is made.
class Root : public ComponentEx {
public:
    bool isSelected = false, isValid = true;

    static Root* create(TexClusterForImage::ManagerRoot*, engine::RectTransform*) { return nullptr; }
    void load(base::Hash) {}
    template <class T>
    void buildOverlayView(const T&) {}
    void release() {}
    void update(float) {}
};

}
