#pragma once

#include "debug/console/ConsolePages.h"
#include "debug/console/ConsoleView.h"

// Opens the testers' pages from any screen, by a small sign at the left edge.
class Console {
public:
    explicit Console(const ConsoleGround& ground);
    ~Console();

    static PanelRow SignRow();

private:
    void Open();
    void Close() { _view = nullptr; }
    void Show(int page);

    Client& _client;
    Panels& _panels;
    ConsolePages _pages;
    int _page = 0; // the page that was open last
    std::shared_ptr<PanelView> _sign;
    std::shared_ptr<ConsoleView> _view;
    std::function<QByteArray()> _takeScreenshot;

public:
    Lifetime lifetime;
};
