#pragma once

#include <array>
#include <cstddef>
#include <iostream>
#include <iterator>
#include <random>

#include "framework/serialize.h"

// What a server could say in place of the truth.
class Lies {
 public:
    template <class Things>
    const auto& any(const Things& all) {
        return *std::next(std::begin(all), static_cast<std::ptrdiff_t>(random() % std::size(all)));
    }

    // A message in which something else stands in one place, however deep.
    Value about(Value told) {
        if (!told.size()) return told;
        const auto [field, text] = any(told);
        const Value table = text.kind() == Value::Kind::text ? unserialize(text) : Value();
        told.set(field, table.isTable() ? Value(serialize(spoilt(table))) : spoilt(text));
        return told;
    }

    std::mt19937 random{1};
    // Always this one, counted from 0, or any.
    int always = -1;

 private:
    Value spoilt(const Value& value) {
        // Nothing breaks when a sum of larger ones is wrong, but the sanitizer ends the test.
        static const std::array<Value, 13> edges = {
            9007199254740992., 0,   -1, 1, 1'000'000'000, -1'000'000'000, 99999, 0.5, "", "x", "{{",
            Value::table(),    true};
        if (!value.size() || random() % 8 == 0)
            return always < 0 ? any(edges) : edges[static_cast<std::size_t>(always) % edges.size()];
        Value changed = value;
        const auto& [key, part] = any(value);
        changed.set(key, spoilt(part));
        return changed;
    }
};

// Lies name pictures that nobody has drawn.
class Unheard {
 public:
    ~Unheard() { std::cerr.rdbuf(errors_); }

 private:
    std::streambuf* const errors_ = std::cerr.rdbuf(nullptr);
};
