/*
 * Checks that `whyMissed` turns raw errors of the file system and the package installer into plain
 * sentences, with at least one row for each of its patterns.
 */
import { expect, test } from 'vitest'
import { whyMissed } from './words'

// The last row matches no pattern, so it shows the fallback: a message that already reads as a
// sentence comes back unchanged.
test.each([
  ["ENOSPC: no space left on device, write '/home/ada/app'", "There isn't enough room on the disk."],
  [
    "The system's installer stopped: You don't have enough free space in /var/cache/apt/archives/.",
    "There isn't enough room on the disk.",
  ],
  ["EACCES: permission denied, open '/opt/app.writing'", "You aren't allowed to change the application's file."],
  [
    "The system's installer stopped: Unable to correct problems, you have held broken packages.",
    'It needs a package that this system does not offer.',
  ],
  [
    "The system's installer stopped: Unable to fetch some archives, maybe run apt-get update?",
    'A package that it needs could not be fetched. Check the connection.',
  ],
  ['It has to be allowed by an administrator.', 'It has to be allowed by an administrator.'],
])('an install that failed with "%s" is told in plain words', (error, words) => {
  expect(whyMissed(new Error(error))).toBe(words)
})
