#pragma once

#include <algorithm>
#include <stdexcept>
#include <utility>
#include <vector>

// A map that keeps the order in which its keys were added. Finding a key looks at one after the other, which suits
// the small maps that saves and messages hold.
template <class Key, class Value>
class OrderedMap {
public:
    using key_type = Key;
    using mapped_type = Value;
    using value_type = std::pair<Key, Value>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> list) : items(list) {}

    auto begin() { return items.begin(); }
    auto end() { return items.end(); }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    size_t size() const { return items.size(); }
    bool empty() const { return items.empty(); }
    void clear() { items.clear(); }

    auto find(const Key& key) { return std::ranges::find(items, key, &value_type::first); }
    auto find(const Key& key) const { return std::ranges::find(items, key, &value_type::first); }
    bool contains(const Key& key) const { return find(key) != end(); }

    Value& operator[](const Key& key) {
        auto found = find(key);
        return found != end() ? found->second : items.emplace_back(key, Value()).second;
    }
    const Value& at(const Key& key) const {
        if (auto found = find(key); found != end()) return found->second;
        throw std::out_of_range("OrderedMap::at");
    }

    bool erase(const Key& key) {
        auto found = find(key);
        if (found == end()) return false;
        items.erase(found);
        return true;
    }

    bool operator==(const OrderedMap&) const = default;

private:
    std::vector<value_type> items;
};
