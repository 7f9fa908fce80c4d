/*
 * Runs calls configured in content and converts them to and from that content. Read and Run both
 * look the operation up by name on the target; Read reports an unknown name, while Run skips the
 * call. The plain fields are left to a struct kind built from Describe, and DesignerCallKind adds
 * the step between an object argument and its name.
 */
#include "engine/types/DesignerEvent.h"

#include "engine/log/Log.h"
#include "engine/types/Type.h"
#include "engine/values/ValueMap.h"

namespace Engine {

namespace {

constexpr StructKind Plain{&Type::Of<DesignerCall>};

}  // namespace

void DesignerCall::Describe(TypeBuilder<DesignerCall>& type) {
    type.Field("target", &DesignerCall::target)
        .Field("operation", &DesignerCall::operation)
        .Field("argument", &DesignerCall::argument);
}

void DesignerCall::Run(const Value& value) const {
    const BoundOperation found = BoundOperation::Find(target.Get(), operation);
    if (!found) return;
    Guard(found.owner, [&] { found.Call(argument.IsNone() ? value : argument); });
}

void DesignerEvent::Raise(const Value& value) const {
    // Reads the size anew for each call, so calls that an operation appends are run as well.
    for (size_t i = 0; i < size(); ++i) (*this)[i].Run(value);
}

void DesignerCallKind::Read(void* field, const Value& value, FieldContext& context) const {
    Plain.Read(field, value, context);
    auto& call = *static_cast<DesignerCall*>(field);
    if (!call.target) return;
    const BoundOperation found = BoundOperation::Find(call.target.Get(), call.operation);
    if (!found) {
        const FieldContext::Step step(context, "operation");
        return context.Expect(fmt::format("an operation of {}", call.target->ToString()));
    }
    // Only an operation that takes an object needs its argument resolved; other arguments stay as
    // they were read.
    if (found.operation->takesObject == nullptr || call.argument.IsNone()) return;
    const Type& wanted = Type::OfClass(*found.operation->takesObject);
    // Content can only name the object, so the name is looked up among objects of the wanted class
    // and then replaced by a reference.
    const Ref<Object> argument = context.Find(call.argument.Text(), wanted);
    if (!argument) {
        const FieldContext::Step step(context, "argument");
        context.Expect(fmt::format("a {}", wanted.ShortName()));
    }
    call.argument = argument;
}

Value DesignerCallKind::Write(const void* field, FieldContext& context) const {
    const Value stored = Plain.Write(field, context);
    // Puts the object's name in place of the reference, the form in which Read expects it.
    if (const auto* object = dynamic_cast<Object*>(static_cast<const DesignerCall*>(field)->argument.Target())) {
        stored.Map()->Set("argument", context.NameOf(*object));
    }
    return stored;
}

void DesignerCallKind::Copy(void* to, const void* from, Copier& copier) const { Plain.Copy(to, from, copier); }

}  // namespace Engine
