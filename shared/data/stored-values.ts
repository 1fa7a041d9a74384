// Readers for what the store sends. It is JSON whose members are not guaranteed, so each reader has a fallback.
import { isRecord } from '@quendal/kit/unknown-value'

/** A JSON object from the store. Nothing is known of its members. */
export type Stored = Readonly<Record<string, unknown>>

export const textOr = <Fallback>(value: unknown, fallback: Fallback) => (typeof value === 'string' ? value : fallback)

/** The value if it is a text that is not empty. */
export const filledOr = <Fallback>(value: unknown, fallback: Fallback) => textOr(value, '') || fallback

export const recordOf = (value: unknown): Stored => (isRecord(value) ? value : {})

export const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [])

export const recordsOf = (value: unknown) => listOf(value).filter(isRecord)

export const textsOf = (value: unknown) => listOf(value).filter((item) => typeof item === 'string')

/** The value as a finite number. The database sends big and exact numbers as text, which counts too. */
export function numberOr<Fallback>(value: unknown, fallback: Fallback): number | Fallback {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : fallback
}

export const oneOf = <Known>(known: readonly Known[], value: unknown) => known.find((word) => word === value)

/** The texts of a list, without empty ones and repeats. */
export const distinctIds = (ids: unknown) => [...new Set(textsOf(ids).filter(Boolean))]
