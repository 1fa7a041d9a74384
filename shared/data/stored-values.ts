// Readers for the members of the store's answers, which are JSON of no guaranteed shape.
import { isRecord } from '@quendal/kit/unknown-value'

/** A record of the store's, of whose members nothing is known. */
export type Stored = Readonly<Record<string, unknown>>

export const textOr = <Fallback>(value: unknown, fallback: Fallback) => (typeof value === 'string' ? value : fallback)

/** A text that is not empty. */
export const filledOr = <Fallback>(value: unknown, fallback: Fallback) => textOr(value, '') || fallback

export const recordOf = (value: unknown): Stored => (isRecord(value) ? value : {})

export const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [])

export const recordsOf = (value: unknown) => listOf(value).filter(isRecord)

export const textsOf = (value: unknown) => listOf(value).filter((item) => typeof item === 'string')

/** A finite number, also when it comes as text, as the database's big and exact numbers do. */
export function numberOr<Fallback>(value: unknown, fallback: Fallback): number | Fallback {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : fallback
}

export const oneOf = <Known>(known: readonly Known[], value: unknown) => known.find((word) => word === value)

/** The texts that are not empty, each once. */
export const distinctIds = (ids: unknown) => [...new Set(textsOf(ids).filter(Boolean))]
