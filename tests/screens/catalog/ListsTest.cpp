/*
 * Pushes the same four entries into two catalog lists and compares the orders in which they come
 * out. The fixture builds one row object that bears both kinds of element, and each list takes
 * from it the kind it uses as its template. Helpers make entries with a set priority, push them,
 * then walk the chain of elements from the first one and turn the ids back into names.
 */
#include "screens/catalog/ScrollHolder_Old.h"
#include "screens/catalog/ScrollHolders.h"
#include "tests/Errors.h"
#include "tests/FieldOf.h"
#include "tests/engine/Page.h"
#include "tests/user/World.h"

using namespace Common::CatalogHolder;

namespace {

struct CatalogLists : Page {
    ::World tables;
    engine::Object* row = nullptr;

    void SetUp() override {
        Page::SetUp();
        engine::World::MakingTemplates making;
        row = engine::Object::createRect("Row");
        row->add<ElemSmpl>();
        row->add<Elem>();
    }
    void TearDown() override {
        engine::destroyNow(row);
        Page::TearDown();
    }
    ScrollHolderSmpl* newList() {
        auto* list = make<ScrollHolderSmpl>("List", {0, 0, 660, 900});
        list->setup({}, {.elemTmpl = row->get<ElemSmpl>()}, nullptr, nullptr);
        return list;
    }
    ScrollHolder_Old* oldList() {
        auto* list = make<ScrollHolder_Old>("List", {0, 0, 660, 900});
        fieldOf<engine::Ref<Elem>>(*list, "elementTmpl_") = row->get<Elem>();
        list->setup(nullptr, nullptr);
        return list;
    }

    static std::shared_ptr<ElemInfo> entry(const char* name, float priority) {
        auto info = std::make_shared<ElemInfo>(id(name));
        info->sortPriority = priority;
        return info;
    }
    template <class List>
    static std::string orderOf(List& list) {
        std::string all;
        // An id that matches none of the five names adds nothing to the text. ghost is among them
        // so that it would show if it were let in.
        for (auto* each = list.firstElemData(); each; each = each->NextElem())
            for (const char* name : {"sword", "rifle", "hat", "watch", "ghost"})
                if (list.infoOf(each)->id == id(name)) all += std::string(name) + " ";
        return all;
    }
    template <class List>
    static std::string pushed(List* list) {
        for (const auto& [name, priority] :
             {std::pair("sword", 2.f), std::pair("rifle", 1.f), std::pair("hat", 3.f), std::pair("watch", 2.f)})
            list->push(entry(name, priority));
        return orderOf(*list);
    }
};

}

// With sword 2, rifle 1, hat 3 and watch 2 the new list runs from high to low, the old one from
// low to high. sword stays ahead of watch in both, so equal priorities keep their order of
// arrival.
TEST_F(CatalogLists, PutEntriesWhereTheyBelong) {
    EXPECT_EQ(pushed(newList()), "hat sword watch rifle ");
    EXPECT_EQ(pushed(oldList()), "rifle sword watch hat ");
}

TEST_F(CatalogLists, RefuseWhatTheCatalogLacks) {
    auto* list = oldList();
    expectError("invalid id");
    // The refused entry stands in the middle on purpose: hat comes after it and must still be
    // listed.
    list->pushAll({entry("sword", 1), entry("ghost", 1), entry("hat", 1)});
    EXPECT_EQ(orderOf(*list), "sword hat ");
}
