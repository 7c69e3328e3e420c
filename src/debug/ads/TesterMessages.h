#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/Timer.h"

#include <QStringList>

// Messages for testers, one after the other. None is dropped, because each event matters to them.
class TesterMessages {
public:
    bool Toast(const QString& text); // true if it is shown at once
    void ShowDialog(const QString& text, bool canBeClosed = true);
    void ShowNextDialog(); // call it after "OK"
    void Show(const QString& text, bool isDialog) { isDialog ? ShowDialog(text) : void(Toast(text)); }

    const QString& ShownToast() const { return _toast; }
    const QString& ShownDialog() const { return _dialog; }
    bool CanBeClosed() const { return _canBeClosed; } // also changes for the dialog that is already open

    Event<> changed;

private:
    void ShowNextToast();

    QStringList _toasts;
    QStringList _dialogs;
    QString _toast;
    QString _dialog;
    bool _canBeClosed = true;
    Timer _end;
};
