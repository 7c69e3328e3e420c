# For ./play and ./check: builds the preset $1.
set -e
[ -f "build/$1/build.ninja" ] || cmake --preset "$1"
cmake --build --preset "$1"
