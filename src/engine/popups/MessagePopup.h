#pragma once

#include "engine/navigation/Controller.h"
#include "engine/panels/PanelView.h"
#include "sdk/core/Event.h"

NAMED_ENUM(Answer, Closed, Main, Other)

// What a popup asks. Without a second answer it only tells.
struct Question {
    QString title;
    QString message;
    QString mainAnswer;
    QString otherAnswer;
    QString sealColor = "plum";
};

class MessageView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString title READ Title NOTIFY asked)
    Q_PROPERTY(QString message READ Message NOTIFY asked)
    Q_PROPERTY(QString mainAnswer READ MainAnswer NOTIFY asked)
    Q_PROPERTY(QString otherAnswer READ OtherAnswer NOTIFY asked)
    Q_PROPERTY(QString sealColor READ SealColor NOTIFY asked)

public:
    void Ask(const Question& question);

    QString Title() const { return _question.title; }
    QString Message() const { return _question.message; }
    QString MainAnswer() const { return _question.mainAnswer; }
    QString OtherAnswer() const { return _question.otherAnswer; }
    QString SealColor() const { return _question.sealColor; }

    Q_INVOKABLE void answer(int answer) { answered.Raise(static_cast<Answer>(answer)); }
    Event<Answer> answered;

Q_SIGNALS:
    void asked();

private:
    Question _question;
};

// A question on paper:
//
//     if (co_await MessagePopup::Ask(question) == Answer::Main)
class MessagePopup : public ControllerOf<MessageView> {
public:
    explicit MessagePopup(Question question) : _question(std::move(question)) {}

    QString Name() const override { return "BasicPopup"; }

    static Task<Answer> Ask(Question question); // cancelled if the popup goes without an answer
    static PanelRow Row();

private:
    void Show() override;

    Question _question;
    TaskSource<Answer> _answer;
};
