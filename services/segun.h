// What std::visit calls: a function for each kind. Kinds that are treated alike are listed too, `const UnoDe<A, B> auto
// &`: so the compiler asks about a new one.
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
