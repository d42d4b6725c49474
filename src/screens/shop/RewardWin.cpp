/*
 * Turns reward records into a plain list of entries and shows the player what she got, either in a
 * window with a grid of rows or as toasts, as her options say. The createFor functions choose the
 * title and the options for each occasion, and nearly all pass through Body::create. After the
 * rewards come the notes about converted things, then a warning where gold or energy exceeds its
 * maximum, and at the end the caller's callback. Rows show the owned piece where one is found and
 * the bare catalog entry otherwise, and a tap or a hold on a row opens its detail window.
 */
#include "screens/shop/RewardWin.h"
#include "app/Configs.h"
#include "app/OptionParameters.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/widgets/Canvas.h"
#include "net/webapi/records/CommonReward.h"
#include "screens/catalog/detail/ArmamentDetailWin.h"
#include "screens/missions/InboxWin.h"
#include "screens/shop/CatalogDetail.h"
#include "screens/shop/ItemWin.h"
#include "sound/Player.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Actress_Point_RewardTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Common::RewardWin {

COMPONENT(Elem)
COMPONENT(ScrollHolder)
COMPONENT(Body)

using base::Hash;
using Config::OptionParameters;
using Sub::UI::SimpleWindow::SimpleDialog;
using Sub::UI::SimpleWindow::SimpleWindow;

// --- what it was

template <class Records>
static std::vector<Rwd::Entry> entriesOf(const Records& records) {
    // A missing list gives no entries. A record without a number gets uniqId 0, which means that
    // no particular piece is meant.
    std::vector<Rwd::Entry> entries;
    if (records)
        for (const auto reward : records)
            entries.push_back({StrId::cnv(reward.CatalogId()), reward.Amount(), reward.Number().value_or(0)});
    return entries;
}

// The entries keep the catalog id that was granted, even where the thing was converted. What it
// became goes into the notes alone, so the rows and the notes tell the two halves of the story.
Rwd::Rwd(const Body::Rewards& rewards) : entries(entriesOf(rewards)) {
    // entriesOf checks the list for itself; the loop below needs its own check.
    if (!rewards) return;
    std::vector<InboxWin::Turned> turned;
    for (const WebApi::Decoder::CommonRewardType reward : rewards)
        if (const auto into = reward.ConvertItem())
            turned.push_back(
                {StrId::cnv(reward.CatalogId()), StrId::cnv(into.CatalogId()), reward.Amount(), into.Amount()});
    notes = InboxWin::notesOf(turned);
}
Rwd::Rwd(const Body::Treasures& treasures) : entries(entriesOf(treasures)) {}
// Each id is the key of a table row that holds two parallel lists, catalog ids and amounts. One
// reward id can therefore bring several entries, and none of them has a uniqId.
Rwd::Rwd(const WebApi::Records<WebApi::Decoder::CommonRewardIdType>& rewardIds) {
    const auto& table = *Singleton<Actress_Point_RewardTableAccessor>::Instance();
    for (WebApi::Decoder::CommonRewardIdType reward : rewardIds) {
        const Hash row = StrId::cnv(reward.Id());
        const auto ids = table.getCatalogIds(row);
        const auto amounts = table.getAmounts(row);
        // Pairs are read up to the end of the shorter list: three ids with two amounts give two
        // entries. A row that lacks either list gives nothing.
        for (int i = 0; ids && amounts && i < std::min(ids.Count(), amounts.Count()); i++)
            entries.push_back({StrId::cnv(ids[i]), amounts[i]});
    }
}

// uid_ is read from data before data is moved into data_. That holds because members are
// initialised in the order of their declaration, so uid_ must stay declared ahead of data_.
ElemInfo::ElemInfo(std::shared_ptr<UserData::BaseWithLvData> data, int64_t amount, std::optional<DetailInfo> detail)
    : Detail(std::move(detail)), uid_(data->Id()), amount_(amount), data_(std::move(data)) {}
// This and the two casts below give null when there is no owned piece or when it is of another
// kind.
const UserData::Chara* ElemInfo::CharaData4IconOV() const { return dynamic_cast<UserData::Chara*>(data_.get()); }
const UserData::Wep* ElemInfo::WepData4IconOV() const { return dynamic_cast<UserData::Wep*>(data_.get()); }
const UserData::Equip* ElemInfo::EquipData4IconOV() const { return dynamic_cast<UserData::Equip*>(data_.get()); }

// The owned piece that an entry stands for.
static std::shared_ptr<UserData::BaseWithLvData> findOwned(const Rwd::Entry& entry) {
    // Characters are looked up by catalog id, weapons and equipment by their unique number.
    const auto status = UserStatus::Instance();
    if (auto* chara = status->characterList.find(entry.catalogId)) return *chara;
    auto weapon = status->weaponList.getUnique(entry.uniqId, false);
    // The number alone does not decide. The catalog id must also be a key of the weapon table, so
    // that an equipment entry is not shown as a weapon that happens to be found under the same
    // number. The equipment check below mirrors this.
    if (weapon && Singleton<Weapon_BaseTableAccessor>::Instance()->containsKeyHash(entry.catalogId)) return weapon;
    auto equipment = status->equipmentList.getUnique(entry.uniqId, false);
    if (equipment && Singleton<Equipment_BaseTableAccessor>::Instance()->containsKeyHash(entry.catalogId))
        return equipment;
    // With null, Body::setup makes the row from the catalog id instead.
    return nullptr;
}

// --- a row

void Elem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("name_", name_);
    f("amount_", amount_);
    f("check_", check_);
    f("particle_", particle_);
    f("canvas_", canvas_);
}

// Sets everything that update or an earlier entry may have changed, so that a row given a new
// entry does not keep the old check mark or the old clock.
void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) {
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, info);
    if (name_) name_->setText(CatalogTableAccessor::nameOf(Info()->CatId()));
    amount_->setTargetValue(Info()->Amount());
    canvas_->setAlpha(1);
    check_->object()->setActive(Info()->Detail && Info()->Detail->IsCleard);
    elapsedTime_ = 0;
}

void Elem::update(float dt) {
    PageLayout::BaseHolders::Elem<ElemInfo>::update(dt);
    // The clock runs only for a current entry and stops once it has reached PlayEffectTime, so the
    // effect comes once per reset. The time has to be above 0: with the default of -1 the test 0
    // >= -1 holds from the start and nothing plays.
    const auto info = Info();
    if (!info || !info->Detail || !info->Detail->IsCurrent || elapsedTime_ >= info->Detail->PlayEffectTime) return;
    // With a time of 0.6 and frames of 0.25 the clock reads 0.25, 0.5, 0.75. The third frame
    // passes this line, and the fourth is already turned away by the check above.
    if ((elapsedTime_ += dt) < info->Detail->PlayEffectTime) return;
    if (particle_) particle_->play();
    canvas_->setAlpha(1);
    check_->object()->setActive(true);
    // The callback is copied first, so it stays alive while it runs even if it changes the Detail
    // it came from.
    if (auto act = info->Detail->OnPlayEffect) act();
}

// --- the list

constexpr int Columns = 3;
// Also handed to the list as the width of an element; fitTo uses it as the height of the one row
// that is left.
constexpr float RowHeight = 216;

// Default, minimum and maximum line count are all Columns, which pins the grid to three. fitTo
// relies on the same number.
void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texManager) {
    setupCore({.texMngr = texManager,
               .elementPrefab = row_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .defaultElementWidth = RowHeight,
               .defaultLineCount = Columns,
               .maxLineCount = Columns,
               .minLineCount = Columns,
               .slidableDirection = PageLayout::BaseHolders::SlidableDirectionType::BothUpDown});
}

void ScrollHolder::onTapped(const InputSystem::FingerInput::TappedParam& param,
                            PageLayout::BaseHolders::InnerElemData* elem) {
    // Taps beside the rows and taps that are not short keep the behaviour of the base list.
    if (!elem || !param.isShortTap) return ScrollHolderSingle::onTapped(param, elem);
    Sound::Player::playSE("button_positive");
    haltControl();
    openDetail(*infoOf(elem));
}

void ScrollHolder::onHolding(const InputSystem::FingerInput::DraggedParam& param,
                             PageLayout::BaseHolders::InnerElemData* elem) {
    // A hold sends a series of events. The detail opens on the one marked isCompHoldFirst, and the
    // others go to the base.
    if (!elem || !param.isCompHoldFirst) return ScrollHolderSingle::onHolding(param, elem);
    const Info info = infoOf(elem);
    haltControl();
    openDetail(*info);
}

// An owned piece that is an Arma is shown itself, with its own state.
void ScrollHolder::openDetail(const ElemInfo& info) {
    engine::RectTransform* parent = CatalogDetail::topOfWindows();
    if (auto piece = std::dynamic_pointer_cast<UserData::Arma>(info.Data()))
        return DetailWin::Armament::Body::create(parent, piece, nullptr);
    // The rest goes by catalog id: showArmament is tried first, and the item window opens if it
    // returns false. An id without a line in the catalog opens nothing.
    if (CatalogTableAccessor::lineOf(info.CatId()) && !CatalogDetail::showArmament(parent, info.CatId()))
        ItemWin::RewardItemDetailWindow::create(parent, info.CatId(), "ITEM_WINDOW_MSG_DETAIL_TITLE",
                                                int(info.Amount()), nullptr);
}

// --- the window

engine::Stream<engine::Unit> withoutTapsBefore(const engine::Stream<engine::Unit>& windows) {
    // Deferred, so the block begins when somebody subscribes and not when the stream is built.
    // Each subscription gets a block of its own.
    return engine::Stream<engine::Unit>::defer([windows] {
        const auto block = showLoading(LoadingEffect::Type::Clear);
        const auto isOpen = [] {
            return std::ranges::any_of(engine::Object::findAll<SimpleWindow>(), &SimpleWindow::IsCompletelyVisible);
        };
        // The block is lifted as soon as a window is completely visible, long before the stream
        // ends, since the player must be able to tap that window.
        const engine::Subscription opening =
            engine::untilTrue(isOpen).subscribe([block](engine::Unit) { block->end(); });
        // A count of 0 means the end only after a window has been there. For counts of 0, 1, 1, 0
        // the answers are false, false, false, true; without wasThere the wait would be over
        // before the first window came.
        const auto haveGone = [wasThere = false]() mutable { // one that fails to open tells nobody of its end
            const bool isThere = SimpleWindow::WindowCount() > 0;
            wasThere |= isThere;
            return wasThere && !isThere;
        };
        // The caller's stream or the disappearance of the windows ends the wait, whichever is
        // first. The cleanup also covers the case that no window ever became visible; where one
        // did, end() is called here a second time.
        return engine::race<engine::Unit>({windows, engine::untilTrue(haveGone)}).finally([block, opening] {
            opening.dispose();
            block->end();
        });
    });
}

void Body::fields(engine::Fields& f) {
    f("titleText_", titleText_);
    f("descText_", descText_);
    f("closeBtn_", closeBtn_);
    f("holder_", holder_);
}

// Calling an empty std::function throws, and callers may leave the callback out.
static void run(const Body::Action& action) {
    if (action) action();
}

// Both ways lead to openOverFlowWindow: here right after the toasts, in the window when the player
// leaves it. Without entries no toast appears, but the callback still runs.
void Body::create(const std::string& title, TexMngr* texMngr, const Rwd& rewards, const Options& options) {
    if (Singleton<OptionParameters>::Instance()->IsShowRewardWin) return openWindow(title, texMngr, rewards, options);
    for (const Rwd::Entry& entry : rewards.entries)
        Toast::Root::show(options.toastMode,
                          base::format(Configs::getMessageStr("TOAST_MSG_REWARDWIN_SMPL_TST"),
                                       CatalogTableAccessor::nameOf(entry.catalogId), entry.amount),
                          true);
    openOverFlowWindow(rewards, options.onClose, options.parent, options.isRewardsUpdated);
}

void Body::openWindow(const std::string& title, TexMngr* texMngr, const Rwd& rewards, const Options& options) {
    // The back button closes the window first and tells notes and warnings afterwards; the close
    // button in setup does it the other way round. Everything is captured by value because this
    // runs long after openWindow has returned.
    auto back = [=](SimpleWindow* window) {
        window->close(false, [=](SimpleWindow*) {
            if (options.onClose || !rewards.notes.empty())
                openOverFlowWindow(rewards, options.onClose, options.parent, options.isRewardsUpdated);
        });
    };
    SimpleWindow::create<Body>(options.parent ? options.parent : Pages::FramePageController::WindowRoot(),
                               options.prefabName,
                               {.size = engine::Vector2{678, 694.4f},
                                .backButtonCallback = back,
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texMngr, title, rewards, options); });
}

void Body::setup(TexMngr* texManager, const std::string& title, const Rwd& rewards, const Options& options) {
    // Needs the number of entries alone, so it can come before the list is filled.
    fitTo(int(rewards.entries.size()));
    holder_->setup(texManager);
    for (const Rwd::Entry& entry : rewards.entries) {
        // A row made from an owned piece takes its id from that piece, not from the entry.
        if (auto owned = findOwned(entry))
            holder_->push(std::make_shared<ElemInfo>(owned, entry.amount));
        else
            holder_->push(std::make_shared<ElemInfo>(entry.catalogId, entry.amount));
    }
    titleText_->setText(title);
    if (descText_) descText_->setText(options.desc);
    // Notes and warnings appear over the window, which closes once they are done and passes
    // onClose on. They may outlast this body, so leave is tied to its life and does not touch a
    // body that is gone.
    closeBtn_->onClick.add([=, this] {
        auto leave = engine::whileAlive(*this, [this, onClose = options.onClose] { close(onClose, false); });
        openOverFlowWindow(rewards, leave, options.parent, options.isRewardsUpdated);
    });
    confirmBy(closeBtn_);
}

// Few things stand in the middle, and the window is no higher than they need.
void Body::fitTo(int count) {
    // Works relative to the present position and size, so it must run once per window; a second
    // call would shift the list again. Half the width of the empty columns is the shift: in a list
    // 600 wide, one entry moves it by 600 / 3 * 2 / 2 = 200, two entries by 100, three by nothing.
    engine::RectTransform& list = *holder_->rectTransform();
    if (count < Columns)
        list.setAnchoredPosition(list.anchoredPosition() +
                                 engine::Vector2{list.size().x / Columns * float(Columns - count) / 2, 0});
    // Up to three entries fill one row, and the window loses the height of the list beyond that
    // row: with a list 432 high it shrinks by 216.
    if (count <= Columns)
        rectTransform()->setSize(rectTransform()->size() - engine::Vector2{0, list.size().y - RowHeight});
}

// --- more than she can hold

static void onAlert(const std::string& title, const std::string& desc, const Body::Action& cb,
                    engine::RectTransform* parent) {
    // Title and desc are message keys. The dialog gets cb to call when it is done; the toast has
    // nobody to wait for, so cb runs at once and the title is not shown.
    if (Singleton<OptionParameters>::Instance()->IsGoldAnimaOverflowWin) {
        SimpleDialog::tell({Configs::getMessageStr(desc), Configs::getMessageStr(title), parent}, cb);
        return;
    }
    Toast::Root::show(Toast::Mode::Normal, Configs::getMessageStr(desc), true);
    run(cb);
}

void Body::tellNotes(const std::vector<std::string>& notes, Action cb, engine::RectTransform* parent) {
    constexpr size_t MostAtOnce = 8; // as many as fit on the screen
    if (notes.empty()) return run(cb);
    // Notes go out in batches: 20 of them make 8, 8 and 4, and the call with an empty rest then
    // runs cb.
    const auto end = notes.begin() + std::ptrdiff_t(std::min(notes.size(), MostAtOnce));
    std::string told = notes.front();
    for (auto note = notes.begin() + 1; note != end; ++note) told += "\n" + *note;
    // The rest is copied, since the caller's vector may be gone by the time a dialog is closed.
    // The parent is held as a Ref for the same reason: it can vanish in the meantime.
    const auto goOn = [=, rest = std::vector(end, notes.end()), parent = engine::Ref<engine::RectTransform>(parent)] {
        tellNotes(rest, cb, parent.get());
    };
    if (Singleton<OptionParameters>::Instance()->IsShowRewardWin) {
        SimpleDialog::tell({told, "", parent}, goOn);
        return;
    }
    Toast::Root::show(Toast::Mode::Normal, told, true);
    // Toasts do not wait, so the next batch follows immediately.
    goOn();
}

void Body::openOverFlowWindow(const Rwd& rewards, Action cb, engine::RectTransform* parent, bool isRewardsUpdated) {
    if (!rewards.notes.empty()) {
        // The copy without notes makes the second call skip this branch and go on to the warnings.
        // With the notes left in, they would be told over and over.
        Rwd rest = rewards;
        rest.notes.clear();
        return tellNotes(
            rewards.notes,
            [=, parent = engine::Ref<engine::RectTransform>(parent)] {
                openOverFlowWindow(rest, cb, parent.get(), isRewardsUpdated);
            },
            parent);
    }
    // Read after the notes are done, so the comparison uses the wallet as it is then.
    const UserData::Resource& wallet = UserStatus::Instance()->resource;
    bool isGoldOver = false, isEnergyOver = false;
    for (const Rwd::Entry& entry : rewards.entries) { // each for itself
        // Where the player's state already contains the rewards, adding the amount would count it
        // twice. Otherwise, with 950 gold and a maximum of 1000, an entry of 60 gives 1010 and
        // warns, while one of 50 gives exactly 1000 and does not.
        const int64_t more = isRewardsUpdated ? 0 : entry.amount;
        if (entry.catalogId == base::hashName("gold")) isGoldOver |= wallet.Gold() + more > wallet.GoldMax();
        if (entry.catalogId == base::hashName("energy")) isEnergyOver |= wallet.Energy() + more > wallet.EnergyMax();
    }
    // One message covers both, so a single branch receives cb and it is not run twice.
    if (isGoldOver && isEnergyOver)
        onAlert("SYSTEM_MSG_OVERFLOW_GOLD_ENERGY_TITLE", "SYSTEM_MSG_OVERFLOW_GOLD_ENERGY_DESC", cb, parent);
    else if (isGoldOver)
        onAlert("SYSTEM_MSG_OVERFLOW_GOLD_TITLE", "SYSTEM_MSG_OVERFLOW_GOLD_DESC", cb, parent);
    else if (isEnergyOver)
        onAlert("SYSTEM_MSG_OVERFLOW_ENERGY_TITLE", "SYSTEM_MSG_OVERFLOW_ENERGY_DESC", cb, parent);
    else
        run(cb);
}

// --- the occasions

void Body::createForScenario(TexMngr* texMngr, const Rewards& rewards, Action onClose, engine::RectTransform* parent) {
    // isRewardsUpdated is false here and for drops and the accumulated bonus, so the overflow
    // check adds the amounts to the wallet. The other occasions keep the default of true.
    create(Configs::getMessageStr("P_ARMATOP_MSG_SCENALIST_REWARD_TITLE"), texMngr, Rwd(rewards),
           {.onClose = std::move(onClose), .parent = parent, .isRewardsUpdated = false});
}
void Body::createForStageClear(TexMngr* texMngr, const Rewards& rewards, Action onClose,
                               engine::RectTransform* parent) {
    create(Configs::getMessageStr("P_QUESTTOP_MSG_STAGE_CLEAR_REWARD_WIN_LBL"), texMngr, Rwd(rewards),
           {.onClose = std::move(onClose), .parent = parent});
}
void Body::createForOtherReward(TexMngr* texMngr, const Rewards& rewards, Action onClose,
                                engine::RectTransform* parent) {
    create(Configs::getMessageStr("P_QUESTTOP_MSG_STAGE_OTHER_REWARD_WIN_LBL"), texMngr, Rwd(rewards),
           {.onClose = std::move(onClose), .parent = parent});
}
void Body::createForShop(TexMngr* texMngr, const Rewards& rewards, Action onClose, engine::RectTransform* parent) {
    create(Configs::getMessageStr("ITEM_SHOP_MSG_REWARD_WIN_TITLE"), texMngr, Rwd(rewards),
           {.onClose = std::move(onClose), .parent = parent});
}
void Body::createForBingo(TexMngr* texMngr, const Rewards& rewards, Action onClose, engine::RectTransform* parent) {
    create(Configs::getMessageStr("BINGO_MSG_REWARD_TITLE"), texMngr, Rwd(rewards),
           {.onClose = std::move(onClose), .parent = parent});
}
void Body::createForDropRwd(TexMngr* texMngr, const Treasures& treasures, Action onClose,
                            engine::RectTransform* parent) {
    create(Configs::getMessageStr("P_QUESTTOP_MSG_STAGE_DROP_REWARD_WIN_LBL"), texMngr, Rwd(treasures),
           {.onClose = std::move(onClose), .parent = parent, .isRewardsUpdated = false});
}
void Body::createForFrontierAccumuBonus(TexMngr* texMngr, const Rewards& rewards, Action onClose,
                                        engine::RectTransform* parent) {
    create(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_ACCUMU_BONUS_RESULT_WIN_TITLE"), texMngr, Rwd(rewards),
           {.onClose = std::move(onClose), .parent = parent, .isRewardsUpdated = false});
}
void Body::createForCountDown(TexMngr* texMngr, const Rwd& inboxes, const std::string& desc, Action onClose,
                              engine::RectTransform* parent) {
    // Names a prefab of its own and brings a description; setup fills descText_ only where the
    // prefab has one.
    create(Configs::getMessageStr("EVENT_LOGIN_MSG_COUNT_DOWN_REWARD_WIN_TITLE"), texMngr, inboxes,
           {.onClose = std::move(onClose), .parent = parent, .desc = desc, .prefabName = "CountDownRewardWindow"});
}

void Body::createForActressTitle(TexMngr* texMngr,
                                 const WebApi::Records<WebApi::Decoder::CommonRewardIdType>& rewardIds, Action onClose,
                                 engine::RectTransform* parent, Toast::Mode toastMode) {
    // The window lists what the titles bring, as for other rewards. The toasts below name the
    // titles themselves, which is why this does not go through create.
    if (Singleton<OptionParameters>::Instance()->IsShowRewardWin)
        return openWindow(Configs::getMessageStr("SYSTEM_MSG_TST_GET_ACTRESS_TITLE_WIN_TITLE"), texMngr, Rwd(rewardIds),
                          {.onClose = std::move(onClose), .parent = parent});
    const auto& table = *Singleton<Actress_Point_RewardTableAccessor>::Instance();
    for (WebApi::Decoder::CommonRewardIdType reward : rewardIds) {
        const Hash row = StrId::cnv(reward.Id());
        // The point type is read as a yes or no: any value other than zero picks the trust
        // wording, zero the fan wording.
        const bool isTrust = table.getPointType(row);
        Toast::Root::show(toastMode,
                          base::format(Configs::getMessageStr("SYSTEM_MSG_TST_GET_ACTRESS_TITLE"),
                                       Configs::getMessageStr(Singleton<ActressTableAccessor>::Instance()->getName(
                                           Hash(table.getActressId(row)))),
                                       Configs::getMessageStr(isTrust ? "SYSTEM_MSG_TST_GET_ACTRESS_TITLE_TRUST"
                                                                      : "SYSTEM_MSG_TST_GET_ACTRESS_TITLE_FAN"),
                                       table.getTargetValue(row)),
                          true);
    }
    run(onClose);
}

}
