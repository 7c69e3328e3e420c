#pragma once

#include <algorithm>
#include <chrono>
#include <concepts>
#include <cstdint>
#include <limits>

// Sums and products of numbers from outside. What would leave the range of its type stays at the end of it.
struct Saturated {
    template <std::signed_integral T> static constexpr T Sum(T one, T other) {
        T sum = 0;
        return !__builtin_add_overflow(one, other, &sum) ? sum : EndOf<T>(other > 0);
    }
    template <std::signed_integral T> static constexpr T Difference(T one, T other) {
        T difference = 0;
        return !__builtin_sub_overflow(one, other, &difference) ? difference : EndOf<T>(other < 0);
    }
    template <std::signed_integral T> static constexpr T Product(T one, T other) {
        T product = 0;
        return !__builtin_mul_overflow(one, other, &product) ? product : EndOf<T>((one > 0) == (other > 0));
    }
    template <std::signed_integral T> static constexpr T Magnitude(T number) {
        return number < 0 ? Difference<T>(0, number) : number;
    }
    template <std::signed_integral T> static constexpr T Whole(double number) { // without its fraction; 0 for no number
        constexpr double beyond = -static_cast<double>(std::numeric_limits<T>::min());
        if (number >= -beyond && number < beyond)
            return static_cast<T>(number);
        return number == number ? EndOf<T>(number > 0) : 0;
    }
    // Of which a point in time can be made.
    static constexpr std::chrono::seconds Seconds(int64_t seconds) {
        constexpr int64_t century = int64_t(100) * 365 * 86'400;
        return std::chrono::seconds(std::clamp(seconds, -century, century));
    }

private:
    template <class T> static constexpr T EndOf(bool isUpper) {
        return isUpper ? std::numeric_limits<T>::max() : std::numeric_limits<T>::min();
    }
};
