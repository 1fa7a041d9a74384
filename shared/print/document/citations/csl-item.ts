import { withoutUndefined } from '@quendal/kit/without-undefined'
import type { CslDate, DocumentReference } from '../settings/document-settings'

function typeOf(reference: DocumentReference): string {
  const { volume, issue, page, publisher, URL: address } = reference
  if (reference['container-title'] && (volume || issue || page)) return 'article-journal'
  return publisher ? 'book' : address ? 'webpage' : 'document'
}

function dateOf(date: CslDate): CslDate | undefined {
  const parts = (date['date-parts'] ?? [])
    .map((values) => values.map(Number).filter(Number.isFinite))
    .filter((values) => values.length > 0)
  if (parts.length > 0) return { ...date, 'date-parts': parts }
  return date.literal ? { literal: date.literal } : undefined
}

/** A reference as the processor wants it. */
export const toCslItem = (reference: DocumentReference): Record<string, unknown> =>
  withoutUndefined({
    ...reference,
    type: reference.type ?? typeOf(reference),
    issued: reference.issued && dateOf(reference.issued),
  })
