/*
 * Registers the fields of the money box's variants, reward stages and task rules under their
 * content names, and works out the name by which a variant is identified.
 */
#include "offers/moneybox/MoneyBoxSettings.h"

#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

void MoneyBoxReward::Describe(TypeBuilder<MoneyBoxReward>& type) {
    type.Field("stageCount", &MoneyBoxReward::stageCount).Field("items", &MoneyBoxReward::items);
}

void MoneyBoxTask::Describe(TypeBuilder<MoneyBoxTask>& type) {
    type.Field("taskId", &MoneyBoxTask::taskId)
        .Field("taskCategory", &MoneyBoxTask::taskCategory)
        .Field("currencyExpression", &MoneyBoxTask::currencyExpression);
}

void MoneyBoxSettings::Describe(TypeBuilder<MoneyBoxSettings>& type) {
    type.Name("Tolvar.SDK.IAP.MoneyBoxSettings")
        .Field("useName", &MoneyBoxSettings::useName)
        .Field("name", &MoneyBoxSettings::name)
        .Field("bundle", &MoneyBoxSettings::bundle)
        .Field("spendingFilter", &MoneyBoxSettings::spendingFilter)
        .Field("oneTimeShow", &MoneyBoxSettings::oneTimeShow)
        .Field("itemId", &MoneyBoxSettings::itemId)
        .Field("initCount", &MoneyBoxSettings::initCount)
        .Field("minCount", &MoneyBoxSettings::minCount)
        .Field("maxCount", &MoneyBoxSettings::maxCount)
        .Field("fillMultiplier", &MoneyBoxSettings::fillMultiplier)
        .Field("refillByItemUpdate", &MoneyBoxSettings::refillByItemUpdate)
        .Field("refillByAdd", &MoneyBoxSettings::refillByAdd)
        .Field("refillByRemove", &MoneyBoxSettings::refillByRemove)
        .Field("rewards", &MoneyBoxSettings::rewards);
}

// Falls back to the bundle id if the name is switched off or blank, so a name of spaces counts as
// none; a name that is used is returned untrimmed. MoneyBox keys its saves and its record of shown
// variants by the result. Changing it in content therefore makes a saved variant unrecognisable,
// and a one-time variant can appear again.
const std::string& MoneyBoxSettings::Name() const { return useName && !Utf8::Trim(name).empty() ? name : bundle; }

}  // namespace Tolvar::SDK
