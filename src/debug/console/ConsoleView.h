#pragma once

#include "debug/console/DebugPage.h"
#include "engine/kit/RecordList.h"
#include "engine/panels/PanelView.h"
#include "engine/panels/Panels.h"
#include "sdk/core/Timer.h"

struct ShownDebugRow {
    QString Name;
    QString Control;
    QString Value;
    QStringList Choices;
    int32_t Share = 1;
    bool IsEnabled = true;

    bool operator==(const ShownDebugRow&) const = default;
    FIELDS(Name, Control, Value, Choices, Share, IsEnabled)
};

// Shows a page for testers, and beside it the list of all pages if there are several.
class ConsoleView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString title READ Title NOTIFY pageChanged)
    Q_PROPERTY(QStringList pages MEMBER _pages NOTIFY pagesChanged)
    Q_PROPERTY(int page MEMBER _page NOTIFY pageChanged)
    Q_PROPERTY(QAbstractItemModel* rows READ Rows CONSTANT)
    Q_PROPERTY(QString aside MEMBER _aside NOTIFY asideChanged) // title of what must stay in sight beside it
    // For a menu with several levels: buttons on the right, and a way back.
    Q_PROPERTY(QStringList tools MEMBER _tools NOTIFY toolsChanged)
    Q_PROPERTY(QString toast MEMBER _toast NOTIFY told)
    Q_PROPERTY(QString dialog MEMBER _dialog NOTIFY told)
    Q_PROPERTY(bool canCloseDialog MEMBER _canCloseDialog NOTIFY told)

public:
    static PanelRow Row();

    void ShowPages(const QStringList& names) {
        _pages = names;
        Q_EMIT pagesChanged();
    }
    void ShowPage(int number, DebugPage page);
    void ShowTools(const QStringList& names);
    void Tell(const QString& toast, const QString& dialog, bool canCloseDialog);

    Q_INVOKABLE void set(int row, const QString& value); // for a button: presses it

Q_SIGNALS:
    void pagesChanged();
    void pageChanged(); // the new page starts at its top
    void pageWanted(int page);
    void asideChanged();
    void toolsChanged();
    void toolPressed(int tool);
    void backPressed();
    void told();
    void dialogClosed();

private:
    QString Title() const { return _shown.Name; }
    QAbstractItemModel* Rows() { return &_rows; }
    void Read();

    QStringList _pages;
    int _page = 0;
    DebugPage _shown;
    QString _aside;
    QStringList _tools;
    QString _toast;
    QString _dialog;
    bool _canCloseDialog = true;
    RecordList<ShownDebugRow> _rows;
    Timer _reading; // repeats, because values change by themselves
};
