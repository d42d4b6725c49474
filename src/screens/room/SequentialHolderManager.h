#pragma once
#include "screens/room/FollowList.h"

namespace Common::FollowWin {

// Fills a list from one that the server keeps: it is as long as that from the start, and asks for 30 players at a time
// when their places come near. Who was asked for long ago is asked for again.
class SequentialHolderManager : public ComponentEx {
public:
    static constexpr int PER_PAGE = 30;
    static constexpr float LOAD_PAGE_RATE = 0.11f;                           // how near that is, in pages
    static constexpr float AUTO_REFRESH_TIME = 20, MIN_REFRESH_INTERVAL = 5; // seconds

    using Complete = std::function<void(int page, int count, const OtherUsers& users)>; // count: of the whole list
    using LoadFunc = std::function<void(int page, int perPage, Complete complete)>;

    void setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void(const ScrollHolder::Info&)> onTapped,
               int count, LoadFunc load);
    void reset(const OtherUsers* first); // null: the first page is asked for anew, too
    void requestReload();                // of what can be seen, unless it is new
    void setEnable(bool enable);
    void refresh() { holder_->refresh(); }
    void changeMode() { holder_->changeMode(); }
    int Count() const { return elemCount_; }

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Page {
        enum class State { None, Loading, Idle, NeedRefresh } state = State::None;
        std::vector<ScrollHolder::Info> elems;
        float idleTime = 0;
        void setDummy();
    };
    void load(int page);
    void loadComplete(int page, int count, const OtherUsers& users);
    void requestPageLoad(int page);
    void check(float viewPos);
    int getPageIndex(float viewPos) const;
    float margin() const;
    void adjustListNum(int count);
    void resize(size_t page, int count);

    engine::Ref<ScrollHolder> holder_;
    std::vector<Page> pageList_;
    int elemCount_ = 0, prevObservePage_ = -1, nextObservePage_ = -1;
    int order_ = 0; // how often it was sorted: answers from before don't count
    LoadFunc loadFunc_;
};

}
