#include "sdk/core/util/ExceptionText.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <typeinfo>

QString ReadableName(const char* symbol) {
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr),
                                                           &std::free);
    return name ? name.get() : symbol;
}

ExceptionText::ExceptionText(const std::exception_ptr& exception) {
    if (!exception)
        return;
    try {
        std::rethrow_exception(exception);
    } catch (const std::exception& known) {
        Type = ReadableName(typeid(known).name());
        Message = known.what();
    } catch (...) {
        Type = ReadableName(abi::__cxa_current_exception_type()->name());
    }
}

QString ExceptionText::ToString() const { return Message.isEmpty() ? Type : Type + ": " + Message; }
