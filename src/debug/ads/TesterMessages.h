#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/Timer.h"

#include <QStringList>

// What testers are told, one after the other. None of it is dropped: here each event counts.
class TesterMessages {
public:
    bool Toast(const QString& text); // whether it is to be seen at once
    void ShowDialog(const QString& text, bool canBeClosed = true);
    void ShowNextDialog(); // when "OK" was pressed
    void Show(const QString& text, bool isDialog) { isDialog ? ShowDialog(text) : void(Toast(text)); }

    const QString& ShownToast() const { return _toast; }
    const QString& ShownDialog() const { return _dialog; }
    bool CanBeClosed() const { return _canBeClosed; } // holds for the one that stands, too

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
