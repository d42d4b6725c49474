/*
 * Opens a window about one task and fills it from the tables. setup gathers three texts, namely
 * the aptitudes asked for, the remarks of the assigned characters and the flavor texts of their
 * combos, and then writes them to the labels.
 */
#include "screens/missions/arbeit/TaskDetailWin.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "screens/missions/arbeit/PlaceView.h"
#include "screens/missions/arbeit/ResultPages.h"
#include "screens/missions/arbeit/TaskRows.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/missions/Arbeit_AptitudeTableAccessor.h"
#include "tables/missions/Arbeit_Chara_AptitudeTableAccessor.h"
#include "tables/missions/Arbeit_ComboTableAccessor.h"
#include "tables/missions/Arbeit_TaskTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

namespace Common::Arbeit::Window::TaskDetailWin {

COMPONENT(Body)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;

void Body::fields(engine::Fields& f) {
    f("place_", place_);
    f("name_", name_);
    f("desc_", desc_);
    f("aptitude_", aptitude_);
    f("actress_", actress_);
    f("hand_", hand_);
    f("nobody_", nobody_);
    f("closeBtn_", closeBtn_);
}

void Body::create(TexClusterForImage::ManagerRoot* texManager, engine::RectTransform* parent, const TaskInfo& task) {
    // The task is captured by value, so the window fills itself from its own copy even if the
    // list's entry is gone.
    SimpleWindow::create<Body>(parent, "TaskDetailWindow",
                               {.size = engine::Vector2{690, 719},
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texManager, task); });
}

void Body::setup(TexClusterForImage::ManagerRoot* texManager, const TaskInfo& task) {
    const auto& tasks = *Singleton<Arbeit_TaskTableAccessor>::Instance();
    place_->setup(texManager, tasks.getIcon(task.infoId), task.assigned());
    const bool isOver = task.data.Status() == SubPages::TaskList::TaskHolder::Task::StatusType::Finished;
    // Shown just for an unfinished task without characters; a finished one has an outcome to tell
    // instead.
    nobody_->setActive(!isOver && task.assigned().empty());
    name_->setText(Configs::getMessageStr(tasks.getName(task.infoId)));
    desc_->setText(Configs::getMessageStr(tasks.getDesc(task.infoId)));

    // A finished task's remarks begin with its score and rating.
    std::string aptitudes, remarks = isOver ? SubPages::outcomeOf(task.data) : "", combos;
    const auto& names = *Singleton<Arbeit_AptitudeTableAccessor>::Instance();
    for (Hash id : task.aptitudes) aptitudes += Configs::getMessageStr(names.getName(id)) + "\n";

    const auto& lines = *Singleton<Arbeit_Chara_AptitudeTableAccessor>::Instance();
    std::vector<Hash> actresses;
    // Goes by index since assignedChara and goodCharaApt describe the same slots, and an empty
    // slot holds Hash(). With A, nothing, B and only the first marked good, A says the matching
    // line, B the normal one, and two actresses are collected.
    for (size_t i = 0; i < task.assignedChara.size(); i++) {
        const Hash id = task.assignedChara[i];
        if (id == Hash()) continue;
        remarks += CatalogTableAccessor::nameOf(id) +
                   Configs::getMessageStr(task.goodCharaApt[i] ? lines.getAptitudeMatchMessage(id)
                                                               : lines.getNormalMessage(id)) +
                   "\n";
        // Combos are sought among actresses, so each character is first mapped to hers.
        actresses.push_back(Hash(Singleton<Chara_BaseTableAccessor>::Instance()->getActressId(id)));
    }
    const auto table = Singleton<Arbeit_ComboTableAccessor>::Instance();
    // Without a match the loop adds nothing and the label stays blank.
    for (Hash id : table->solveMatchComboList(actresses))
        combos += Configs::getMessageStr(table->getFlavorText(id)) + "\n";

    aptitude_->setText(aptitudes);
    actress_->setText(remarks);
    hand_->setText(combos);
    closeBtn_->onClick.add([this] { close(nullptr, false); });
}

}
