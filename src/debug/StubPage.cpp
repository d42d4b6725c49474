#include "debug/StubPage.h"
#include "engine/RectTransform.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"

namespace Debug {

COMPONENT(StubList)
COMPONENT(StubPage)

void StubList::fields(engine::Fields& f) {
    ScrollHolderSingle::fields(f);
    f("rowPrefab_", rowPrefab_);
}

void StubPage::fields(engine::Fields& f) {
    SubPageBaseT::fields(f);
    f("report_", report_);
    f("amount_", amount_);
    f("weapons_", weapons_);
    f("items_", items_);
    f("ways_", ways_, 40);
    f("buttonPrefab_", buttonPrefab_);
}

void StubPage::say(const std::string& what) { report_->setText(what); }

void StubPage::fill(StubList& list, const std::string& name) {
    list.setupCore({.elementPrefab = list.rowPrefab_,
                    .onShortTapped = [this](const std::shared_ptr<PiecesInfo>& row) { say("chose " + row->title); }});
    for (int i = 1; i <= 20; ++i) list.pushBack(std::make_shared<PiecesInfo>(name + " " + std::to_string(i)));
}

void StubPage::started() {
    showCore(true, true, 0);
    amount_->setValue(2468);
    fill(*weapons_, "武器");
    fill(*items_, "道具");
    for (const auto& way : ways_) way->onClick.add([=, this] { say("went " + way->name()); });
    UI::UIButtonEx* copy = engine::instantiate(buttonPrefab_, transform());
    copy->rectTransform()->setSizeDelta({200, 72});
    copy->rectTransform()->setAnchors({0.5f, 1}, {0.5f, 1});
    copy->rectTransform()->setAnchoredPosition({230, -20});
    copy->setLabel("copied");
    copy->onClick.add([this] { say("the copy"); });
    say("stub ready");
}

}
