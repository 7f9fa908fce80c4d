/*
 * Defines the static events through which callers request windows, and builds the elements that
 * make up a dialog. Each Add function creates one element and returns it as the base type; a
 * caller collects these in a list and gives it to ShowDialog, which raises it to the listeners.
 * Drawing is left entirely to them. Apart from the listeners, the state kept between calls is the
 * tutorial host, which ShowTutorial sets and UITutorialNext releases.
 */
#include "gui/windows/GUIController.h"

#include "core/runtime/Delay.h"
#include "engine/drawing/Sprite.h"
#include "items/inventory/Storage.h"

namespace Tolvar::SDK {

// Constant initialisation makes the events ready before any dynamic initialiser runs, so static
// objects in other translation units may subscribe in any order.
constinit StaticEvent<Ref<SceneObject>, const HintData&> GUIController::CallHint;
constinit StaticEvent<> GUIController::CallCloseHint, GUIController::CallFriends, GUIController::CallFBConnect;
constinit StaticEvent<int, GUIController::AdsSticker> GUIController::CallBank;
constinit StaticEvent<const GUIController::StorageUpgradeRequest&> GUIController::OnStorageUpgradeRequested;
constinit StaticEvent<Action<>> GUIController::OnShowConsumingEntitiesRequested;
constinit StaticEvent<GUIController::Target> GUIController::CallShop, GUIController::CallProgressBonusEffect,
    GUIController::OnUITutorialNext;
constinit StaticEvent<GUIController::Target, bool> GUIController::CallProgress;
constinit StaticEvent<GUIController::Target, const GUIController::Timer&> GUIController::CallProgressFull;
constinit StaticEvent<const std::vector<GUIController::Target>&, bool> GUIController::CallProgressForFeed;
constinit StaticEvent<const GUIController::ProgressRequest&> GUIController::CallProgressForFeedCustom;
constinit StaticEvent<const GUIController::TutorialData&> GUIController::OnUITutorialRequest;
constinit StaticEvent<bool> GUIController::OnUITutorialCloseRequest;
constinit StaticEvent<const GUIController::AwaitRequest&> GUIController::CallAwait;
// Dialog, progress and storage upgrade requests hold references to the caller's arguments.
// ShowDialog's default element list, for instance, is a temporary that ends with the call, so a
// listener must copy what it wants to keep.
constinit StaticEvent<const GUIController::DialogRequest&> GUIController::CallDialog;

constinit GUIController::Target GUIController::TutorialHostObject;

void GUIController::ShowTutorial(const TutorialData& data, const Target& host) {
    // Stored before the request is raised, so that listeners can already read the host.
    TutorialHostObject = host;
    OnUITutorialRequest.Raise(data);
}

void GUIController::UITutorialNext() {
    // The host is forgotten first, because a listener may show the next tutorial.
    OnUITutorialNext.Raise(std::exchange(TutorialHostObject, nullptr));
}

namespace {

// The parameters are taken by value because the coroutine can outlive the call that starts it: its
// frame keeps the copies, whereas references could dangle after the first suspension.
Routine<> Run(GUIController::Task task, Action<> onDone) {
    // An empty task counts as finished at once, so onDone still runs.
    if (task) co_await task();
    if (onDone) onDone();
}

}  // namespace

void GUIController::ShowAwaitUI(const Task& task, const Action<>& onDone, const Action<>& onCancel) {
    // A listener takes over the whole request, including running the task. Without one, the task
    // is started below and onCancel goes unused, as there is no window to cancel from.
    if (CallAwait) return CallAwait.Raise({task, onDone, onCancel});
    Delay::Coroutine(Run(task, onDone));
}

// Dialogs -------------------------------------------------------------------------------------------------------------

namespace {

// Fills the element while its concrete type is still known, then returns it as the base type. The
// fill function runs before Make returns, which is why the lambdas below can capture their
// parameters by reference and move from them.
template<class T, class F>
GUIController::Element Make(F fill) {
    auto element = MakeShared<T>();
    fill(*element);
    return element;
}

// T must have the fields of ButtonDefault. Fields that a derived button adds, such as the icon and
// description of ButtonVideo, keep their defaults here.
template<class T>
GUIController::Element MakeButton(std::string text, Action<> action, Shared<Item> item, bool callOnClose) {
    return Make<T>([&](T& button) {
        button.Text = std::move(text);
        button.Action = std::move(action);
        button.Item = std::move(item);
        button.CallOnClose = callOnClose;
    });
}

}  // namespace

GUIController::Element GUIController::AddTitle(std::string text) {
    // TitleWindow is also a TextLabel, so a listener that tells elements apart by base class has
    // to test for the title first.
    return Make<TitleWindow>([&](TitleWindow& title) { title.Text = std::move(text); });
}

GUIController::Element GUIController::AddTextLabel(std::string text) {
    return Make<TextLabel>([&](TextLabel& label) { label.Text = std::move(text); });
}

GUIController::Element GUIController::AddTextInput(std::string text, Action<const std::string&> onChange) {
    return Make<TextInput>([&](TextInput& input) {
        input.Text = std::move(text);
        input.OnChange = std::move(onChange);
    });
}

GUIController::Element GUIController::AddButtonDefault(std::string text, Action<> action, Shared<Item> item,
                                                       bool callOnClose) {
    return MakeButton<ButtonDefault>(std::move(text), std::move(action), std::move(item), callOnClose);
}

GUIController::Element GUIController::AddButtonBlue(std::string text, Action<> action, Shared<Item> item,
                                                    bool callOnClose) {
    return MakeButton<ButtonBlue>(std::move(text), std::move(action), std::move(item), callOnClose);
}

GUIController::Element GUIController::AddButtonRed(std::string text, Action<> action, Shared<Item> item,
                                                   bool callOnClose) {
    return MakeButton<ButtonRed>(std::move(text), std::move(action), std::move(item), callOnClose);
}

GUIController::Element GUIController::AddButtonConfirm(Action<> action, bool callOnClose) {
    // Text and item stay empty, so the look of this button depends wholly on its type.
    return MakeButton<ButtonConfirm>({}, std::move(action), {}, callOnClose);
}

GUIController::Element GUIController::AddVideoButton(std::string actionId, Action<> action, Shared<Item> item) {
    // The ad placement id travels in the Text field. CallOnClose is fixed to false, so closing the
    // dialog doesn't count as having watched the video.
    return MakeButton<ButtonVideo>(std::move(actionId), std::move(action), std::move(item), false);
}

GUIController::Element GUIController::AddVideoButton(Ref<Sprite> icon, std::string description, std::string actionId,
                                                     Action<> action) {
    // Filled directly because MakeButton has no parameters for the icon and description. Item
    // stays null and CallOnClose keeps its default of false.
    return Make<ButtonVideo>([&](ButtonVideo& button) {
        button.Icon = icon;
        button.Description = std::move(description);
        button.Text = std::move(actionId);
        button.Action = std::move(action);
    });
}

GUIController::Element GUIController::AddEntitiesList(std::string title, std::vector<uint16_t> ids) {
    return Make<EntitiesList>([&](EntitiesList& list) {
        list.Title = std::move(title);
        list.EntitiesIDs = std::move(ids);
    });
}

GUIController::Element GUIController::AddItemsList(std::string title, SDK::ItemList items) {
    // Within this class ItemList names the dialog element and hides the inventory list of the same
    // name, hence the SDK qualifier on the parameter.
    return Make<ItemList>([&](ItemList& list) {
        list.Title = std::move(title);
        list.Items = std::move(items);
    });
}

GUIController::Element GUIController::AddItemsListBuy(std::string title, SDK::ItemList items, std::string paymentTag) {
    return Make<ItemList>([&](ItemList& list) {
        list.Title = std::move(title);
        list.Items = std::move(items);
        // These two fields are the only difference from AddItemsList.
        list.IsBuyable = true;
        list.PaymentTag = std::move(paymentTag);
    });
}

GUIController::Element GUIController::AddMob(int id, std::string animation, std::string bubbleText) {
    return Make<Mob>([&](Mob& mob) {
        mob.id = id;
        mob.animation = std::move(animation);
        mob.bubbleText = std::move(bubbleText);
    });
}

GUIController::Element GUIController::AddMobWithButton(int id, std::string animation, std::string bubbleText,
                                                       std::string buttonText, Action<> action) {
    return Make<MobButton>([&](MobButton& mob) {
        mob.id = id;
        mob.animation = std::move(animation);
        mob.bubbleText = std::move(bubbleText);
        mob.buttonText = std::move(buttonText);
        mob.buttonAction = std::move(action);
    });
}

GUIController::Element GUIController::AddProgressbar(double current, double max, Ref<Sprite> icon) {
    return Make<Progressbar>([&](Progressbar& bar) {
        bar.Icon = icon;
        bar.Current = current;
        bar.Max = max;
    });
}

GUIController::Element GUIController::AddStorageProgressbar(double current, double next, Ref<Sprite> icon) {
    return Make<StorageProgressbar>([&](StorageProgressbar& bar) {
        bar.Icon = icon;
        bar.Current = current;
        bar.Max = next;
        // The gain from the upgrade: with current 50 and next 80, Max is 80 and Addition is 30.
        bar.Addition = next - current;
    });
}

GUIController::Element GUIController::AddTimerProgressbar(const Deadline& targetTime, int seconds, Action<> onReached,
                                                          Action<> onSpeedUp, Ref<Sprite> icon) {
    return Make<TimerProgressbar>([&](TimerProgressbar& bar) {
        bar.Icon = icon;
        bar.Max = seconds;
        // Elapsed time: with a total of 60 seconds and 45 left, the bar starts at 15 of 60. The
        // total must not be less than the time left, or Current would be negative. The value is
        // computed once, so TargetTime goes along for later progress.
        bar.Current = seconds - targetTime.SecondsLeft();
        bar.TargetTime = targetTime;
        bar.OnTimerReached = std::move(onReached);
        bar.OnSpeedup = std::move(onSpeedUp);
    });
}

GUIController::Element GUIController::AddSocialCheckBoxes(std::string title, bool fbState, bool instState) {
    return Make<SocialCheckBoxes>([&](SocialCheckBoxes& boxes) {
        boxes.Title = std::move(title);
        boxes.FbState = fbState;
        boxes.InstState = instState;
    });
}

GUIController::Element GUIController::AddSound(std::string soundId) {
    return Make<SoundPart>([&](SoundPart& sound) { sound.SoundId = std::move(soundId); });
}

}  // namespace Tolvar::SDK
