#!/usr/bin/env bash
# ./run builds nothing where nothing has changed since the tests.
set -euo pipefail
said=$(./run --version)
echo "$said"
! grep -q Building <<<"$said"
