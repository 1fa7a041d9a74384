/*
 * Turns clock times into seconds and back, with START for a text that isn't such a time.
 */
import { formatDurationSeconds } from '@quendal/kit/format-time'

export interface Timecode {
  readonly timecode: string
  readonly seconds: number
}

/** The time of words that have none. */
export const START: Timecode = { timecode: '00:00', seconds: 0 }

export const clockOf = (seconds: number): string => formatDurationSeconds(seconds, { style: 'clock' })

/** A time with colons, such as "5:07" or "0:05:07.250". */
export function parseTimecode(text: string): Timecode {
  const parts = text
    .trim()
    .replace(/[.,]\d+$/, '')
    .split(':')
  if (parts.length < 2 || parts.length > 3 || !parts.every((part) => /^\s*\d+\s*$/.test(part))) return START
  // Each part multiplies what came before by 60: "0:05:07" gives 0, then 5, then 5 × 60 + 7 = 307.
  const seconds = parts.reduce((sum, part) => sum * 60 + Number(part), 0)
  return { timecode: clockOf(seconds), seconds }
}
