#include "screens/quest/lists/Coming.h"

namespace Pages::Frame::QuestTop::SubPages {

namespace FestaTop {
COMPONENT(Main)
}
namespace FestaChapList {
COMPONENT(Main)
}

}
