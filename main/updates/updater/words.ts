// What the updater says to the person. The errors themselves go to the log.
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { messageOf } from '@quendal/kit/message-of'
import type { UpdateBox, UpdaterHost } from './host'

const UNREACHABLE = /ENOTFOUND|ECONNREFUSED|ETIMEDOUT|ENETUNREACH|net::ERR_/

/** An error in plain words. */
export function friendly(error: unknown): string {
  const text = messageOf(error)
  if (UNREACHABLE.test(text)) return "Couldn't reach the update server"
  return /signature/i.test(text) ? "The update's signature didn't check out" : 'The update check failed'
}

/** An error as the log takes it. */
export const logged = (error: unknown) => ({ error: messageOf(error).slice(0, 300) })

export const uncheckable = (error: unknown) =>
  `it could not be checked (${peopleErrorSentence(error, null, { card: true }).slice(0, 200)})`

export const upToDate = (host: Pick<UpdaterHost, 'appName' | 'upToDateDetail'>): UpdateBox => ({
  type: 'info',
  message: `${host.appName} is up to date`,
  detail: host.upToDateDetail(),
})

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

export const installFailed = (version: string, error: unknown): UpdateBox => ({
  type: 'warning',
  message: "Couldn't install the update",
  detail: `The update to ${version} was not installed: ${peopleErrorSentence(error)}`,
})

export const downloading = (version: string | null): UpdateBox => ({
  type: 'info',
  message: 'Downloading update',
  detail: `${version === null ? '' : `Version ${version}. `}Restart to update when it is ready.`,
})

export const PAUSED: UpdateBox = {
  type: 'info',
  message: 'Update check paused',
  detail: 'Paused while a chat that keeps everything on this computer is open. It runs when that chat closes.',
}
