#pragma once

class QScreen;
struct DeviceInfo;

// Adds what only a program with a window knows: the displays, the drawing, and what brings input and sound.
void DescribeDevice(const QScreen& screen, bool isAudible, DeviceInfo& device);
