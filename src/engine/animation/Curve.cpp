/*
 * Evaluates keyframes as cubic pieces and converts curves to and from the lists of content files.
 * A slope of NaN stands for a straight end throughout: At replaces it by the slope of the line
 * between the keys, and the conversions map it to an empty value.
 */
#include "engine/animation/Curve.h"

#include <algorithm>
#include <cmath>

#include "engine/values/ValueList.h"

namespace Engine {

float Curve::At(float time) const {
    // Finds the first key later than `time`, so that the last of several keys with equal times
    // counts from that very time on. It also keeps `length` above 0, as the key before is not
    // later than `time`.
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (keys.empty()) return 0;
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;

    const Key &from = *std::prev(next), &to = *next;
    const float length = to.time - from.time, way = to.value - from.value;
    const float t = (time - from.time) / length;
    // From (0, 0) to (2, 10), time 0.5 gives t = 0.25 and, with straight ends, 2.5, because both
    // corrections vanish. With both slopes 0 the result is 2.5 - 0.9375 = 1.5625.
    const float start = std::isnan(from.slopeAfter) ? way : from.slopeAfter * length;
    const float end = std::isnan(to.slopeBefore) ? way : to.slopeBefore * length;
    // Linear interpolation plus a correction for the slopes at both ends.
    return from.value + way * t + t * (1 - t) * ((start - way) * (1 - t) - (end - way) * t);
}

Value ToValue(const Curve& curve) {
    const auto list = MakeShared<ValueList>();
    for (const Curve::Key& key : curve.Keys()) {
        const auto numbers = MakeShared<ValueList>();
        numbers->assign({key.time, key.value});
        // If either slope is set, both places are written, since FromValue accepts only 2 or 4
        // entries.
        if (!std::isnan(key.slopeBefore) || !std::isnan(key.slopeAfter)) {
            for (const float slope : {key.slopeBefore, key.slopeAfter}) {
                numbers->push_back(std::isnan(slope) ? Value() : Value(slope));
            }
        }
        list->push_back(numbers);
    }
    return list;
}

// Returns null on success, otherwise a text that describes the expected form. The keys are
// gathered apart from `curve`, so a bad value leaves it unchanged.
const char* FromValue(Curve& curve, const Value& value) {
    constexpr const char* Expected = "a number, or a list of [time, value] in order of time";
    if (value.IsNumber()) {
        curve = Curve({{0, value.To<float>()}});
        return nullptr;
    }
    if (value.List() == nullptr) return Expected;
    std::vector<Curve::Key> keys;
    for (const Value& item : *value.List()) {
        const ValueList* numbers = item.List();
        if (numbers == nullptr || (numbers->size() != 2 && numbers->size() != 4)) return Expected;
        Curve::Key key;
        float* const parts[] = {&key.time, &key.value, &key.slopeBefore, &key.slopeAfter};
        for (size_t i = 0; i < numbers->size(); ++i) {
            const Value& number = (*numbers)[i];
            if (i >= 2 && number.IsNone()) continue;
            if (!number.IsNumber()) return Expected;
            *parts[i] = number.To<float>();
        }
        // Equal times pass, because they make a step.
        if (!keys.empty() && key.time < keys.back().time) return Expected;
        keys.push_back(key);
    }
    curve = Curve(std::move(keys));
    return nullptr;
}

}  // namespace Engine
