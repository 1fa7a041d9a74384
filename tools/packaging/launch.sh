#!/bin/sh
# Starts an installed copy.
folder=$(dirname "$(readlink -f "$0")")
# Inherited from another program, it would make this copy take that program's file for its own, and update it.
unset APPIMAGE
exec "$folder/runtime/launcher" "$folder/runtime/node" "$folder" "$@"
