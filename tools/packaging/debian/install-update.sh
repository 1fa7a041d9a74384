#!/bin/sh
# Installs an update of @NAME@ with an administrator's rights: install-update <file> <its SHA-512 in hexadecimal>
set -eu
export LC_ALL=C.UTF-8 DEBIAN_FRONTEND=noninteractive

# Into a folder that only the administrator can write to, so that what is checked is what is installed.
folder=$(mktemp --directory /var/tmp/@NAME@.XXXXXX)
trap 'rm -rf "$folder"' EXIT
package=$folder/update.deb
cp -- "$1" "$package"
if [ "$(sha512sum "$package" | cut -d ' ' -f 1)" != "$2" ]; then exit 3; fi
if [ "$(dpkg-deb --field "$package" Package)" != '@NAME@' ]; then
  echo 'E: It is another application.' >&2
  exit 1
fi

# It fetches what the new version needs, or changes nothing.
apt-get install --yes --no-remove -o DPkg::Lock::Timeout=300 "$package"
