#include "sdk/core/util/Result.h"

ErrorInfo::ErrorInfo(QString error, const QString& message, const ExceptionText& exception, const ErrorInfo* inner)
    : _error(std::move(error)),
      _message(message),
      _exception(exception.ToString()),
      _inner(inner ? std::make_shared<ErrorInfo>(*inner) : nullptr) {
    for (const QString& next : {_error, inner ? inner->Message() : QString(), exception.Message}) {
        if (_message.isEmpty())
            _message = next;
    }
}

QString ErrorInfo::ToString() const {
    const QString text = "Error=" + _error + ", Message=" + _message;
    if (!_exception.isEmpty())
        return text + ", Exception=" + _exception;
    return text + '.' + (_inner ? "  Inner Error: \n" + _inner->ToString() : QString());
}
