#pragma once
#include "base/Hash.h"
#include <functional>

namespace TexClusterForImage {
class ManagerRoot;
}
namespace engine {
class RectTransform;
}

// Opens what tells most of an item, whatever it is.
namespace Common::CatalogDetail {

struct Item {
    base::Hash id;
    int level = 1; // of a character
};
// `onClose` doesn't run for what has no window of its own, which is reported.
void show(engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr, const Item& item,
          std::function<void()> onClose = nullptr);

// As it comes from a shop or as a reward: who doesn't own it sees what she gets. False: it is no weapon or equipment.
bool showArmament(engine::RectTransform* parent, base::Hash id, std::function<void()> onClose = nullptr);

engine::RectTransform* topOfWindows(); // a parent over whatever is open

}
