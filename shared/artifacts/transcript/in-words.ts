/*
 * Turns a value that has a `segments` array into transcript markdown; any other value gives
 * undefined without being read.
 */
import type { Fields } from '@quendal/rich-content/written-fields'
import { transcriptOf, transcriptToMarkdown } from './transcript-value'

export function transcriptInWords(value: Fields): string | undefined {
  const transcript = Array.isArray(value.segments) ? transcriptOf({ data: value }) : undefined
  return transcript && transcriptToMarkdown({ ...transcript })
}
