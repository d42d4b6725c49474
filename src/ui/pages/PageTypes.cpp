#include "ui/pages/PageTypes.h"

namespace Pages {

namespace {

struct Row {
    const char* name;
    PageType parent, defaultChild; // of a leaf: itself
};

using enum PageType;

constexpr Row rows[] = {
#define PAGE(Name, Parent, First) {#Name, Parent, First},
#define BRANCH(Name, Parent, First) {#Name, Parent, First},
#define PICTURED(Name, Parent, First) {#Name, Parent, First},
#include "ui/pages/Pages.def"
};

const Row& rowOf(PageType type) {
    if (size_t(type) >= std::size(rows))
        throw std::runtime_error("ページ遷移エラー。遷移先が不明です。 : " + std::to_string(int(type)));
    return rows[size_t(type)];
}

}

int pageCount() { return int(std::size(rows)); }

PageType parentOf(PageType type) { return rowOf(type).parent; }

PageType defaultLeafOf(PageType type) {
    const PageType child = rowOf(type).defaultChild;
    return child == type ? type : defaultLeafOf(child);
}

bool isAbove(PageType type, PageType other) {
    const PageType parent = parentOf(other);
    return other != PageType::PageRoot && (parent == type || isAbove(type, parent));
}

std::string prefabNameOf(PageType type) {
    const Row& row = rowOf(type);
    return (row.parent == PageType::PageRoot ? "Pages_" : "Pages_Frame_") + std::string(row.name);
}

}
