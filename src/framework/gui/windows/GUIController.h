#pragma once

#include "core/runtime/Deadline.h"
#include "engine/routines/Routine.h"
#include "gui/windows/HintData.h"
#include "gui/windows/WindowBase.h"

namespace Tolvar::SDK {

class Storage;

/// Requests windows through events, so that callers don't depend on the window classes. A request with no listener is
/// ignored.
class GUIController {
public:
    /// The subject of a request, such as an entity, view, job queue or record. Only the listener checks its type.
    using Target = Ref<Tracked>;

    // Hints and pages ------------------------------------------------------------------------------------------------

    static StaticEvent<Ref<SceneObject>, const HintData&> CallHint;
    static StaticEvent<> CallCloseHint;
    static void ShowHint(const Ref<SceneObject>& target, const HintData& data) { CallHint.Raise(target, data); }
    static void CloseHint() { CallCloseHint.Raise(); }

    /// Whether the bank's entries carry the sticker that is shown after an advert.
    enum class AdsSticker { Hidden, Shown };
    /// Requests the bank, opened at the page of the given item id.
    static StaticEvent<int, AdsSticker> CallBank;
    static void ShowBank(int id, AdsSticker sticker = AdsSticker::Hidden) { CallBank.Raise(id, sticker); }

    static StaticEvent<Target> CallShop;
    static void ShowShop(const Target& data = {}) { CallShop.Raise(data); }

    static StaticEvent<> CallFriends, CallFBConnect;
    static void ShowFriends() { CallFriends.Raise(); }
    static void ShowFBConnect() { CallFBConnect.Raise(); }

    // Storages -------------------------------------------------------------------------------------------------------

    using ExtendStorage = Action<Storage&, Ref<SceneObject>>;
    struct StorageUpgradeRequest {
        Storage& storage;
        const ItemList& forAdvert;  // the items offered for watching an ad
        Ref<SceneObject> object;    // the storage's scene object
        ExtendStorage extend;       // upgrades the storage
    };
    static StaticEvent<const StorageUpgradeRequest&> OnStorageUpgradeRequested;
    static void StorageUpgradeRequested(Storage& storage, const ItemList& forAdvert, const Ref<SceneObject>& object,
                                        const ExtendStorage& extend) {
        OnStorageUpgradeRequested.Raise({storage, forAdvert, object, extend});
    }

    static StaticEvent<Action<>> OnShowConsumingEntitiesRequested;
    static void ShowConsumingEntities(const Action<>& accept) { OnShowConsumingEntitiesRequested.Raise(accept); }

    // Progress -------------------------------------------------------------------------------------------------------

    /// A countdown that can be sped up.
    struct Timer {
        Deadline finishTime;
        int seconds;  // total duration
        std::string name;
        Action<> speedUp;
        Action<double()> price = {};
        /// Shortens the countdown on a tap and returns the new finish time.
        Action<Deadline()> tapSpeedUp = {};
    };

    struct ProgressRequest {
        const std::vector<Target>& jobs;
        WindowSettings settings;
        bool autoMainTarget;  // show the job that ends first instead of the first in the list
    };

    static StaticEvent<Target, bool> CallProgress;
    static StaticEvent<Target, const Timer&> CallProgressFull;
    static StaticEvent<const std::vector<Target>&, bool> CallProgressForFeed;
    static StaticEvent<const ProgressRequest&> CallProgressForFeedCustom;
    static StaticEvent<Target> CallProgressBonusEffect;

    static void ShowProgress(const Target& entity, bool autoMainTarget) { CallProgress.Raise(entity, autoMainTarget); }
    static void ShowProgress(const Target& entity, const Timer& timer) { CallProgressFull.Raise(entity, timer); }
    static void ShowProgress(const std::vector<Target>& jobs, bool autoMainTarget) {
        CallProgressForFeed.Raise(jobs, autoMainTarget);
    }
    static void ShowProgress(const std::vector<Target>& jobs, WindowSettings settings, bool autoMainTarget) {
        CallProgressForFeedCustom.Raise({jobs, settings, autoMainTarget});
    }
    static void ShowProgressBonusEffect(const Target& entity) { CallProgressBonusEffect.Raise(entity); }

    // Tutorials ------------------------------------------------------------------------------------------------------

    using TutorialData = std::vector<Shared<Counted>>;
    /// The object that requested the current tutorial display.
    static Target TutorialHostObject;
    static StaticEvent<const TutorialData&> OnUITutorialRequest;
    static StaticEvent<bool> OnUITutorialCloseRequest;
    static StaticEvent<Target> OnUITutorialNext;

    static void ShowTutorial(const TutorialData& data, const Target& host);
    static void CloseTutorial() { OnUITutorialCloseRequest.Raise(true); }
    static void UITutorialNext();

    // Waiting --------------------------------------------------------------------------------------------------------

    using Task = Action<Routine<>()>;
    struct AwaitRequest {
        Task task;
        Action<> onDone, onCancel;
    };
    static StaticEvent<const AwaitRequest&> CallAwait;
    /// Runs `task` behind a waiting window. The task also runs if there is no such window; a failure ends the wait.
    static void ShowAwaitUI(const Task& task, const Action<>& onDone, const Action<>& onCancel = {});

    // Dialogs: a list of elements, from top to bottom. ----------------------------------------------------------------

    struct DialogElement : Counted {};
    using Element = Shared<DialogElement>;
    using Elements = std::vector<Element>;

    struct DialogRequest {
        const Elements& elements;
        const std::string& title;
        Action<> onCancel;
        Action<> onRefresh;  // called when the player's items change while the dialog is open
    };
    static StaticEvent<const DialogRequest&> CallDialog;
    /// Shows a dialog. An empty `elements` list closes the current one.
    static void ShowDialog(const std::string& title, const Elements& elements = {}, const Action<>& onCancel = {},
                           const Action<>& onRefresh = {}) {
        CallDialog.Raise({elements, title, onCancel, onRefresh});
    }

    struct BackgroundDefault : DialogElement {};
    struct BackgroundAlt final : BackgroundDefault {};

    struct ButtonDefault : DialogElement {
        std::string Text;
        Engine::Action<> Action;
        Shared<SDK::Item> Item;    // shown on the button
        bool CallOnClose = false;  // also run the action when the dialog is closed
    };
    struct ButtonBlue final : ButtonDefault {};
    struct ButtonRed final : ButtonDefault {};
    struct ButtonConfirm final : ButtonDefault {};
    /// A button for watching an ad. Its text is the ad placement id.
    struct ButtonVideo final : ButtonDefault {
        Ref<Sprite> Icon;
        std::string Description;
    };

    struct EntitiesList final : DialogElement {
        std::vector<uint16_t> EntitiesIDs;
        std::string Title;
    };
    struct ItemList final : DialogElement {
        SDK::ItemList Items;
        std::string Title;
        bool IsBuyable = false;
        std::string PaymentTag;
    };
    /// A character with a speech bubble.
    struct Mob : DialogElement {
        std::string bubbleText;
        int id = -1;
        std::string animation;
    };
    struct MobButton final : Mob {
        std::string buttonText;
        Action<> buttonAction;
    };
    struct Progressbar : DialogElement {
        Ref<Sprite> Icon;
        double Current = 0, Max = 0;
    };
    struct StorageProgressbar final : Progressbar {
        double Addition = 0;
    };
    struct TimerProgressbar final : Progressbar {
        Action<> OnSpeedup, OnTimerReached;
        Deadline TargetTime;
    };
    struct SocialCheckBoxes final : DialogElement {
        std::string Title;
        bool FbState = false, InstState = false;
    };
    struct SoundPart final : DialogElement {
        std::string SoundId;
    };
    struct TextInput final : DialogElement {
        std::string Text;
        Action<const std::string&> OnChange;
    };
    struct TextLabel : DialogElement {
        std::string Text;
    };
    struct TitleWindow final : TextLabel {};

    static Element AddTitle(std::string text);
    static Element AddTextLabel(std::string text);
    static Element AddTextInput(std::string text, Action<const std::string&> onChange);
    static Element AddBackgroundDefault() { return MakeShared<BackgroundDefault>(); }
    static Element AddBackgroundAlt() { return MakeShared<BackgroundAlt>(); }
    static Element AddButtonDefault(std::string text, Action<> action, Shared<Item> item = {},
                                    bool callOnClose = false);
    static Element AddButtonBlue(std::string text, Action<> action, Shared<Item> item = {}, bool callOnClose = false);
    static Element AddButtonRed(std::string text, Action<> action, Shared<Item> item = {}, bool callOnClose = false);
    static Element AddButtonConfirm(Action<> action, bool callOnClose = false);
    static Element AddVideoButton(std::string actionId, Action<> action, Shared<Item> item);
    static Element AddVideoButton(Ref<Sprite> icon, std::string description, std::string actionId, Action<> action);
    static Element AddEntitiesList(std::string title, std::vector<uint16_t> ids);
    static Element AddItemsList(std::string title, SDK::ItemList items);
    static Element AddItemsListBuy(std::string title, SDK::ItemList items, std::string paymentTag);
    static Element AddMob(std::string bubbleText) { return AddMob(-1, {}, std::move(bubbleText)); }
    static Element AddMob(int id, std::string animation, std::string bubbleText);
    static Element AddMobWithButton(std::string bubbleText, std::string buttonText, Action<> action) {
        return AddMobWithButton(-1, {}, std::move(bubbleText), std::move(buttonText), std::move(action));
    }
    static Element AddMobWithButton(int id, std::string animation, std::string bubbleText, std::string buttonText,
                                    Action<> action);
    static Element AddProgressbar(double current, double max, Ref<Sprite> icon);
    static Element AddStorageProgressbar(double current, double next, Ref<Sprite> icon);
    static Element AddTimerProgressbar(const Deadline& targetTime, int seconds, Action<> onReached, Action<> onSpeedUp,
                                       Ref<Sprite> icon);
    static Element AddSocialCheckBoxes(std::string title, bool fbState, bool instState);
    static Element AddSound(std::string soundId);
};

}  // namespace Tolvar::SDK
