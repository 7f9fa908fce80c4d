/*
 * Chooses the active page of a scripted scene event, runs its graph and reports the end of the
 * run. OnEnable registers the event, and Init restores its saved state before choosing a page,
 * because the conditions may depend on that state. ChangePage hands the page's graph to the flow
 * controller, Activate starts a run, and EventComplete closes it. A page check that comes during a
 * run, or while OnFinished is raised, is only noted and made up for afterwards. DeInit undoes Init
 * when the event is disabled, the profile unloads or the active player changes.
 */
#include "characters/events/MapEvent.h"

#include "characters/events/EventsController.h"
#include "core/data/JSONHelper.h"
#include "engine/graphs/GraphOwner.h"
#include "engine/physics/Shape.h"
#include "player/profile/Player.h"
#include "units/appearance/UnitAppearance.h"
#include "units/walking/Unit.h"
#include "world/camera/GameCamera.h"
#include "world/map/IMapObject.h"
#include "world/map/LayersManager.h"
#include "world/queue/QueueConditionEvent.h"

namespace Tolvar::SDK {

constinit StaticEvent<MapEvent&, EventPage&> MapEvent::OnActivated;
constinit StaticEvent<const MapEvent::RunResult&> MapEvent::OnFinished;
constinit StaticEvent<MapEvent&> MapEvent::OnEnabled, MapEvent::OnDisabled, MapEvent::OnInitialized,
    MapEvent::OnDeinitializing;

void MapEvent::Describe(TypeBuilder<MapEvent>& type) {
    type.Name("Tolvar.SDK.Events.Event")
        .Base<Blackboard>()
        .Field("guid", &MapEvent::guid)
        .Field("pages", &MapEvent::pages)
        .Field("serializeBlackboard", &MapEvent::serializeBlackboard)
        .Operation("Activate", &MapEvent::Activate)
        .Operation("Stop", &MapEvent::Stop)
        .Property("IsActive", &MapEvent::IsActive);
}

// If enabled events share a guid, the one that was enabled first is found.
Ref<MapEvent> MapEvent::FindByGUID(std::string_view wanted) {
    const auto found = std::ranges::find_if(events, [&](const Ref<MapEvent>& event) { return event->guid == wanted; });
    return found != events.end() ? *found : nullptr;
}

bool MapEvent::IsAnyBlocking() {
    return std::ranges::any_of(events, [](const Ref<MapEvent>& event) {
        return event->IsActive() && !event->activatedPage->Has(EventFlags::Parallel);
    });
}

Vec3 MapEvent::Position() const { return GetObject().Position(); }

// Life cycle ----------------------------------------------------------------------------------------------------------

void MapEvent::OnCreate() {
    Blackboard::OnCreate();
    initialDirection = GetObject().Rotation();
    appearances = GetObject().FindAllBelow<IEventAppearance>(Search::All);
    // Init, DeInit and ValidateActivePage use pages without a null test, so empty entries have to
    // go first.
    std::erase(pages, Shared<EventPage>());
    for (const Shared<EventPage>& page : pages) page->Owner = this;

    flowController = &GetObject().FindOrAdd<GraphOwner>();
    flowController->SetBlackboard(this);
    // UpdateGraph advances the graph frame by frame during a run.
    flowController->SetManualUpdate(true);
    MeasureBounds();
    UpdateClickable();
}

// Besides measuring, this collects the parts that UpdateClickable switches on and off, so OnCreate
// calls it first. The bounds start with no size at the event's position, and an event without
// parts or shapes stays that way.
void MapEvent::MeasureBounds() {
    bounds = {Position(), {}};
    for (const Ref<IMapObject>& part : GetObject().FindAllBelow<IMapObject>(Search::All)) {
        mapObjects.emplace_back(dynamic_cast<Component*>(part.Get()));
        bounds = bounds.Including(Engine::Bounds{part->GetObject().Position(), part->GetSize(true)});
    }
    for (const Ref<Shape>& shape : GetObject().FindAllBelow<Shape>(Search::All)) {
        bounds = bounds.Including(shape->WorldBounds());
    }
}

void MapEvent::OnEnable() {
    for (const Ref<IEventAppearance>& appearance : appearances) {
        if (!appearance) continue;
        appearance->Owner = this;
        appearance->Init(*this);
    }
    // Registration comes before Init, which may already start an AutoStart graph whose references
    // look this event up.
    events.emplace_back(this);
    profileSubscriptions.Add<&MapEvent::DeInit>(Player::OnUnload, this);
    profileSubscriptions.Add<&MapEvent::Init>(Player::OnAfterLoaded, this);
    // A visit doesn't unload the own profile. The events show the friend's state until the player comes home.
    profileSubscriptions.Add<&MapEvent::DeInit>(Player::OnActiveChanged, this);
    // An event that is enabled after the profile has loaded has missed OnAfterLoaded and has to
    // start by itself. Should the signal still follow, Init ignores the second call.
    if (Player::Active() && Player::Active()->LoadingPhase() >= Player::LoadPhase::AfterLoad) Init();
    // An AutoStart page may have switched the event off again.
    if (IsActiveAndEnabled()) OnEnabled.Raise(*this);
}

void MapEvent::OnDisable() {
    Stop(false);  // This comes first, because references resolve only to events in the registry.
    for (const Ref<IEventAppearance>& appearance : appearances) {
        if (appearance) appearance->DeInit(*this);
    }
    std::erase(events, Ref(this));
    OnDisabled.Raise(*this);
    // Keep must come before DeInit clears the flag. An event that was never initialized may not
    // have received its saved state, and keeping it would replace that state with the designed
    // one.
    if (isInitialized && EventsController::Active()) EventsController::Active()->Keep(*this);
    DeInit();
    profileSubscriptions.Clear();
}

void MapEvent::Init() {
    if (std::exchange(isInitialized, true)) return;
    // The state has to be in place before the conditions start. ConditionEventComplete, for one,
    // reads its saved result in OnInit.
    if (EventsController::Active()) EventsController::Active()->RestoreOnce(*this);
    for (const Shared<EventPage>& page : pages) {
        if (!page->Conditions()) continue;
        page->Conditions()->Init();
        pageSubscriptions.Add<&MapEvent::ValidateActivePage>(page->Conditions()->OnChanged(), this);
    }
    ValidateActivePage();
    // The page check can start an AutoStart run that disables the event. It is then no longer
    // initialized, and listeners must not bind to it.
    if (isInitialized) OnInitialized.Raise(*this);
}

void MapEvent::DeInit() {
    // The flag falls before Stop, so a run that ends there can't choose a new page and start it.
    if (!std::exchange(isInitialized, false)) return;
    Stop(false);
    OnDeinitializing.Raise(*this);
    pageSubscriptions.Clear();
    for (const Shared<EventPage>& page : pages) {
        if (page->Conditions()) page->Conditions()->DeInit();
    }
    // This comes after OnDeinitializing, so a listener that unsubscribes there, such as
    // ConditionEventPage, doesn't see the change to null.
    ChangePage(nullptr);
}

// Pages ---------------------------------------------------------------------------------------------------------------

int MapEvent::IndexOf(const Ref<EventPage>& page) const {
    const auto found = std::ranges::find(pages, page.Get(), &Shared<EventPage>::Get);
    return found != pages.end() ? static_cast<int>(found - pages.begin()) : -1;
}

MapEvent::ActivationMethod MapEvent::Method() const {
    return activePage ? activePage->Method : ActivationMethod::Manual;
}

void MapEvent::ValidateActivePage() {
    if (!isInitialized || !IsActiveAndEnabled()) return;
    // The page stays put while a run or its completion is in progress. The flag makes
    // EventComplete repeat the check; a check that goes through clears it.
    isActivePageDirty = activatedPage || isCompleting;
    if (isActivePageDirty) return;
    // A page without conditions always qualifies and hides the pages after it. If page 0 fails and
    // page 1 has no conditions, page 1 is chosen even when the conditions of page 2 hold.
    const auto found = std::ranges::find_if(
        pages, [](const Shared<EventPage>& page) { return !page->Conditions() || page->Conditions()->IsTrue(); });
    ChangePage(found != pages.end() ? found->Get() : nullptr);
}

void MapEvent::ChangePage(const Ref<EventPage>& page) {
    if (page == activePage) return;
    activePage = page;
    if (flowController) flowController->SetGraph(page ? page->Graph() : nullptr);
    UpdateClickable();
    OnPageChanged.Raise(page);
    // A listener may have changed the page again during the raise. The nested call has then
    // handled its own AutoStart, and this one must not start a page that it didn't choose.
    if (page == activePage && Method() == ActivationMethod::AutoStart) Activate(&GetObject());
}

void MapEvent::UpdateClickable() {
    const bool isClickable = Method() == ActivationMethod::Tap;
    for (const Ref<Component>& part : mapObjects) {
        if (part) part->SetEnabled(isClickable);
    }
    GetObject().SetLayer(isClickable ? LayersManager::clickableLayer() : SceneObject::DefaultLayer);
}

// Runs ----------------------------------------------------------------------------------------------------------------

bool MapEvent::IsActive() const { return activatedPage && flowController && flowController->IsRunning(); }

// A page with GotFinishNode must end before it can start again; without it, a new run replaces the
// one under way. The isStarting test turns away a nested start from the graph's first steps or
// from an OnActivated listener.
bool MapEvent::CanBeActivated() const {
    if (!Player::IsAtHome()) return false;  // What it changes wouldn't be saved during a visit.
    if (!isInitialized || isStarting || !activePage || !activePage->Graph()) return false;
    return !activatedPage || (IsActive() && !activePage->GotFinishNode());
}

void MapEvent::Activate(Ref<SceneObject> activator) {
    if (!CanBeActivated()) return;
    const Ref<EventPage> page = activePage;
    // An activator at the event's own position gives no direction to look in. This is the case for
    // AutoStart, which passes the event's own object.
    if (activator && !page->Has(EventFlags::Fixed) && activator->Position() != Position()) {
        SetDirection(Quaternion::Look(activator->Position() - Position(), GetObject().UpAxis()));
    }
    if (!page->Has(EventFlags::Parallel)) {
        GameCamera::Block(this, Restrictions::Everything);
        QueueConditionEvent::SetBusy(*this, true);
    }

    flowController->Instance()->ForgetCompletion();  // A run that is replaced isn't reported.
    activatedPage = page;
    flowController->ClearParameters();
    flowController->SetParameter(ActivatorKey, activator);
    // A graph can end inside StartGraph. Until isStarting falls, EventComplete only stores the
    // result, so that OnFinished doesn't overtake OnActivated.
    isStarting = true;
    flowController->StartGraph(Bind<&MapEvent::EventComplete>(this));
    OnActivated.RaiseAndLog(Name(), *this, *page);
    isStarting = false;

    if (earlyResult) {
        // The stored result is emptied before the call, because completing this run can select an
        // AutoStart page and enter Activate again.
        EventComplete(*std::exchange(earlyResult, std::nullopt));
    } else if (!updates.IsRunning()) {
        updates = Start(UpdateGraph());
    }
}

Routine<> MapEvent::UpdateGraph() {
    while (IsActive()) {
        co_await Frame();
        flowController->UpdateGraph();
    }
}

void MapEvent::Stop(bool success) {
    if (IsActive()) flowController->StopGraph(success);
}

void MapEvent::EventComplete(bool success) {
    if (isStarting) {
        earlyResult = success;
        return;
    }
    // Taking the page out first makes a repeated call return below, and it lets an OnFinished
    // listener start the next run.
    const Ref<EventPage> page = std::exchange(activatedPage, {});
    if (!page) return;
    GameCamera::Unblock(this);
    QueueConditionEvent::SetBusy(*this, false);
    if (!page->Has(EventFlags::KeepDirection)) SetDirection(initialDirection);

    // A listener such as ConditionEventComplete can make another page valid. The change waits
    // until the listeners have been told about the finished page.
    isCompleting = true;
    OnFinished.RaiseAndLog(Name(), {*this, *page, success});
    isCompleting = false;
    if (isActivePageDirty) ValidateActivePage();
}

// A unit is turned through its appearance, toward the point one Forward step from it in the wanted
// rotation, and the event's own object isn't rotated. Without such a unit, the object itself takes
// the rotation.
void MapEvent::SetDirection(Quaternion rotation) {
    const Ref<Unit> unit = GetObject().FindBelow<Unit>();
    if (unit && unit->Appearance()) {
        unit->Appearance()->TurnToward(unit->GetObject().Position() + rotation * Forward);
    } else {
        GetObject().SetRotation(rotation);
    }
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> MapEvent::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    if (serializeBlackboard) EventsController::WriteVariables(*this, *saved, "bb");
    for (const Shared<EventPage>& page : pages) {
        // Sections are stored by page guid rather than by index, so reordering the pages doesn't
        // mix up their state.
        if (const Shared<JsonObject> section = page ? page->Serialize() : nullptr) saved->Set(page->GUID(), section);
    }
    return saved->Count() > 0 ? saved : nullptr;
}

void MapEvent::Deserialize(const Shared<JsonObject>& saved) {
    if (serializeBlackboard) {
        // Taken once, before the first load overwrites the variables. A later profile without an
        // entry then gets the designed values and not those of the profile before it.
        if (!defaultState) defaultState = Variables().ToText();
        EventsController::ReadVariables(*this, saved, "bb", *defaultState);
    }
    for (const Shared<EventPage>& page : pages) {
        // Pages without a saved record are called too, so that their conditions can drop the state
        // of an earlier load.
        if (page) page->Deserialize(JSONHelper::GetRecord(saved, page->GUID()));
    }
}

// EventPage -----------------------------------------------------------------------------------------------------------

void EventPage::Describe(TypeBuilder<EventPage>& type) {
    type.Name("Tolvar.SDK.Events.EventPage")
        .Field("guid", &EventPage::guid)
        .Field("Title", &EventPage::Title)
        .Field("Flags", &EventPage::Flags)
        .Field("Method", &EventPage::Method)
        .Field("conditions", &EventPage::conditions)
        .Field("graph", &EventPage::graph)
        .Field("gotFinishNode", &EventPage::gotFinishNode);
}

Shared<JsonObject> EventPage::Serialize() const {
    // The cast gives null both for a page without conditions and for conditions that keep no
    // state.
    const auto* const stateful = dynamic_cast<const ISerializable<>*>(conditions.Get());
    const Shared<JsonObject> state = stateful != nullptr ? stateful->Serialize() : nullptr;
    if (!state) return nullptr;
    const auto saved = MakeShared<JsonObject>();
    saved->Set("cnd", state);
    return saved;
}

void EventPage::Deserialize(const Shared<JsonObject>& saved) {
    if (auto* const stateful = dynamic_cast<ISerializable<>*>(conditions.Get())) {
        stateful->Deserialize(JSONHelper::GetRecord(saved, "cnd"));
    }
}

}  // namespace Tolvar::SDK
