/*
 * Queues toasts and dialogs separately and raises changed when the shown text or its state may
 * differ. A toast gives way to the next after three seconds, a dialog when ShowNextDialog is
 * called.
 */
#include "debug/ads/TesterMessages.h"

namespace {

constexpr auto toastTime = 3s;

QString TakeFirst(QStringList& texts) { return texts.isEmpty() ? QString() : texts.takeFirst(); }

} // namespace

bool TesterMessages::Toast(const QString& text) {
    _toasts += text;
    // The running timer will reach the new text through ShowNextToast.
    if (!_toast.isEmpty())
        return false;
    ShowNextToast();
    return true;
}

void TesterMessages::ShowNextToast() {
    _toast = TakeFirst(_toasts);
    if (!_toast.isEmpty())
        _end.Start(toastTime, [this] { ShowNextToast(); });
    changed.Raise();
}

void TesterMessages::ShowDialog(const QString& text, bool canBeClosed) {
    _dialogs += text;
    _canBeClosed = canBeClosed;
    if (_dialog.isEmpty() || !canBeClosed)
        ShowNextDialog();
    else
        changed.Raise();
}

void TesterMessages::ShowNextDialog() {
    _dialog = TakeFirst(_dialogs);
    changed.Raise();
}
