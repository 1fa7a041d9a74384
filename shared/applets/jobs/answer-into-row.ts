import type { DataPort, DataPortRow } from '@quendal/data/entity'
import { ownValue } from '@quendal/kit/own-value'
import { runButtonChangedSince } from '@quendal/kit/run-button'
import { stableJson } from '@quendal/kit/stable-json'
import { textOf } from '@quendal/kit/unknown-value'
import { withoutUnseenText, withoutUnseenTexts } from '@quendal/kit/unseen-text'
import { type AppletResult, appletRefusal, type IntoTarget, type JobRunAnswer } from '../contract'
import { rowIsGone } from './into-target'
import { summaryText } from './readable-text'
import { appletErrorOf } from './refusals'
import { withinWriteLimit } from './write-limit'

/** What of an answer is written into a row: the named field of its typed value, else its text. */
export function answerValueOf({ text, envelope }: Pick<JobRunAnswer, 'text' | 'envelope'>, field?: string): unknown {
  const value = withoutUnseenTexts(envelope)
  if (field) return ownValue(value ?? {}, field)
  return withoutUnseenText(text).trim() || (value ? summaryText(value) : '')
}

/** Stores differ in how they give back what was written into them: an empty text as null, a number as text. */
function comparable(value: unknown): string {
  if (value === null || value === undefined) return ''
  return typeof value === 'object' ? stableJson(value) : textOf(value).replace(/\r\n?/g, '\n').trim()
}

const areEqual = (one: unknown, other: unknown) => comparable(one) === comparable(other)

/** Whether nobody has written into the field since the run was asked for. */
export async function isAsBefore(
  data: Pick<DataPort, 'get'>,
  { source, id, field, before }: IntoTarget,
): Promise<boolean> {
  const read = await data.get(source, id)
  return read.ok && read.data !== null && areEqual(read.data[field], before)
}

/** Somebody else may save the row between our read and our write. */
const MOST_TRIES = 3

/**
 * Writes an answer into the field that it is for. With `before`, a field that somebody has changed since is left alone.
 * An answer that stands there already, since another window has saved it, is not written again. Answers the row that was written.
 */
export async function saveAnswerIntoRow(
  data: Pick<DataPort, 'get' | 'update'>,
  { source, id, field, ...target }: IntoTarget,
  value: unknown,
  fieldLabel = field,
): Promise<AppletResult<DataPortRow | null>> {
  for (let tries = 1; ; tries++) {
    const read = await data.get(source, id)
    if (!read.ok) return { ok: false, error: appletErrorOf(read.error) }
    if (!read.data) return rowIsGone(source)
    const current = read.data[field]
    if (areEqual(current, value)) return { ok: true, data: null }
    if ('before' in target && !areEqual(current, target.before)) {
      return appletRefusal('changed_since', runButtonChangedSince(fieldLabel), { retryable: true })
    }
    const written = await withinWriteLimit(data.update(source, id, { [field]: value }, read.data._version))
    if (written.ok) return written
    if (written.error.code !== 'stale_write' || tries === MOST_TRIES) {
      return { ok: false, error: appletErrorOf(written.error) }
    }
  }
}
