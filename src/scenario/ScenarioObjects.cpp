// What scripts make from templates, and what they change of it.
#include "avatar/MirelAvatarProvider.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "scenario/Loads.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/ScriptFunctions.h"
#include "scenario/stage/ScenarioNode.h"
#include "scenario/view/Icon.h"
#include "scenario/view/ImageIllust.h"
#include "scenario/view/MessageWindow.h"
#include "scenario/view/MirelLayoutComponents.h"
#include "scenario/view/NodeAttribute.h"
#include "tables/scenario/Scenario_ImageTableAccessor.h"
#include "tables/scenario/Scenario_PartsTableAccessor.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"

namespace Scenario {

using base::Hash, base::hashName;
using Character::AnyObject;
using Diagnostics::Error;
using engine::Object, engine::Stream, engine::Unit, engine::Vector2;
using Illust = ImageIllust::Base;
using Request = ScenarioPlayer::ObjectRequest;

// --- made

void ScenarioPlayer::createObjectBase(ObjectRequest request) {
    // A name found in the parts table is exchanged for its prefab; one that is not there is taken
    // as the template's own name.
    const auto parts = Singleton<Scenario_PartsTableAccessor>::Instance();
    if (parts->containsKey(request.templateName)) request.templateName = parts->getPrefab(request.templateName);
    // A handle stands for one object at a time, and a second request is refused even while the
    // first is still loading. over is dropped uncalled with the request, which is enough to end
    // the wait of a script in untilEnded.
    if (otherModels_.contains(request.handle))
        return Error::stop("createObjectBase " + std::to_string(request.handle.value) +
                           "は既に登録済みです。handleIdを変更するか、別のhandleIdを指定してください。");
    // The type goes before the names: a message window hangs below the base of the layout whatever
    // node it was given. For the others an empty rootName means a place below an existing node,
    // and a filled one means a root system, under which the object becomes a node itself.
    Object* parent = request.type == ObjType::MsgWindow ? (layout_.cmpt ? layout_.cmpt->MessageWindowBase() : nullptr)
                     : request.rootName.empty()         ? findLeaf(request.node)
                                                        : findRootSystem(request.rootName);
    if (!parent) Error::stop("createObjectBase ノードが存在しません");
    const auto handle = std::make_shared<AnyObject>();
    // Registered before the load begins, so that isLoading counts it, destroyObject can find it
    // and the check above refuses its handle to others.
    otherModels_.set(request.handle, handle);
    const auto load = handle->create(request.templateName, request.node, parent, request.type);
    // Copied now, because request is moved into arrived by the next statement and keepLoad still
    // needs this afterwards.
    const Ended over = request.over;
    // A bare pointer to the AnyObject is held on purpose: the slot of this load is a member of
    // that same object, and a shared pointer in the callback could keep the object alive through
    // its own slot.
    const auto arrived = [self = engine::Ref<ScenarioPlayer>(this), it = handle.get(),
                          request = std::move(request)](Unit) {
        // These objects are nodes in their own right, so later requests can name them. What merely
        // hangs below a node keeps its name and is not added.
        if (request.type == ObjType::MsgWindow || !request.rootName.empty()) {
            it->Obj->setName(request.nodeName);
            self->addNode(it->Obj);
        }
        // Comes last, so that the callback meets an object that already has its name and its place
        // among the nodes.
        if (request.created) request.created(*it->Obj);
    };
    keepLoad<Unit>(handle->dispose, load, "オブジェクトの生成に失敗", arrived, over);
}

void ScenarioPlayer::destroyObject(Hash handle) {
    const auto* known = otherModels_.find(handle);
    // An unknown handle is no error here, so destroying twice does nothing the second time.
    if (!known) return;
    // A copy of the shared pointer, not a reference into the map: the erase below would otherwise
    // take away what destroy() is called on.
    const auto object = *known;
    // Undoes what was done on arrival. A window goes out through the layout while there is one;
    // without it, it is removed like a node. Other types have no entry of this kind.
    if (object->Type == ObjType::MsgWindow && layout_.cmpt)
        layout_.cmpt->remMsgWnd(object->Obj);
    else if (object->Type == ObjType::MsgWindow || object->Type == ObjType::Node)
        remNode(object->NodeId);
    // The object leaves the maps before it is destroyed, so that nothing finds it by its handle
    // while it goes.
    otherModels_.erase(handle);
    inputChecker_.map_.erase(handle);
    object->destroy();
}

// True while one of the loads is under way: avatars and their animations, objects, voices, the
// emotion, the post effect, textures or music. A new kind of load has to be added here to be
// counted.
bool ScenarioPlayer::isLoading() const {
    // What it was for may be gone before it has come.
    const auto runs = [](const engine::Serial& slot) { return !slot.content().isDisposed(); };
    const auto anyRuns = [runs](const auto& slots) {
        return std::any_of(slots.begin(), slots.end(), [runs](auto& entry) { return runs(entry.second); });
    };
    // For models a filled slot alone counts, without the question about disposal that the other
    // slots get. Their slot has to be emptied when the load is over, or this stays true.
    return std::any_of(avatarModels_.begin(), avatarModels_.end(),
                       [](auto& entry) { return entry.second->dispose || entry.second->addAnimDisp; }) ||
           std::any_of(otherModels_.begin(), otherModels_.end(),
                       [](auto& entry) { return bool(entry.second->dispose); }) ||
           anyRuns(voiceLoadHandle_) || runs(emotion_.disp) || runs(postEffectDisp_) || anyRuns(texLoadHandle_) ||
           runs(loadBGMDisp_);
}

// Under its root at once, as large as that, and with all that nodes have.
static Object* makeNode(const ScenarioPlayer& player, const std::string& name, const std::string& rootName) {
    // The root is looked up by name alone. Null goes back to createNodeEmpty, which then makes
    // nothing.
    Object* root = player.findRootSystem(rootName);
    if (!root) {
        Error::stop("createNodeEmpty " + rootName + "が見つかりません。");
        return nullptr;
    }
    // The node takes after its root: a rectangle below a rectangle, a plain object below a plain
    // one.
    Object* node = root->rect() ? Object::createRect(name, root->transform()) : Object::create(name, root->transform());
    if (engine::RectTransform* rect = node->rect()) {
        // Anchors in opposite corners with no offset and no extra size stretch the node over its
        // root: below one of 800 by 600 it is 800 by 600 as well.
        rect->setAnchorMin({0, 0});
        rect->setAnchorMax({1, 1});
        rect->setAnchoredPosition({});
        rect->setSizeDelta({});
    }
    // createNodeEmpty takes this component for granted when it sets the destroy callback.
    node->add<PageCommon::ScenarioNode>()->refresh();
    // Present from the start, so that setNodeAttribute finds it even in the form that adds none.
    node->add<NodeAttribute>();
    return node;
}

static Illust::AdjustType adjustTypeOf(const ScrArg& word) {
    // A number or another argument that is no text means Scale, without a warning.
    if (word.ArgType() != ScrArg::TypeStr) return Illust::AdjustType::Scale;
    // The word is lowered before the search, so new keys must be in lower case: "HSync" is found
    // as "hsync", while a key with a capital would not be found.
    static const std::unordered_map<std::string, Illust::AdjustType> words = {
        {"w", Illust::AdjustType::HSync},          {"x", Illust::AdjustType::HSync},
        {"width", Illust::AdjustType::HSync},      {"hsync", Illust::AdjustType::HSync},
        {"horizontal", Illust::AdjustType::HSync}, {"h", Illust::AdjustType::VSync},
        {"y", Illust::AdjustType::VSync},          {"hight", Illust::AdjustType::VSync},
        {"vsync", Illust::AdjustType::VSync},      {"vertical", Illust::AdjustType::VSync}};
    const auto found = words.find(base::toLower(word.Str().value_or("")));
    // An unknown word falls back to Scale silently.
    return found == words.end() ? Illust::AdjustType::Scale : found->second;
}

// --- changed

// Covers what hangs below it, seen from its middle.
static void fitToChildren(engine::RectTransform& node) {
    // Starts from zero and grows to the largest need. Without a child that has a rectangle it
    // stays zero, and the node is set to that.
    Vector2 size;
    for (engine::Transform* child : node.children()) {
        const engine::RectTransform* rect = child->asRect();
        if (!rect) continue;
        const Vector2 at = rect->anchoredPosition(), own = rect->sizeDelta(), pivot = rect->pivot();
        // Doubled, because the reach is measured from the middle to one side. A child at x = 100
        // that is 50 wide with its pivot at 0.5 needs 2 * (100 + 25) = 250; at x = -100 it needs
        // the same.
        size.x = std::max(size.x, 2 * (std::abs(at.x) + own.x * (1 - pivot.x)));
        size.y = std::max(size.y, 2 * (std::abs(at.y) + own.y * (1 - pivot.y)));
    }
    node.setSizeDelta(size);
}

static void moveTo(engine::Transform& what, Object& node) {
    what.setParent(node.transform(), false);
    // The layer of the new node is laid over the whole branch, not just its top.
    what.object()->setLayerOfBranch(node.layer());
}

static void setAttribute(Object* node, const std::string& attribute, bool isSet, bool isAdded) {
    // Both forms of setNodeAttribute hand over what findNode gave them, so a null node is expected
    // here.
    if (!node) return Error::warn("setNodeAttribute 指定されたノードIDが見つかりません。");
    auto* marks = node->get<NodeAttribute>();
    // Without isAdded, a node that has no such component is left as it is, and nothing is
    // reported.
    if (!marks && isAdded) marks = node->add<NodeAttribute>();
    // The word is compared exactly: anything but "noskip", also "NoSkip", sets TYPE_NOTHING.
    if (marks) marks->setType(attribute == "noskip" ? NodeAttribute::NoSkip : NodeAttribute::TYPE_NOTHING, isSet);
}

// A handle may stand for an object or for an avatar, which live in separate maps. Reading and
// setting the active state ask for the object first; nodeChange asks for the avatar first.
static void bindProperties(ScriptFunctions::Binder& binder, ScriptFunctions::Player p) {
    const auto id = Util::convArgtoHash;
    // Null for an unknown handle, but also for a known one whose object is not there, so callers
    // check the object and not the handle.
    const auto objectOf = [p, id](const ScrArg& handle) -> Object* {
        const auto known = p->getLinkedOtherModels(id(handle));
        return known ? known->Obj.get() : nullptr;
    };
    binder.bindSA("getObjectActive", [p, id](const ScrArg& handle) {
        if (const auto object = p->getLinkedOtherModels(id(handle))) return ScrArg::ret(object->IsActive);
        const auto avatar = p->getLinkedAvatarModels(id(handle));
        // A handle that is in neither map counts as inactive.
        return ScrArg::ret(avatar && avatar->IsActive);
    });
    binder.bindSA("setObjectActive", [p, id, objectOf](const ScrArg& handle, const ScrArg& active) {
        if (Object* object = objectOf(handle))
            object->setActive(active.Bool());
        else if (p->getLinkedAvatarModels(id(handle)))
            Error::warn("AvatarのSetActive操作は対象外");
    });
    binder.bindSA("getObjectSibling", [objectOf](const ScrArg& handle) {
        const Object* object = objectOf(handle);
        if (!object) Error::warn("AnyObject以外のGetSiblingIndex操作は対象外");
        // The 0 for a missing object is also the index of a first child, so the script cannot tell
        // the two apart.
        return ScrArg::ret(object ? object->transform()->siblingIndex() : 0);
    });
    binder.bindSA("setObjectSibling", [objectOf](const ScrArg& handle, const ScrArg& index) {
        if (Object* object = objectOf(handle)) object->transform()->setSiblingIndex(index.I32());
    });

    const auto nodeOf = [p, id](const ScrArg& node) {
        Object* found = p->findNode(id(node));
        if (!found) Error::warn(" 指定されたノードID\"" + node.Str().value_or("") + "\"が見つかりません。:");
        return found;
    };
    binder.bindSA("getNodeSibling", [nodeOf](const ScrArg& node) {
        const Object* found = nodeOf(node);
        return ScrArg::ret(found ? found->transform()->siblingIndex() : 0);
    });
    binder.bindSA("setNodeSibling", [nodeOf](const ScrArg& node, const ScrArg& index) {
        if (Object* found = nodeOf(node)) found->transform()->setSiblingIndex(index.I32());
    });
    binder.bindSA("getNodeLayer", [nodeOf](const ScrArg& node) {
        const Object* found = nodeOf(node);
        return ScrArg::ret(found ? found->layer() : 0);
    });
    binder.bindSA("setNodeLayer", [nodeOf](const ScrArg& node, const ScrArg& layer) {
        // A text is taken as the name of a layer, anything else as its number. What hangs below
        // the node changes with it.
        if (Object* found = nodeOf(node))
            found->setLayerOfBranch(layer.ArgType() == ScrArg::TypeStr ? engine::Layers::named(layer.Str().value_or(""))
                                                                       : layer.I32());
    });
    binder.bindSA("nodeSizeAdjust", [p, id](const ScrArg& node) {
        // Asks findNode directly instead of nodeOf, so an unknown node gives no warning; nor does
        // one without a rectangle.
        Object* found = p->findNode(id(node));
        if (found && found->rect()) fitToChildren(*found->rect());
    });

    // Reports and gives no answer back, so the functions that use it still check their nodes
    // themselves.
    const auto reportStage = [p](const std::string& who) {
        if (!p->TheaterStage()) Error::stop(who + " ステージが存在しません");
    };
    binder.bindSA("nodeChange", [=](const ScrArg& handle, const ScrArg& node) {
        reportStage("nodeChange");
        Object* to = p->findLeaf(id(node));
        if (!to) return Error::warn("nodeChange 指定されたノードIDが見つかりません。");
        const auto avatar = p->getLinkedAvatarModels(id(handle));
        // An avatar is moved by its figure. One that has no figure goes on to the search among the
        // objects below.
        if (auto* figure = avatar ? avatar->provider() : nullptr) return moveTo(*figure->transform(), *to);
        Object* object = objectOf(handle);
        if (!object) return Error::warn("nodeChange 指定されたハンドルが見つかりません。:");
        moveTo(*object->transform(), *to);
    });
    binder.bindSA("nodeChangeAll", [=](const ScrArg& from, const ScrArg& to) {
        reportStage("nodeChangeAll");
        Object *before = p->findLeaf(id(from)), *after = p->findLeaf(id(to));
        // Both ends must be known before the first child moves, so that a wrong name leaves
        // everything in place.
        if (!before || !after) return Error::warn("nodeChangeAll 指定されたノードIDが見つかりません。");
        // Goes through a copy of the list, since moveTo takes the child out of the very list that
        // would be walked.
        for (engine::Transform* child : std::vector(before->transform()->children())) moveTo(*child, *after);
    });
    // The short form passes false and so changes only nodes that have the component; the form with
    // tryAdd lets the script decide.
    binder.bindSA("setNodeAttribute", [p, id](const ScrArg& node, const ScrArg& attribute, const ScrArg& enabled) {
        setAttribute(p->findNode(id(node)), attribute.Str().value_or(""), enabled.Bool(), false);
    });
    binder.bindSA("setNodeAttribute",
                  [p, id](const ScrArg& node, const ScrArg& attribute, const ScrArg& enabled, const ScrArg& tryAdd) {
                      setAttribute(p->findNode(id(node)), attribute.Str().value_or(""), enabled.Bool(), tryAdd.Bool());
                  });
}

// --- for scripts

void ScriptFunctions::bindObjects(Binder& binder, Player p) {
    // The arguments are copies, as the routine outlives the call. The script goes on once ended is
    // called or its last copy is gone.
    binder.bindSAE("createObject", [p](ScrArg handle, ScrArg name, ScrArg node) {
        return untilEnded([=](Ended ended) {
            p->createObjectBase({.handle = id(handle), .templateName = text(name), .node = id(node), .over = ended});
        });
    });
    // Without over the script goes on at once; isLoading tells whether the object is still on its
    // way.
    binder.bindSA("createObjectAsync", [p](const ScrArg& handle, const ScrArg& name, const ScrArg& node) {
        p->createObjectBase({.handle = id(handle), .templateName = text(name), .node = id(node)});
    });
    // Here node is the name of the node to be made, not the place to hang it; that is root. Hash
    // and name come from the same text, so that the object can be removed by the id under which it
    // is known.
    const auto nodeObject = [](const ScrArg& handle, const ScrArg& name, const ScrArg& node, const ScrArg& root) {
        return Request{.handle = id(handle),
                       .templateName = text(name),
                       .node = hashName(text(node)),
                       .nodeName = text(node),
                       .rootName = text(root),
                       .type = AnyObject::ObjType::Node};
    };
    binder.bindSAE("createNodeObject", [p, nodeObject](ScrArg handle, ScrArg name, ScrArg node, ScrArg root) {
        return untilEnded([=](Ended ended) {
            Request request = nodeObject(handle, name, node, root);
            // Put in afterwards, because the asynchronous form shares nodeObject and has nobody to
            // tell.
            request.over = std::move(ended);
            p->createObjectBase(std::move(request));
        });
    });
    binder.bindSA("createNodeObjectAsync",
                  [p, nodeObject](const ScrArg& handle, const ScrArg& name, const ScrArg& node, const ScrArg& root) {
                      p->createObjectBase(nodeObject(handle, name, node, root));
                  });
    // Needs no template and no load, so the node is there when the call returns. It gets no handle
    // either: destroyObject cannot reach it, and it signs itself off through the callback.
    binder.bindSA("createNodeEmpty", [p](const ScrArg& name, const ScrArg& root) {
        Object* node = makeNode(*p, text(name), text(root));
        if (!node) return;
        node->get<PageCommon::ScenarioNode>()->setDestroyCallback([p](Object* gone) {
            // The node may go after the player, hence the question. It is removed by the hash of
            // its name at that time, so it must not be renamed.
            if (p) p->remNode(hashName(gone->name()));
        });
        p->addNode(node);
    });
    binder.bindSA("destroyObject", [p](const ScrArg& handle) { p->destroyObject(id(handle)); });

    // What has a picture of its own counts as made when that is there.
    using Begin = std::function<Stream<Unit>(Object & made)>; // none: it has been reported
    // Chains two loads: the object first, then its picture, begun from created. ended goes to the
    // second load and over is left empty; otherwise a waiting script would go on before the
    // picture is there. failure is kept as a pointer until then, so it has to be a literal.
    const auto withPicture = [p](Request request, const char* failure, Begin begin, Ended ended) {
        request.created = [=, handle = request.handle](Object& made) {
            // The slot is found by the object's handle, and isLoading watches it there.
            keepLoad<Unit>(p->texLoadHandle_[handle], begin(made), failure, {}, ended);
        };
        p->createObjectBase(std::move(request));
    };
    const auto createIcon = [withPicture](const ScrArg& handle, const ScrArg& name, const ScrArg& chara,
                                          const ScrArg& isNamed, const ScrArg& node, Ended ended) {
        // Both values are taken out now, because begin runs after the load, when the arguments it
        // was given by reference are gone.
        const auto begin = [teller = id(chara), isShown = isNamed.Bool()](Object& made) {
            if (auto* icon = made.get<Icon>()) return icon->setup(teller, isShown);
            Error::stop("createCharaIcon iconの取得に失敗");
            return Stream<Unit>::empty();
        };
        withPicture(
            {.handle = id(handle), .templateName = text(name), .node = id(node), .type = AnyObject::ObjType::Icon},
            "アイコンの生成に失敗", begin, std::move(ended));
    };
    binder.bindSAE(
        "createCharaIcon", [createIcon](ScrArg handle, ScrArg name, ScrArg chara, ScrArg isNamed, ScrArg node) {
            return untilEnded([=](Ended ended) { createIcon(handle, name, chara, isNamed, node, std::move(ended)); });
        });
    binder.bindSA("createCharaIconAsync",
                  [createIcon](const ScrArg& handle, const ScrArg& name, const ScrArg& chara, const ScrArg& isNamed,
                               const ScrArg& node) { createIcon(handle, name, chara, isNamed, node, nullptr); });

    const auto createImage = [withPicture](const ScrArg& handle, const ScrArg& name, const ScrArg& image,
                                           const ScrArg& node, float scale, Illust::AdjustType adjust, Ended ended) {
        // Asked before the object is made. An id of 0 is not looked up and goes on to setup as it
        // is.
        if (id(image).value && !Singleton<Scenario_ImageTableAccessor>::Instance()->containsKeyHash(id(image)))
            Error::stop(" 指定したイメージは存在しません。:" + text(image));
        const auto begin = [picture = id(image), scale, adjust](Object& made) {
            if (auto* illust = made.get<Illust>()) return illust->setup(picture, scale, adjust);
            Error::stop("createImage ImageIllustの取得に失敗");
            return Stream<Unit>::empty();
        };
        withPicture(
            {.handle = id(handle), .templateName = text(name), .node = id(node), .type = AnyObject::ObjType::Image},
            "イメージの読み込みに失敗", begin, std::move(ended));
    };
    // The waiting form and the two shorter asynchronous ones use this; the form with six arguments
    // reads a word for it.
    constexpr auto byScale = Illust::AdjustType::Scale;
    binder.bindSAE("createImage", [createImage](ScrArg handle, ScrArg name, ScrArg image, ScrArg node, ScrArg scale) {
        return untilEnded(
            [=](Ended ended) { createImage(handle, name, image, node, scale.F(), byScale, std::move(ended)); });
    });
    // Three forms share this name and differ in their number of arguments. This one, with four,
    // sets the scale to 1.
    binder.bindSA("createImageAsync",
                  [createImage](const ScrArg& handle, const ScrArg& name, const ScrArg& image, const ScrArg& node) {
                      createImage(handle, name, image, node, 1, byScale, nullptr);
                  });
    binder.bindSA("createImageAsync", [createImage](const ScrArg& handle, const ScrArg& name, const ScrArg& image,
                                                    const ScrArg& node, const ScrArg& scale) {
        createImage(handle, name, image, node, scale.F(), byScale, nullptr);
    });
    binder.bindSA("createImageAsync", [createImage](const ScrArg& handle, const ScrArg& name, const ScrArg& image,
                                                    const ScrArg& node, const ScrArg& scale, const ScrArg& adjust) {
        createImage(handle, name, image, node, scale.F(), adjustTypeOf(adjust), nullptr);
    });

    // The text of window names the new node. Where it hangs is decided by its type, so no root is
    // given.
    binder.bindSA("createMessageWindowAsync", [p](const ScrArg& handle, const ScrArg& name, const ScrArg& window) {
        p->createObjectBase({.handle = id(handle),
                             .templateName = text(name),
                             .node = hashName(text(window)),
                             .nodeName = text(window),
                             .type = AnyObject::ObjType::MsgWindow,
                             .created = [p](Object& made) {
                                 auto* created = made.get<MessageWindow>();
                                 // A template without a MessageWindow stays a plain object under
                                 // its handle, without setup and unknown to the layout.
                                 if (!created) return;
                                 p->setupWindow(*created);
                                 // The layout is asked for on arrival, not when the load was
                                 // begun, as it may have changed in between. destroyObject takes
                                 // the window out again.
                                 if (p->Layouter()) p->Layouter()->addMsgWnd(&made);
                             }});
    });
    bindProperties(binder, p);
}

}
