#!/usr/bin/env python3
"""Prints the sanitizers' reports that it reads, with a function and a line for each address:

    build/check/tests/screen_tests --gtest_filter=Stage* 2>&1 | python3 cmake/reports.py

The sanitizers could do so themselves. But then they also look up each leak of Qt that is forgiven, and every test of a
screen takes some seconds more.
"""
import collections
import re
import subprocess
import sys

REPORT = re.compile(r'^[^\n]*(?:ERROR: \w+Sanitizer|runtime error):.*?^SUMMARY:[^\n]*', re.DOTALL | re.MULTILINE)
ADDRESS = re.compile(r'0x\w+ +\((/[^()]+)\+(0x\w+)\).*')

sys.stdin.reconfigure(errors='replace')
reports = REPORT.findall(sys.stdin.read())
addresses = collections.defaultdict(set)
for file, address in ADDRESS.findall('\n'.join(reports)):
    addresses[file].add(address)
names = {}
for file, its in addresses.items():
    answer = subprocess.run(['addr2line', '-Cfipa', '-e', file, *its], capture_output=True, text=True).stdout
    for address, name in re.findall(r'^(0x\w+): (.*(?:\n (?!0x).*)*)', answer, re.MULTILINE):
        names[file, int(address, 16)] = name
for report in reports:
    print(ADDRESS.sub(lambda match: names.get((match[1], int(match[2], 16)), match[0]), report), end='\n\n')
