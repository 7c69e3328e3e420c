#pragma once

#include <QByteArray>

#include <optional>

QByteArray Gzip(const QByteArray& bytes); // quickly rather than small

// Nothing for bytes that are damaged, or that unpack to more than 16 MiB.
std::optional<QByteArray> Gunzip(const QByteArray& packed);
