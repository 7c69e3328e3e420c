#pragma once

#include <QByteArray>

QByteArray Gzip(const QByteArray& bytes); // quickly rather than small
