#pragma once

#include "debug/console/ConsoleView.h"
#include "window/Items.h"

#include <gtest/gtest.h>

// Presses the buttons of the testers' page that is open.
struct PageHand {
    QQuickItem* root;

    ConsoleView* View() const {
        for (ConsoleView* view : FindAll<ConsoleView>(root)) {
            if (view->isVisible())
                return view;
        }
        return nullptr;
    }
    QAbstractItemModel& Rows() const { return *View()->property("rows").value<QAbstractItemModel*>(); }
    QString Text(int row, const char* role) const {
        return Rows().data(Rows().index(row, 0), Rows().roleNames().key(role)).toString();
    }
    int RowOf(const QString& name) const {
        int row = 0;
        while (row < Rows().rowCount() && Text(row, "name") != name)
            ++row;
        return row;
    }
    QStringList Names() const {
        QStringList names;
        for (int row = 0; View() && row < Rows().rowCount(); ++row)
            names += Text(row, "name");
        return names;
    }
    bool Has(const QString& name) const { return RowOf(name) < Rows().rowCount(); }
    QString Value(const QString& name) const { return Text(RowOf(name), "value"); }
    void Press(const QString& name, const QString& value = {}) const { // or set it
        ASSERT_TRUE(View() && Has(name)) << "There is no " << name.toStdString() << " among "
                                         << Names().join(", ").toStdString();
        View()->set(RowOf(name), value);
    }
};
