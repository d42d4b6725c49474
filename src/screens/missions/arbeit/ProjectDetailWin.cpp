/*
 * Opens a window that describes one project, with its texts, its score and the characters at work
 * on it. create builds the window and hands the new body to setup, which reads the texts from the
 * project table and the progress from the user's data, then fills the place view.
 */
#include "screens/missions/arbeit/ProjectDetailWin.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "screens/missions/arbeit/PlaceView.h"
#include "tables/MessageTableAccessor.h"
#include "tables/missions/Arbeit_ProjectTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Common::DetailWin::Arbeit::Project {

COMPONENT(Body)

using Sub::UI::SimpleWindow::SimpleWindow;

void Body::fields(engine::Fields& f) {
    f("place_", place_);
    f("name_", name_);
    f("sdesc_", sdesc_);
    f("desc_", desc_);
    f("score_", score_);
    f("closeBtn_", closeBtn_);
}

void Body::create(TexClusterForImage::ManagerRoot* texManager, engine::RectTransform* parent, base::Hash prjId) {
    // The lambda copies the manager pointer and the id, so it doesn't depend on the locals of
    // create.
    SimpleWindow::create<Body>(parent, "ArbeitProjectDetailWindow",
                               {.size = engine::Vector2{690, 719},
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texManager, prjId); });
}

void Body::setup(TexClusterForImage::ManagerRoot* texManager, base::Hash prjId) {
    const auto& projects = *Singleton<Arbeit_ProjectTableAccessor>::Instance();
    name_->setText(Configs::getMessageStr(projects.getName(prjId)));
    sdesc_->setText(Configs::getMessageStr(projects.getShortDesc(prjId)));
    desc_->setText(Configs::getMessageStr(projects.getDesc(prjId)));
    const auto& progress = UserStatus::Instance()->arbeitData.progressData;
    int64_t score = 0;
    std::vector<base::Hash> atWork;
    // Progress is kept for the current project only; any other shows a score of 0 and no
    // characters.
    if (prjId == progress.PrjId())
        for (const auto& [id, task] : progress.Tasks()) {
            // Every task adds its score, but only ongoing ones add characters: with 30 from an
            // ongoing task and 20 from another, the score is 50 and only the first one's
            // characters appear.
            score += task.Score();
            if (task.Status() == UserData::ArbeitData::TaskData::StatusType::Ongoing)
                atWork.insert(atWork.end(), task.AssignedUnitIds().begin(), task.AssignedUnitIds().end());
        }
    place_->setup(texManager, Common::Arbeit::PlaceView::pictureOf(prjId), atWork);
    score_->setText(base::format(MessageTableAccessor::getMessageOr("ARBEIT_MSG_SCORE", "*スコア {0}"), score));
    // The window is created without the standard close button, so this one does the closing.
    closeBtn_->onClick.add([this] { close(nullptr, false); });
}

}
