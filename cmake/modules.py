#!/usr/bin/env python3
"""A module includes only modules that stand above it. Prints each line of src/ that looks the other way."""
import pathlib
import re

ABOVE_ALL = ['sdk/core', 'sdk/platform', 'sdk', 'game/foundation', 'game/messages', 'game/connection', 'game/player',
             'game/store', 'game/social', 'game/table', 'game/lobby', 'game/events', 'game', 'engine', 'screens/doors',
             'screens/hud']
TABLES = {'screens/lobby': {'screens/table'}, 'screens/risky': {'screens/table', 'screens/lobby'},
          'screens/tournament': {'screens/table', 'screens/lobby'}, 'screens/tutorial': {'screens/table'}}
LAST = ['screens/menu', 'screens/login', 'standin', 'debug', 'app']


def module_of(path):
    """`screens/hud` for `screens/hud/HudView.h`; `game` for `game/Client.h`."""
    parts = path.split('/')[:-1]
    return next(('/'.join(parts[:n]) for n in (2, 1) if '/'.join(parts[:n]) in ABOVE_ALL + LAST), '/'.join(parts[:2]))


def sees(module, other):
    if module == other or module == 'app':
        return True
    if module in LAST:
        return other not in LAST[LAST.index(module):] and not (module == 'standin' and other.split('/')[0] not in ('sdk', 'game'))
    if other in LAST:
        return False
    if module in ABOVE_ALL:
        return other in ABOVE_ALL[:ABOVE_ALL.index(module)]
    return other in ABOVE_ALL or other in TABLES.get(module, ())


wrong = [f'{path}:{number}: {module_of(str(path)[4:])} does not see {include}'
         for path in sorted(pathlib.Path('src').rglob('*')) if path.suffix in ('.h', '.cpp')
         for number, line in enumerate(path.read_text().splitlines(), 1)
         for include in re.findall(r'^#include "(\w+/[^"]+)"', line)
         if not sees(module_of(str(path)[4:]), module_of(include))]
print('\n'.join(wrong) or 'all modules stand in their order')
raise SystemExit(bool(wrong))
