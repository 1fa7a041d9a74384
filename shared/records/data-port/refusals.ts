import { failure } from '@quendal/data/results'
import type { RecordsFailure } from '@quendal/data/types'

/** An applet's request that can't be answered. Its words are for the agent or person who wrote the applet. */
export const wrongRequest = (message: string, hint?: string): RecordsFailure =>
  failure({ code: 'invalid_argument', message, ...(hint && { hint }) })

export const quoted = (name: unknown): string => `"${String(name)}"`

export const noSuchColumn = (name: unknown): RecordsFailure =>
  wrongRequest(
    `This table has no column ${quoted(name)}.`,
    'Ask columns() for the keys this table has now. Nothing was read.',
  )
