#include "sdk/core/util/CallStack.h"

#include "sdk/core/util/ExceptionText.h"

#include <dlfcn.h>
#include <unwind.h>

#include <vector>

namespace {

_Unwind_Reason_Code AddCaller(_Unwind_Context* context, void* callers) {
    static_cast<std::vector<uintptr_t>*>(callers)->push_back(_Unwind_GetIP(context));
    return _URC_NO_REASON;
}

QString Describe(uintptr_t address) {
    Dl_info info{};
    if (!dladdr(reinterpret_cast<void*>(address), &info))
        return "0x" + QString::number(address, 16);
    if (info.dli_sname)
        return ReadableName(info.dli_sname);
    const uintptr_t place = address - reinterpret_cast<uintptr_t>(info.dli_fbase);
    return QString(info.dli_fname).section('/', -1) + "+0x" + QString::number(place, 16);
}

} // namespace

QString CallStack() {
    std::vector<uintptr_t> callers;
    _Unwind_Backtrace(AddCaller, &callers);
    QString text;
    for (size_t i = 1; i < callers.size(); ++i) // without this function
        text += Describe(callers[i]) + '\n';
    return text;
}
