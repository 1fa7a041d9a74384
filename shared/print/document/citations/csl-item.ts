import { withoutUndefined } from '@quendal/kit/without-undefined'
import type { CslDate, DocumentReference } from '../settings/document-settings'

function typeOf(reference: DocumentReference): string {
  const { volume, issue, page, publisher, URL: address } = reference
  if (reference['container-title'] && (volume || issue || page)) return 'article-journal'
  return publisher ? 'book' : address ? 'webpage' : 'document'
}

/** People also write a date without the list around it. */
function datesIn(written: unknown): readonly unknown[] {
  return Array.isArray(written) && written.some(Array.isArray) ? written : [written]
}

function dateOf(date: CslDate): CslDate | undefined {
  const parts = datesIn(date['date-parts'])
    .map((values) => [values].flat().map(Number).filter(Number.isFinite))
    .filter((values) => values.length > 0)
  if (parts.length > 0) return { ...date, 'date-parts': parts }
  return typeof date.literal === 'string' && date.literal !== '' ? { literal: date.literal } : undefined
}

/** A reference as the processor wants it. */
export const toCslItem = (reference: DocumentReference): Record<string, unknown> =>
  withoutUndefined({
    ...reference,
    type: reference.type ?? typeOf(reference),
    issued: reference.issued && dateOf(reference.issued),
  })
