import { decimalSignOf, withPointsForCommas } from '@quendal/kit/decimal-sign'
import { withPlainDigits } from '@quendal/kit/written-number/plain-digits'

const CLOCK = /^(\d+):([0-5]?\d)(?::([0-5]?\d))?$/
const PLAIN = /^\d+(?:\.\d+)?$/
const PART = /(\d+(?:\.\d+)?)\s*(h(?:ours?|rs?)?|m(?:in(?:ute)?s?)?|s(?:ec(?:ond)?s?)?)\b/g
const SECONDS: Readonly<Record<string, number>> = { h: 3600, m: 60, s: 1 }
const LONGEST = 100

/** A length of time in whole seconds; nothing for a text that is none. */
export function readTypedDuration(written: string): number | undefined {
  if (written.length > LONGEST) return undefined
  const text = withPlainDigits(written)
  const typed = (decimalSignOf([text]) === ',' ? withPointsForCommas(text) : text).trim().toLowerCase()
  if (!typed) return undefined
  const [isClock, hours, minutes, seconds = '0'] = CLOCK.exec(typed) ?? []
  if (isClock) return Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds)
  if (PLAIN.test(typed)) return Math.round(Number(typed) * 60)

  const parts = [...typed.matchAll(PART)]
  const rest = typed.replace(PART, '')
  if (parts.length === 0 || /[^\s,and]/.test(rest)) return undefined
  return Math.round(
    parts.reduce((sum, [, count, unit = '']) => sum + Number(count) * (SECONDS[unit.charAt(0)] ?? 0), 0),
  )
}
