// What std::visit calls: a function for each kind.
#pragma once

template <class... Casos>
struct Segun : Casos... {
    using Casos::operator()...;
};
template <class... Casos>
Segun(Casos...) -> Segun<Casos...>; // clang needs to be told
