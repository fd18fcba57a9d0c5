#!/usr/bin/env bash
# ./run builds nothing where nothing has changed since the tests.
set -euo pipefail
./run --version | tee /dev/stderr | { ! grep -q Building; }
