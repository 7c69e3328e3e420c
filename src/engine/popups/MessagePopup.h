#pragma once

#include "engine/navigation/Controller.h"
#include "engine/popups/Question.h"
#include "sdk/core/Event.h"

class MessageView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString title READ Title NOTIFY asked)
    Q_PROPERTY(QString message READ Message NOTIFY asked)
    Q_PROPERTY(QString mainAnswer READ MainAnswer NOTIFY asked)
    Q_PROPERTY(QString otherAnswer READ OtherAnswer NOTIFY asked)
    Q_PROPERTY(QString otherKind READ OtherKind NOTIFY asked)
    Q_PROPERTY(QString sealColor READ SealColor NOTIFY asked)
    Q_PROPERTY(QString symbol READ Symbol NOTIFY asked)
    Q_PROPERTY(bool canBeClosed READ CanBeClosed NOTIFY asked)

public:
    void Ask(const Question& question);

    QString Title() const { return _question.title; }
    QString Message() const { return _question.message; }
    QString MainAnswer() const { return _question.mainAnswer; }
    QString OtherAnswer() const { return _question.otherAnswer; }
    QString OtherKind() const { return _question.otherKind; }
    QString SealColor() const { return _question.sealColor; }
    QString Symbol() const { return _question.symbol; }
    bool CanBeClosed() const { return _question.canBeClosed; }

    Q_INVOKABLE void answer(int answer) { Q_EMIT answered(static_cast<Answer>(answer)); }

Q_SIGNALS:
    void answered(Answer value);
    void asked();

private:
    Question _question;
};

// A question on paper. A screen asks by `Controller::Ask`, so that the popup closes with it. Without a screen:
//
//     if (co_await MessagePopup::Ask(question) == Answer::Main)
class MessagePopup : public ControllerOf<MessageView> {
public:
    explicit MessagePopup(Question question) : _question(std::move(question)) {}

    PanelName Panel() const override { return PanelName::BasicPopupPanel; }
    Task<Answer> GetAnswer() const { return _answer.GetTask(); } // cancelled if the popup is forced to close

    static Task<Answer> Ask(Question question);
    static Task<Answer> ShowError(const QString& message, bool offersHelp = false);
    static Task<Answer> ShowSuccess(const QString& message);
    static Task<Answer> ShowNews(const QString& message);
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void OnAnswer(Answer answer);
    void OnClosed() override;
    bool OnBack() override;

    Question _question;
    Answer _given = Answer::Closed;
    TaskSource<Answer> _answer;
};
