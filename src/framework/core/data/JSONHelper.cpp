#include "core/data/JSONHelper.h"

#include "engine/log/Log.h"

namespace Tolvar::SDK {

constinit StaticEvent<const std::string&> JSONHelper::OnDamage;

void JSONHelper::ReportDamage(const std::string& damage) {
    Log::Error("The save is damaged. {}", damage);
    OnDamage.Raise(damage);
}

}  // namespace Tolvar::SDK
