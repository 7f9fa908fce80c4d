#pragma once

#include "engine/assets/Template.h"
#include "entities/TestEntities.h"
#include "progression/stages/Tutorial.h"
#include "progression/Types.h"

namespace Tolvar::SDK {

/// A stage that writes "+NAME" and "-NAME" to a journal when it begins and ends. It completes at once unless it waits.
class JournalStage final : public TutorialAction {
public:
    static void Describe(TypeBuilder<JournalStage>& type) {
        type.Name("JournalStage")
            .Base<TutorialAction>()
            .Field("waits", &JournalStage::waits)
            .Field("throws", &JournalStage::throws);
    }

    static inline std::string journal;

private:
    void Begin() override {
        journal += "+" + name();
        if (throws) throw std::runtime_error("broken stage");
        if (!waits) Complete();
    }
    void End() override { journal += "-" + name(); }

    bool waits = false, throws = false;
};

/// A town in which trees of stages run. Trees are written as content, with the stages on child objects.
class TestStages : public TestEntities {
public:
    explicit TestStages(const std::string& records = Records, void (*registerTypes)() = RegisterProgressionTypes)
        : TestEntities(records, registerTypes) {
        Type::Register<JournalStage>();
        JournalStage::journal.clear();
    }

    /// Returns the JSON of a child object with one stage. Its key, object name and custom name are all `name`.
    static std::string Stage(const std::string& type, const std::string& name, const std::string& fields = "",
                             const std::vector<std::string>& nested = {}) {
        return fmt::format(
            R"({{"name": "{1}", "components": [{{"type": "{0}", "key": "{1}", "customName": "{1}"{2}{3}}}], "children": [{4}]}})",
            type, name, fields.empty() ? "" : ", ", fields, fmt::join(nested, ", "));
    }
    static std::string Instant(const std::string& name) { return Stage("JournalStage", name); }
    static std::string Waiting(const std::string& name) { return Stage("JournalStage", name, R"("waits": true)"); }

    /// Creates a tutorial from the given stages without beginning it.
    Tutorial& Lesson(const std::vector<std::string>& stages, const std::string& fields = R"("SavegameKey": "lesson")") {
        const std::string id = "lesson" + std::to_string(++lessons);
        Write(id + ".json",
              fmt::format(
                  R"({{"object": {{"name": "{}", "components": [{{"type": "Tutorial", {}}}], "children": [{}]}}}})", id,
                  fields, fmt::join(stages, ", ")));
        return *Assets::Get<Template>(id)->Spawn().Find<Tutorial>();
    }
    template<class T = TutorialStage>
    static T& Named(const Component& root, const std::string& name) {
        for (const Ref<TutorialStage>& stage : root.GetObject().FindAllBelow<TutorialStage>()) {
            if (stage->name() == name) return dynamic_cast<T&>(*stage);
        }
        throw std::logic_error("There is no stage " + name);
    }
    static std::string TakeJournal() { return std::exchange(JournalStage::journal, {}); }

private:
    int lessons = 0;
};

}  // namespace Tolvar::SDK
