#pragma once

#include <map>
#include <vector>

#include "items/stacks/Item.h"

namespace Try {

namespace SDK = Tolvar::SDK;

/// Shares the player's stock among the things that the autoplayer wants, first come first served, and works out what
/// has to be made for the rest, down to the crops.
class Supplies {
public:
    struct Shortage {
        Engine::Ref<SDK::ItemData> item;
        double batches;
    };

    /// Counts what is being made or waits to be collected.
    Supplies();

    /// Sets items aside. Returns whether the player holds them now.
    bool Reserve(const Engine::Ref<SDK::ItemData>& item, double count);
    bool Reserve(const SDK::ItemList& items);
    /// Plans to start the item's recipe `batches` times, whatever the stock is.
    void Add(const Engine::Ref<SDK::ItemData>& item, double batches);
    /// Returns how many the player holds beyond the reserved ones.
    double Spare(int itemId) const;
    SDK::ItemList Reserved() const;
    /// Returns whether the player holds everything that is reserved.
    bool AreHeld() const;
    /// Returns what has to be made, the most urgent first.
    const std::vector<Shortage>& Shortages() const { return shortages; }

    /// Returns whether the item is a currency, is in stock, or has a recipe that is open with all its ingredients.
    static bool CanProvide(const SDK::Item& item);

private:
    std::map<int, double> reserved, coming;
    std::vector<Shortage> shortages;
};

}  // namespace Try
