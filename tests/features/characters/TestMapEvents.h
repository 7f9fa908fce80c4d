/*
 * Lets tests write map events and their graphs as JSON, spawn them through the assets and let time
 * pass. The constructor passes the records on to TestQuests and writes two graphs for common use:
 * "instant", which has no nodes, and "second", which waits for one second. AddEvent builds a
 * template around the given pages, whose JSON can name a graph by its id.
 */
#pragma once

#include "characters/events/EventsController.h"
#include "characters/events/MapEvent.h"
#include "characters/Types.h"
#include "progression/TestQuests.h"

namespace Tolvar::SDK {

/// A town in which map events and their graphs are written as content.
class TestMapEvents : public TestQuests {
public:
    explicit TestMapEvents(const std::string& records = Records, void (*registerTypes)() = RegisterCharactersTypes)
        : TestQuests(records, registerTypes) {
        WriteGraph("instant", "");
        WriteGraph("second", R"({"type": "WaitSeconds", "seconds": 1})");
    }

    void WriteGraph(const std::string& id, const std::string& nodes, const std::string& external = "") const {
        Write(id + ".json",
              fmt::format(
                  R"({{"type": "FlowGraph", "variables": {{"activator": null}}, "external": [{}], "nodes": [{}]}})",
                  external, nodes));
    }

    /// Creates an event whose guid, key and name are `guid`. `fields` holds further fields, each after a comma.
    MapEvent& AddEvent(const std::string& guid, const std::string& pages, const std::string& fields = "",
                       const std::string& children = "") {
        // A new file for each call, so that events with the same guid don't share a template.
        const std::string id = "event" + std::to_string(++events);
        Write(id + ".json", fmt::format(R"({{"object": {{"name": "{0}", "components": [
            {{"type": "Event", "key": "{0}", "guid": "{0}", "pages": [{1}]{2}}}], "children": [{3}]}}}})",
                                        guid, pages, fields, children));
        return *Assets::Get<Template>(id)->Spawn().Find<MapEvent>();
    }

    static int PageOf(const MapEvent& event) { return event.IndexOf(event.ActivePage()); }
    static VariableSet& Globals() { return EventsController::Blackboard()->Variables(); }
    // 64 steps make a second, and the fraction is cut off: 1.2 seconds are 76 steps.
    void RunFor(double seconds) { Step(static_cast<int>(seconds * 64)); }

private:
    int events = 0;
};

}  // namespace Tolvar::SDK
