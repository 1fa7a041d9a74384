#!/bin/sh
# Starts the installed version, from a folder that the next update leaves alone until this copy has ended.
copy=$(readlink -f "$(dirname "$(readlink -f "$0")")/current")
# Inherited from another program, it would make this copy take that program's file for its own, and update it.
unset APPIMAGE
# This is for the one copy that opened in place of a version that failed.
unset COMPANY_APP_FAILED_VERSION
# The running copy holds this lock until it ends.
exec 9<"$copy"
flock --shared 9
exec "$copy/runtime/launcher" "$copy/runtime/node" "$copy" "$@"
