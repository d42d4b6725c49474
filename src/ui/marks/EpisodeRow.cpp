/*
 * Fills a row that has separate roots for its open and closed looks and shows one of them. The new
 * mark is switched independently of that choice.
 */
#include "ui/marks/EpisodeRow.h"
#include "engine/Fields.h"
#include "engine/Object.h"
#include "ui/text/UITextEx.h"

namespace Common::PageLayout {

void EpisodeRow::fields(engine::Fields& f) {
    f("isNewRoot_", isNewRoot_);
    f("disableRoot_", disableRoot_);
    f("enableRoot_", enableRoot_);
    f("condition_", condition_);
    f("title_", title_);
    f("titleD_", titleD_);
}

void EpisodeRow::show(bool isOpen, bool isNew, const std::string& title, const std::string& closedTitle,
                      const std::string& reasons) {
    isNewRoot_->setActive(isNew);
    enableRoot_->setActive(isOpen);
    disableRoot_->setActive(!isOpen);
    // Both titles and the reasons are set whichever root is active, so no text of an earlier use
    // remains.
    title_->setText(title);
    titleD_->setText(closedTitle);
    condition_->setText(reasons);
}

}
