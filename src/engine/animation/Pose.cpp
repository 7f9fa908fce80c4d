/*
 * Gathers the values that clips give to an object and its parts, blends them and writes the
 * outcome. Each distinct property gets one channel, which is shared by the clips that animate it
 * and remembers a rest value from the time it was found. For a frame, call Mix for the clips of a
 * layer, EndLayer after each layer and Show at the end, which also returns the channels to rest
 * for the next frame. Clear drops the channels, so that the next Mix binds its clips and takes
 * rest values anew.
 */
#include "engine/animation/Pose.h"

#include <algorithm>

#include "engine/animation/Tweens.h"
#include "engine/math/Rounding.h"
#include "engine/objects/ReusedList.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

namespace {

constexpr float Vec3::* Axes[] = {&Vec3::x, &Vec3::y, &Vec3::z};

/// Reads and replaces the target of a reference field.
class ReferenceTaker final : public FieldContext {
public:
    // One name does for all objects, because Find ignores it and returns `found`. A field can thus
    // be written and read through its usual conversion without a real lookup.
    static constexpr const char* Name = "found";

    std::string NameOf(const Object& object) override {
        found = const_cast<Object*>(&object);
        return Name;
    }
    Object* Find(std::string_view, const Type&) override { return found.Get(); }

    Ref<Object> found;
};

// Returns the scale that the object will have once a running tween has ended, keeping any mirroring.
float RestingScale(const SceneObject& object, float Vec3::* axis) {
    const float now = object.LocalScale().*axis;
    for (Component* component : object.Components()) {
        const auto* tween = Type::Cast<ScaleTween>(component);
        if (tween != nullptr && tween->IsEnabled() && !tween->Stages().empty()) {
            // An object at -0.4 whose tween ends at 1 rests at -1. Taking the present scale would
            // make a passing moment of the tween the base of the blend.
            return std::copysign(tween->Stages().back().*axis, now);
        }
    }
    return now;
}

float ToNumber(const Value& value) {
    return value.GetKind() == Value::Kind::Bool ? (value.To<bool>() ? 1.0f : 0.0f) : value.To<float>();
}

// Converts `number` to the same kind of value as `other`.
Value ToKindOf(const Value& other, float number) {
    const Value::Kind kind = other.GetKind();
    return kind == Value::Kind::Bool                                   ? Value(number >= 0.5f)
           : kind == Value::Kind::Float || kind == Value::Kind::Double ? Value(number)
                                                                       : Value(RoundToInt(number));
}

}  // namespace

// Finding what a clip changes -----------------------------------------------------------------------------------------

std::span<const int> Pose::Bind(SceneObject& player, const AnimationClip& clip) {
    // Returns one channel index per track, in track order, with -1 for a track whose target wasn't
    // found. The lookup is done once per clip, so an object added later stays unbound until Clear.
    // The span points into `boundChannels` and must be used before another clip is bound, which
    // may move the storage.
    const std::vector<AnimationClip::Track>& tracks = clip.Tracks();
    const auto known = std::ranges::find(bindings, &clip, [](const Binding& binding) { return binding.clip.Get(); });
    if (known != bindings.end()) return std::span(boundChannels).subspan(known->first, tracks.size());
    const size_t first = boundChannels.size();
    bindings.push_back({&clip, first});
    for (const AnimationClip::Track& track : tracks) {
        SceneObject* object = FindPart(player, track.object);
        boundChannels.push_back(object != nullptr ? FindChannel(*object, track) : -1);
    }
    return std::span(boundChannels).subspan(first);
}

bool Pose::ChangeTheSame(const Channel& a, const Channel& b) {
    if (a.kind != b.kind || a.owner != b.owner || a.axis != b.axis) return false;
    // An offset identifies a field only within one owner, so the owners are compared first.
    return !a.field || a.field->Offset() == b.field->Offset();
}

// Returns the index of the channel for the track's field, adding it if it is new, or -1 if the
// field can't be resolved. "position.y" splits into "position" and "y", which gives axis 1.
int Pose::FindChannel(SceneObject& object, const AnimationClip::Track& track) {
    const std::string_view name = track.field;
    const size_t point = std::min(name.find('.'), name.size());
    const std::string_view first = name.substr(0, point), rest = name.substr(std::min(point + 1, name.size()));

    Channel channel;
    channel.owner = &object;
    if (first == "position" || first == "rotation" || first == "scale") {
        if (rest.size() != 1 || rest[0] < 'x' || rest[0] > 'z') return -1;
        channel.kind = first == "position" ? Kind::Position : first == "rotation" ? Kind::Rotation : Kind::Scale;
        channel.axis = rest[0] - 'x';
    } else if (first != "active") {
        for (Component* component : object.Components()) {
            const Type& type = component->GetType();
            // A stored type name may itself contain dots.
            const std::string_view owner = name.starts_with(type.Name() + '.') ? type.Name() : type.ShortName();
            // The dot must follow directly, or a type named "Sprite" would claim
            // "SpriteView.color". The first component with a matching type decides, even if it
            // lacks the field.
            if (!name.starts_with(owner) || name.substr(owner.size(), 1) != ".") continue;
            channel.field = type.FindField(name.substr(owner.size() + 1));
            channel.owner = component;
            break;
        }
        if (!channel.field) return -1;
        channel.kind = track.steps.empty() ? Kind::Number : Kind::Reference;
    }

    const auto known =
        std::ranges::find_if(channels, [&](const Channel& other) { return ChangeTheSame(other, channel); });
    if (known != channels.end()) return static_cast<int>(known - channels.begin());
    // All three angles are stored once per object. Reading them back from the quaternion for each
    // axis could yield another set of angles for the same rotation and disturb the axes that no
    // track changes.
    if (channel.kind == Kind::Rotation &&
        std::ranges::find(turned, &object, [](const Turned& turn) { return turn.object.Get(); }) == turned.end()) {
        turned.push_back({&object, object.LocalRotation().ToEuler()});
    }
    TakeRest(channel);
    channels.push_back(std::move(channel));
    return static_cast<int>(channels.size()) - 1;
}

// Writes nothing, so the objects keep their last values, and these usually become the next rest
// values.
void Pose::Clear() {
    channels.clear();
    bindings.clear();
    boundChannels.clear();
    turned.clear();
}

void Pose::Reserve(size_t clips, size_t tracks, size_t values) {
    bindings.reserve(clips);
    boundChannels.reserve(tracks);
    channels.reserve(values);
    turned.reserve(values);
}

void Pose::TakeRest(Channel& channel) {
    if (channel.field) {
        ReferenceTaker taker;
        const Tracked* owner = channel.owner.Get();
        // Writing a reference field makes the taker note its target, while a number field delivers
        // its number in `value`.
        const Value value = channel.field->Kind().Write(channel.field->In(owner), taker);
        if (channel.kind == Kind::Number) channel.rest = ToNumber(value);
        channel.restTarget = taker.found;
    } else {
        const auto& object = static_cast<const SceneObject&>(*channel.owner);
        channel.rest = channel.kind == Kind::Active     ? (object.IsActive() ? 1.0f : 0.0f)
                       : channel.kind == Kind::Position ? object.LocalPosition().*Axes[channel.axis]
                       : channel.kind == Kind::Scale    ? RestingScale(object, Axes[channel.axis])
                                                        : object.LocalRotation().ToEuler().*Axes[channel.axis];
    }
    channel.result = channel.rest;
    channel.target = channel.restTarget;
}

// Mixing --------------------------------------------------------------------------------------------------------------

void Pose::Mix(SceneObject& player, const AnimationClip& clip, float time, float weight) {
    // A clip without weight isn't even bound, so its rest values are taken when it first counts.
    if (weight <= 0) return;
    const std::span<const int> bound = Bind(player, clip);
    for (size_t i = 0; i < bound.size(); ++i) {
        if (bound[i] < 0) continue;
        Channel& channel = channels[static_cast<size_t>(bound[i])];
        const AnimationClip::Track& track = clip.Tracks()[i];
        channel.isUsed = true;
        channel.weight += weight;
        if (channel.kind != Kind::Reference) {
            // Values 4 and 8 with weights 0.75 and 0.25 add up to 5 with a total weight of 1.
            channel.sum += track.curve.At(time) * weight;
        } else if (weight >= channel.targetWeight) {  // references can't be blended
            const auto next = std::ranges::upper_bound(track.steps, time, {}, &std::pair<float, Ref<Object>>::first);
            // Before the first step, the target stays what it was.
            if (next != track.steps.begin()) channel.target = std::prev(next)->second;
            channel.targetWeight = weight;
        }
    }
}

// Fills the weight that the clips left open with the result of the layers below, or with the rest
// value in the first layer. A lone clip with value 8 and weight 0.25 over a rest of 2 gives 2 + 2
// * 0.75 = 3.5. The layer's own weight then blends numbers only, as Mix has already set reference
// targets.
void Pose::EndLayer(float weight) {
    for (Channel& channel : channels) {
        if (channel.weight <= 0) continue;
        const float layer = channel.sum + channel.result * (1 - channel.weight);
        channel.result = Lerp(channel.result, layer, weight);
        // Resetting the target weight lets a weak reference in the next layer replace a strong one
        // from this layer.
        channel.sum = channel.weight = channel.targetWeight = 0;
    }
}

// Showing -------------------------------------------------------------------------------------------------------------

void Pose::Show() {
    // Activation and notifications may play clips on this same pose, so they are done last.
    ReusedList<std::pair<Ref<SceneObject>, bool>> switched;
    for (Channel& channel : channels) {
        // A channel that has dropped out since the last Show is written once more, which returns
        // it to rest. Its owner may have been destroyed in the meantime.
        if ((channel.isUsed || channel.wasUsed) && channel.owner) {
            if (channel.kind == Kind::Active) {
                switched.emplace_back(static_cast<SceneObject*>(channel.owner.Get()), channel.result >= 0.5f);
            } else {
                Put(channel);
            }
        }
        channel.wasUsed = std::exchange(channel.isUsed, false);
        channel.result = channel.rest;
        channel.target = channel.restTarget;
    }
    for (Turned& turn : turned) {
        // Put only notes the angles, so an object with several turned axes gets one rotation here.
        if (!std::exchange(turn.isDue, false)) continue;
        const Quaternion rotation = Quaternion::Euler(turn.degrees);
        if (!(rotation == turn.object->LocalRotation())) turn.object->SetLocalRotation(rotation);
    }
    // The list is taken out before the calls, because OnFilled may lead to another Show that adds
    // to `filled`. The two vectors trade places so that their storage is reused.
    std::vector<Ref<Object>> told = std::exchange(filled, std::exchange(spare, {}));
    for (const Ref<Object>& object : told) {
        if (object) object->OnFilled();
    }
    told.clear();
    spare = std::move(told);
    // The list is local, so it outlasts a Clear caused by one of these calls.
    for (const auto& [object, isActive] : switched) {
        if (object) object->SetActive(isActive);
    }
}

// After a Show the results equal the rest values, so marking the channels as used is enough to
// have those written. A Mix that hasn't been shown yet would be written instead.
void Pose::ShowRest() {
    for (Channel& channel : channels) channel.wasUsed = true;
    Show();
}

void Pose::Put(const Channel& channel) {
    if (channel.kind == Kind::Number || channel.kind == Kind::Reference) return PutField(channel);
    auto& object = static_cast<SceneObject&>(*channel.owner);
    const auto axis = Axes[channel.axis];
    if (channel.kind == Kind::Rotation) {
        // The entry exists, since FindChannel adds one for the object of each rotation channel.
        const auto turn = std::ranges::find(turned, &object, [](const Turned& each) { return each.object.Get(); });
        turn->degrees.*axis = channel.result;
        turn->isDue = true;
        return;
    }
    Vec3 value = channel.kind == Kind::Position ? object.LocalPosition() : object.LocalScale();
    // Only the animated axis is compared and replaced; the others keep what the object has now.
    if (value.*axis == channel.result) return;
    value.*axis = channel.result;
    channel.kind == Kind::Position ? object.SetLocalPosition(value) : object.SetLocalScale(value);
}

void Pose::PutField(const Channel& channel) {
    Tracked* owner = channel.owner.Get();
    void* place = channel.field->In(owner);
    ReferenceTaker taker;
    const Value before = channel.field->Kind().Write(place, taker);
    const bool isNumber = channel.kind == Kind::Number;
    // After Write, `found` is the present target. An unchanged field is skipped, so its owner
    // isn't notified in vain.
    if (isNumber ? ToNumber(before) == channel.result : taker.found == channel.target) return;
    taker.found = channel.target;
    const Value target = channel.target ? Value(ReferenceTaker::Name) : Value();
    channel.field->Kind().Read(place, isNumber ? ToKindOf(before, channel.result) : target, taker);
    // An owner with several changed fields is listed once and hears of them together in Show.
    if (std::ranges::find(filled, channel.owner) == filled.end()) filled.push_back(channel.owner);
}

}  // namespace Engine
