import { capitalize } from '../../texts/capitalize'
import { fieldOf, textFieldOf, textOf } from '../../values/unknown-value'

/** What is left of a record that somebody turned into text. */
export const OBJECT_TAG = /^\s*\[object [A-Za-z]*\]\s*$/

const VAGUE_CLIENT_MESSAGE = /please check your input|^\s*(?:request failed\s*\(\d+\)|bad request\.?|HTTP \d+)\s*$/i

/** Far more than any real error wraps; it ends a chain that is made up as it is read. */
const MOST_RECORDS_FOLLOWED = 100

/** The plain message of any error value; empty when it has none. */
export function errorMessageText(error: unknown): string {
  return messageText(error, new Set())
}

function messageText(error: unknown, followed: Set<unknown>): string {
  const message = extractErrorMessage(error, followed)
  return OBJECT_TAG.test(message) ? '' : message
}

function extractErrorMessage(error: unknown, followed: Set<unknown>): string {
  if (error === undefined || error === null || typeof error === 'boolean') return ''
  if (typeof error !== 'object') return textOf(error)
  followed.add(error)
  const leadsOn = (inner: unknown) =>
    inner !== undefined && inner !== null && !followed.has(inner) && followed.size < MOST_RECORDS_FOLLOWED

  const cause = fieldOf(error, 'cause')
  if (fieldOf(error, 'name') === 'DatabaseError' && typeof cause === 'object' && leadsOn(cause)) {
    const causeMessage = messageText(cause, followed)
    if (causeMessage) return causeMessage
  }
  if (typeof fieldOf(error, 'message') !== 'string') {
    const description = textFieldOf(error, 'error_description')
    if (description.trim()) return description
    const inner = fieldOf(error, 'error')
    if (leadsOn(inner)) return messageText(inner, followed)
  }
  const message = textFieldOf(error, 'message')
  return (isVague(message) ? refusalDetail(error) : undefined) ?? message
}

/** A refused request often says what was wrong only in its `detail`. */
function refusalDetail(error: object): string | undefined {
  const status = fieldOf(error, 'status')
  const detail = textFieldOf(error, 'detail').trim()
  if (typeof status !== 'number' || status < 400 || status > 499 || isVague(detail)) return undefined
  return capitalize(detail.replace(/^(?:validation error:\s*)?(?:value error,\s*)?/i, ''))
}

function isVague(message: string): boolean {
  return message === '' || VAGUE_CLIENT_MESSAGE.test(message)
}
