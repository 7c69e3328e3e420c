#!/usr/bin/env python3
"""A room includes only rooms that stand above it. Prints each line of src/ that looks the other way."""
import pathlib
import re

ABOVE_ALL = ['sdk/core', 'sdk/platform', 'sdk', 'game/foundation', 'game/messages', 'game/connection', 'game/player',
             'game/store', 'game/social', 'game/table', 'game/lobby', 'game/events', 'game', 'engine', 'screens/doors',
             'screens/hud']
TABLES = {'screens/lobby': {'screens/table'}, 'screens/risky': {'screens/table', 'screens/lobby'},
          'screens/tournament': {'screens/table', 'screens/lobby'}, 'screens/tutorial': {'screens/table'}}
LAST = ['screens/menu', 'screens/login', 'standin', 'debug', 'app']


def room_of(path):
    """`screens/hud` for `screens/hud/HudView.h`; `game` for `game/Client.h`."""
    parts = path.split('/')[:-1]
    return next(('/'.join(parts[:n]) for n in (2, 1) if '/'.join(parts[:n]) in ABOVE_ALL + LAST), '/'.join(parts[:2]))


def sees(room, other):
    if room == other or room == 'app':
        return True
    if room in LAST:
        return other not in LAST[LAST.index(room):] and not (room == 'standin' and other.split('/')[0] not in ('sdk', 'game'))
    if other in LAST:
        return False
    if room in ABOVE_ALL:
        return other in ABOVE_ALL[:ABOVE_ALL.index(room)]
    return other in ABOVE_ALL or other in TABLES.get(room, ())


wrong = [f'{path}:{number}: {room_of(str(path)[4:])} does not see {include}'
         for path in sorted(pathlib.Path('src').rglob('*')) if path.suffix in ('.h', '.cpp')
         for number, line in enumerate(path.read_text().splitlines(), 1)
         for include in re.findall(r'^#include "(\w+/[^"]+)"', line)
         if not sees(room_of(str(path)[4:]), room_of(include))]
print('\n'.join(wrong) or 'all rooms stand in their order')
raise SystemExit(bool(wrong))
