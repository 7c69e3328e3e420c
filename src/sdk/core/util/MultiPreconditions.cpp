#include "sdk/core/util/MultiPreconditions.h"

namespace {

constexpr uint32_t maxNumberMessages = 16;
constexpr qsizetype maxErrorMessageLength = 8192;

QString Shortened(const QString& message) {
    const QString end = "...";
    return message.size() <= maxErrorMessageLength ? message : message.left(maxErrorMessageLength - end.size()) + end;
}

} // namespace

PreconditionsResult MultiPreconditions::CheckForFailure(const PreconditionsResult& result) {
    if (result || ++_failCount > maxNumberMessages)
        return result;
    if (_failCount > 1)
        _errorMessage += ";\n";
    _errorMessage += Shortened(result.ErrorMessage());
    return result;
}

QString MultiPreconditions::ErrorMessage() const {
    if (_failCount <= maxNumberMessages)
        return _errorMessage;
    return _errorMessage + '\n' + QString::number(_failCount - maxNumberMessages)
           + " additional error messages not included";
}
