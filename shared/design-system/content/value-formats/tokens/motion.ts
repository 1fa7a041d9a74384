/*
 * Reads a duration and an easing from a stored record, and writes them as text such as "200 ms ·
 * Emphasized".
 */
import { ownValue } from '@quendal/kit/own-value'
import { readPlainNumber } from '../readers'
import { readTokenRecord } from './token-record'

export interface MotionToken {
  /** In milliseconds. */
  readonly duration: number
  readonly easing: string
}

/** The easings that have a name for people. */
export const EASINGS: Readonly<Record<string, string>> = {
  linear: 'Linear',
  ease: 'Ease',
  'ease-in': 'Ease in',
  'ease-out': 'Ease out',
  'ease-in-out': 'Ease in-out',
  'cubic-bezier(0.2, 0, 0, 1)': 'Emphasized',
}

/**
 * Takes exactly four numbers with optional signs and blanks. "cubic-bezier(.1,-1, 1,1)" passes
 * and, having no name in EASINGS, is shown as it stands.
 */
const UNNAMED_EASING = /^(?:step-start|step-end|cubic-bezier\((?:\s*[+-]?[\d.]+\s*,){3}\s*[+-]?[\d.]+\s*\))$/

export function readMotionToken(value: unknown): MotionToken | null {
  const record = readTokenRecord(value) ?? {}
  const duration = readPlainNumber(record.duration)
  // An easing that is missing or not a string becomes "ease", but an unknown one such as "bounce"
  // refuses the whole token.
  const easing = typeof record.easing === 'string' ? record.easing.trim() : 'ease'
  const isAccepted = ownValue(EASINGS, easing) !== undefined || UNNAMED_EASING.test(easing)
  return duration !== null && duration >= 0 && isAccepted ? { duration, easing } : null
}

export function motionTokenText({ duration, easing }: MotionToken): string {
  return `${duration} ms · ${ownValue(EASINGS, easing) ?? easing}`
}
