#!/usr/bin/env bash
# The web pages in a real browser, which ./test leaves out where there is none.
set -euo pipefail
. scripts/prepare.sh
need_packages chromedriver:chromium-driver
dotnet test --project tests/Brelun.Tests -c Release --no-build -- --filter-class '*BrowserTests'
