/*
 * Writes a number of bytes as a short text with its unit. formatBytes turns away what is negative
 * or no finite number, then hands over to a memory style or the decimal one, or else counts in
 * steps of 1024 itself. A memory style wins over base, and trimZero acts only in that last path.
 */
import { isFiniteNumber } from '../../values/unknown-value'
import { NO_VALUE } from '../no-value'
import { inThousands, roundedShort, scaledDown } from './magnitude'

export interface BytesOptions {
  readonly fallback?: string
  /** An amount of memory: as on a data sheet ("16 GB"), or with all that counts ("1.50 GB"). */
  readonly memory?: 'label' | 'exact'
  readonly base?: 1000 | 1024
  /** "1 KB" for "1.0 KB". */
  readonly trimZero?: boolean
}

const BYTE_UNITS = ['B', 'KB', 'MB', 'GB', 'TB', 'PB']
/**
 * The index of the last unit, so 2 ** 60 reads "1024 PB" and never runs off the list.
 */
const MOST_STEPS = 5
/** For bytes, KB, MB, GB and TB. */
const EXACT_DECIMALS = [0, 0, 1, 2, 2]

export function formatBytes(
  bytes: unknown,
  { fallback = NO_VALUE, memory, base, trimZero }: BytesOptions = {},
): string {
  if (!isFiniteNumber(bytes) || bytes < 0) return fallback
  if (memory === 'label') return memoryLabel(bytes)
  if (memory === 'exact') return exactMemory(bytes)
  if (base === 1000) return decimalSize(bytes)
  const { amount, steps } = scaledDown(bytes, 1024, MOST_STEPS)
  // Plain bytes get no decimal, and neither does an amount from 10 on: 10,752 bytes are 10.5 KB
  // and read "11 KB".
  const text = amount.toFixed(steps > 0 && amount < 10 ? 1 : 0)
  return `${trimZero ? withoutZeroFraction(text) : text} ${BYTE_UNITS[steps]}`
}

function memoryLabel(bytes: number): string {
  const gigabytes = bytes / 2 ** 30
  // The lower limit of 1 makes even 0 bytes read "1 MB".
  return gigabytes < 1 ? `${Math.max(1, Math.round(bytes / 2 ** 20))} MB` : `${roundedShort(gigabytes, 10)} GB`
}

function exactMemory(bytes: number): string {
  if (bytes < 1024) return bytesInWords(bytes)
  // Stops at TB, the last unit with an entry in EXACT_DECIMALS.
  const { amount, steps } = scaledDown(bytes, 1024, EXACT_DECIMALS.length - 1)
  return `${withoutZeroFraction(amount.toFixed(EXACT_DECIMALS[steps]))} ${BYTE_UNITS[steps]}`
}

function decimalSize(bytes: number): string {
  if (bytes < 1000) return bytesInWords(Math.round(bytes))
  const { amount, steps } = inThousands(bytes, MOST_STEPS, 100)
  return `${amount} ${BYTE_UNITS[steps]}`
}

function bytesInWords(bytes: number): string {
  return bytes === 1 ? '1 byte' : `${Math.round(bytes)} bytes`
}

function withoutZeroFraction(text: string): string {
  return text.replace(/\.0+$/, '')
}
