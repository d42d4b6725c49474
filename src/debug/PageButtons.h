#pragma once
#include "engine/Component.h"

namespace Debug {

// What the stand-in page leads to, on a page that is there: to pages and to what no page leads to yet. F1 shows the
// buttons; walks find them without.
class PageButtons : public engine::Component {
public:
    void started() override;
    void eachUpdate() override;

private:
    void show(bool isShown);
    void place();
    bool isShown_ = false;
};

}
