// What std::visit calls: a function for each kind. `UnoDe` lists those that are treated alike, where `auto` alone would
// also take a new one.
#pragma once

#include <concepts>

template <class... Casos>
struct Segun : Casos... {
    using Casos::operator()...;
};
template <class... Casos>
Segun(Casos...) -> Segun<Casos...>; // clang needs to be told

template <class T, class... Tipos>
concept UnoDe = (std::same_as<T, Tipos> || ...);
