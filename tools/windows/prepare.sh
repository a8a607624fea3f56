# Sourced after tools/prepare.sh: builds for Windows, on Linux.

windows_packages=(g++-mingw-w64-x86-64-posix libz-mingw-w64-dev dpkg-dev icoutils)

# build_for_windows TARGETS...
build_for_windows() {
  install_missing "${packages[@]}" "${windows_packages[@]}"
  # The libraries that are linked in are built again when what they were made from has changed.
  local libraries=$PWD/build/libraries stamp
  stamp=$(cat tools/windows/toolchain.cmake tools/windows/libraries/* && dpkg-query -W "${packages[@]}" "${windows_packages[@]}")
  if [ "$stamp" != "$(cat "$libraries/stamp" 2>/dev/null)" ]; then
    echo "Building the libraries for Windows, which takes some minutes" >&2
    tools/windows/libraries/build "$libraries" >"$libraries.log" 2>&1 || { tail -n 40 "$libraries.log" >&2; fail "The libraries could not be built."; }
    echo "$stamp" >"$libraries/stamp"
  fi
  build build/windows "$@" -- --toolchain tools/windows/toolchain.cmake -DLIBRARIES="$libraries" \
    -DCMAKE_CROSSCOMPILING_EMULATOR=wine
}

# test_for_windows WORD TARGETS...: builds these test programs, and runs the tests that match the word under Wine.
test_for_windows() {
  local word=$1
  shift
  install_missing wine wine64 xvfb xauth
  build_for_windows "$@"
  export WINEPREFIX=$PWD/build/wine WINEDEBUG=-all WINEDLLOVERRIDES="mscoree,mshtml="  # it asks for no extensions
  # Where the system may put memory anywhere, one start of a program in some thousands finds its place taken, and fails.
  local in_order=(setarch --addr-no-randomize)
  "${in_order[@]}" true 2>/dev/null || in_order=()
  # Windows runs all the time, with a display: else each test would start one, and the first would have to stay for the others.
  # Its server comes first: one that wineboot starts ends with whoever was its last user, while others are coming.
  xvfb-run -a -s "-screen 0 1600x900x24" "${in_order[@]}" bash -c '
    wineserver --persistent >/dev/null 2>&1
    trap "wineserver --kill" EXIT
    wineboot >/dev/null 2>&1
    ctest --test-dir build/windows --parallel "$(nproc)" --output-on-failure --no-tests=error --progress "$@"
  ' ctest ${word:+--tests-regex "$word"}
}
