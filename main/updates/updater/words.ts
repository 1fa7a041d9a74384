// What the updater says to the person. The errors themselves go to the log.
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { messageOf } from '@quendal/kit/message-of'
import type { UpdateBox, UpdaterHost } from './host'

/**
 * Socket error codes of Node, and the prefix that Chromium gives to its network errors.
 */
const UNREACHABLE = /ENOTFOUND|ECONNREFUSED|ETIMEDOUT|ENETUNREACH|net::ERR_/
const DAMAGED = /download was damaged/
/**
 * The codes come from the file system. The phrases catch tools that give no code, such as apt with
 * "You don't have enough free space in /var/cache/apt/archives/."
 */
const NO_ROOM = /\b(?:ENOSPC|EDQUOT)\b|no space left|enough free space/i
const NOT_WRITABLE = /\b(?:EACCES|EPERM|EROFS)\b/
/**
 * These phrases and the next are apt's own, matched in any case.
 */
const NOT_OFFERED = /held broken packages|unmet dependencies/i
const NOT_FETCHED = /unable to fetch|failed to fetch/i

/** An error in plain words. */
function friendly(error: unknown): string {
  // The first match wins, so a damaged download is named as such even if the message also speaks
  // of a signature or a network error.
  const text = messageOf(error)
  if (DAMAGED.test(text)) return 'The download was damaged.'
  if (UNREACHABLE.test(text)) return "Couldn't reach the update server"
  if (NO_ROOM.test(text)) return "There isn't enough room on the disk"
  return /signature/i.test(text) ? "The update's signature didn't check out" : 'The update check failed'
}

/** Why an update could not be installed, as a sentence. */
export function whyMissed(error: unknown): string {
  // Tried in order, from the disk to the packages. "EACCES: permission denied, open
  // '/opt/app.writing'" passes the first pattern by and stops at the second. Each answer ends with
  // a full stop, as it closes the sentence in `notInstalled`.
  const text = messageOf(error)
  if (NO_ROOM.test(text)) return "There isn't enough room on the disk."
  if (NOT_WRITABLE.test(text)) return "You aren't allowed to change the application's file."
  if (NOT_OFFERED.test(text)) return 'It needs a package that this system does not offer.'
  if (NOT_FETCHED.test(text)) return 'A package that it needs could not be fetched. Check the connection.'
  return peopleErrorSentence(error)
}

/**
 * Shaped as the data of a log entry, and cut to 300 characters so that an installer's long output
 * cannot flood the log.
 */
export const logged = (error: unknown) => ({ error: messageOf(error).slice(0, 300) })

/**
 * Begins in lower case so that it can follow a colon, as the reason in `refused` does. Only the
 * inner sentence is cut to 200 characters, so the closing bracket is kept.
 */
export const uncheckable = (error: unknown) =>
  `it could not be checked (${peopleErrorSentence(error, null, { card: true }).slice(0, 200)})`

export const upToDate = (host: Pick<UpdaterHost, 'appName' | 'upToDateDetail'>): UpdateBox => ({
  type: 'info',
  message: `${host.appName} is up to date`,
  detail: host.upToDateDetail(),
})

/**
 * The box gets only the sentence from `friendly`, never the raw error text.
 */
export const checkFailed = (error: unknown): UpdateBox => ({
  type: 'warning',
  message: "Couldn't check for updates",
  detail: friendly(error),
})

export const refused = (version: string, why: string): UpdateBox => ({
  type: 'warning',
  message: 'Update refused',
  detail: `The update to ${version} was refused: ${why}`,
})

export const notInstalled = (version: string, why: string): UpdateBox => ({
  type: 'warning',
  message: "Couldn't install the update",
  detail: `The update to ${version} was not installed: ${why}`,
})

/** A version that the launcher has opened in place of the installed one. */
export const openedInstead = (failed: string, version: string): UpdateBox => ({
  type: 'warning',
  message: `Version ${failed} can’t start`,
  detail: `Version ${version} is open instead. The next update may mend this.`,
})

/**
 * Null stands for a version not known yet. The space after the version belongs to the optional
 * part, so without one the text starts directly with "Restart".
 */
export const downloading = (version: string | null): UpdateBox => ({
  type: 'info',
  message: 'Downloading update',
  detail: `${version === null ? '' : `Version ${version}. `}Restart to update when it is ready.`,
})

/** Where the system shows no notifications. */
export const ready = (version: string): UpdateBox => ({
  type: 'info',
  message: 'Update ready',
  detail: `Version ${version}. Choose “Restart to Update” to use it.`,
})

export const PAUSED: UpdateBox = {
  type: 'info',
  message: 'Update check paused',
  detail: 'Paused while a chat that keeps everything on this computer is open. It runs when that chat closes.',
}
