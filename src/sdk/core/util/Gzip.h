#pragma once

#include <QByteArray>

#include <optional>

QByteArray Gzip(const QByteArray& bytes); // quickly rather than small

// Nothing for bytes that are damaged, or that unpack to more than `mostBytes`.
std::optional<QByteArray> Gunzip(const QByteArray& packed, qsizetype mostBytes = 16 * 1024 * 1024);
