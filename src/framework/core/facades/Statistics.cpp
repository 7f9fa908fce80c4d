#include "core/facades/Statistics.h"

#include "engine/log/Log.h"

namespace Tolvar::SDK {

int Statistics::PlayerLevel = 0;
bool Statistics::isFirstWaveLog = false;

void Statistics::SetEvent(const std::string& name, std::initializer_list<StatParameter> parameters) {
    std::string line = "[Statistics] " + name;
    for (const StatParameter& parameter : parameters) line += " " + parameter.Name + "=" + parameter.Value;
    Log::Info("{}", line);
}

void Statistics::SetEventPayment(std::string_view name, const std::string& currency, float price) {
    Log::Info("[Statistics] {} {} {}", name, currency, price);
}

}  // namespace Tolvar::SDK
