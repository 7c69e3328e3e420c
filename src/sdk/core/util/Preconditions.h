#pragma once

#include "sdk/core/logging/Log.h"

// What the operations of the SDK ask of their callers. A failed check throws nothing: it is logged, and the operation
// does nothing.
//
//     if (!Preconditions::True(!_isDisposed, "disposed"))
//         return;
class Preconditions {
public:
    static bool True(bool statement, const char* message = "") {
        return statement || Fail("Statement is not true.", message);
    }
    static bool False(bool statement, const char* message = "") {
        return !statement || Fail("Statement is not false.", message);
    }
    template <class T> static bool NotNull(const T& object, const char* message = "") {
        return static_cast<bool>(object) || Fail("Object is null when it's supposed to be not null.", message);
    }
    static bool NotNullOrEmpty(const QString& text, const char* message = "") {
        return !text.isEmpty() || Fail("String is null or empty when it's supposed to be not null or empty.", message);
    }

private:
    static bool Fail(const char* what, const char* message) {
        Log<Preconditions>::Error("Precondition Failed! {0} {1}", what, message);
        return false;
    }
};
