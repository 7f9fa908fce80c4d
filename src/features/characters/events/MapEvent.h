#pragma once

#include "core/data/ISerializable.h"
#include "core/data/JsonObject.h"
#include "core/Interfaces.h"
#include "core/runtime/Condition.h"
#include "engine/events/Subscriptions.h"
#include "engine/graphs/Graph.h"
namespace Engine {
class GraphOwner;
}

namespace Tolvar::SDK {

class EventPage;
class MapEvent;

/// A part of the scene that belongs to a map event. The event binds it while it is enabled.
class IEventAppearance {
public:
    virtual ~IEventAppearance() = default;

    Ref<MapEvent> Owner;

    virtual void Init(MapEvent& event) = 0;
    virtual void DeInit(MapEvent& event) = 0;
};

/// A scripted object in a scene, such as a character who talks, a chest or a door. Content files call it "Event".
///
/// Its active page is the first one whose conditions hold. That page decides how the event is started and which graph
/// it runs. The event is also the blackboard of its graphs.
class MapEvent final : public Blackboard, public IPositionDefine, public ISizeDefine, public ISerializable<> {
public:
    static void Describe(TypeBuilder<MapEvent>& type);

    /// The graph variable that receives the object that started the event.
    static constexpr const char* ActivatorKey = "activator";

    enum class EventFlags {
        None = 0,
        Fixed = 1,          // The event doesn't turn towards its activator.
        KeepDirection = 2,  // The event doesn't turn back after a run.
        Parallel = 4        // A run leaves the input, the heads-up display and queued calls alone.
    };
    enum class ActivationMethod { Tap, Touch, AutoStart, Manual };

    struct RunResult {
        MapEvent& sender;
        EventPage& page;
        bool success;
    };
    static StaticEvent<MapEvent&, EventPage&> OnActivated;
    /// Raised once at the end of a run, and always after OnActivated.
    static StaticEvent<const RunResult&> OnFinished;
    static StaticEvent<MapEvent&> OnEnabled, OnDisabled, OnInitialized, OnDeinitializing;
    /// Raised with the new active page, which may be null.
    Event<Ref<EventPage>> OnPageChanged;

    /// Returns the enabled events in order of enabling.
    static const std::vector<Ref<MapEvent>>& Events() { return events; }
    /// Finds an enabled event.
    static Ref<MapEvent> FindByGUID(std::string_view wanted);
    /// Returns whether any event runs a page that isn't Parallel.
    static bool IsAnyBlocking();

    const std::string& GUID() const { return guid; }
    const std::vector<Shared<EventPage>>& Pages() const { return pages; }
    const Ref<EventPage>& ActivePage() const { return activePage; }
    /// Returns the position of `page` in Pages, or -1.
    int IndexOf(const Ref<EventPage>& page) const;
    /// Returns the active page's method, or Manual if no page is active.
    ActivationMethod Method() const;
    const Ref<GraphOwner>& FlowController() const { return flowController; }
    const std::vector<Ref<IEventAppearance>>& Appearances() const { return appearances; }
    const Engine::Bounds& Bounds() const { return bounds; }
    Vec3 Size() const override { return bounds.size; }
    Vec3 Position() const override;
    bool IsInitialized() const { return isInitialized; }

    /// Returns whether a run is under way.
    bool IsActive() const;
    bool CanBeActivated() const;
    /// Runs the active page's graph. `activator` may be null.
    void Activate(Ref<SceneObject> activator);
    void Stop(bool success);

    /// Returns null if there is nothing to save.
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Init();
    void DeInit();
    void MeasureBounds();
    void UpdateClickable();
    void ValidateActivePage();
    void ChangePage(const Ref<EventPage>& page);
    Routine<> UpdateGraph();
    void EventComplete(bool success);
    void SetDirection(Quaternion rotation);

    static inline std::vector<Ref<MapEvent>> events;

    std::string guid;
    std::vector<Shared<EventPage>> pages;
    bool serializeBlackboard = false;

    Ref<EventPage> activePage, activatedPage;
    Ref<GraphOwner> flowController;
    std::vector<Ref<IEventAppearance>> appearances;
    std::vector<Ref<Component>> mapObjects;
    Engine::Bounds bounds;
    Quaternion initialDirection;
    std::optional<std::string> defaultState;  // the variables as designed
    bool isInitialized = false, isActivePageDirty = false, isStarting = false, isCompleting = false;
    std::optional<bool> earlyResult;  // that of a graph that ended while it was being started
    RoutineRef<> updates;
    Subscriptions profileSubscriptions, pageSubscriptions;
};

/// One state of a map event.
class EventPage final : public Counted, public ISerializable<> {
public:
    static void Describe(TypeBuilder<EventPage>& type);

    Ref<MapEvent> Owner;
    /// A label for designers.
    std::string Title;
    MapEvent::EventFlags Flags = MapEvent::EventFlags::Fixed;
    MapEvent::ActivationMethod Method = MapEvent::ActivationMethod::Tap;

    const std::string& GUID() const { return guid; }
    const Shared<ICondition>& Conditions() const { return conditions; }
    const Ref<Engine::Graph>& Graph() const { return graph; }
    /// If this is false, the page can be started again while it runs.
    bool GotFinishNode() const { return gotFinishNode; }
    bool Has(MapEvent::EventFlags flag) const { return (static_cast<int>(Flags) & static_cast<int>(flag)) != 0; }

    /// Returns null if the conditions have nothing to save.
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    std::string guid;
    Shared<ICondition> conditions;
    Ref<Engine::Graph> graph;
    bool gotFinishNode = false;
};

/// Tests one bit of a page mask. The bit's number is taken modulo 32, so -1 is the highest bit.
inline bool HasPageBit(int mask, int bit) { return (static_cast<uint32_t>(mask) >> (bit & 31) & 1) != 0; }

}  // namespace Tolvar::SDK
