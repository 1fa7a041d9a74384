/*
 * Turns an inspection into what goes on the clipboard: one text and, where there is one, the
 * picture. The text is an envelope with the summary and the data, followed by the source code in a
 * fence. Building and copying are separate steps, so the text can be had without touching the
 * clipboard.
 */
import { copyImageWithText, copyTextToClipboard } from '@quendal/kit/clipboard'
import { aiEnvelopeText, fencedBlock } from '@quendal/rich-content/copy/ai-envelope'
import type { Inspection } from './inspect-element'
import { type IssueSummary, inspectionSummaryText, summarizeMeasurements } from './summary'

export interface InspectionSubject {
  readonly title?: string
  readonly spec?: unknown
  readonly diagnostics?: unknown
  readonly payload?: unknown
  /** The code that draws it. */
  readonly source?: string
  readonly sourceLanguage?: string
}

interface InspectionPayload {
  readonly text: string
  readonly image: Blob | null
  readonly issues: IssueSummary
}

export function inspectionPayload(
  { png, measurements, image }: Inspection,
  subject: InspectionSubject = {},
  location = 'browser',
  instructions?: string,
): InspectionPayload {
  const { title, spec, diagnostics, payload, source = '', sourceLanguage = 'tsx' } = subject
  // Fields of the subject that are undefined are left out of the data, while null is passed on as
  // a value.
  const envelope = aiEnvelopeText({
    kind: 'inspection',
    location,
    description: title ? `Inspection of ${title}` : 'Inspection of a rendered element',
    summary: inspectionSummaryText(measurements, diagnostics, png !== null),
    data: {
      measurements,
      ...(spec !== undefined && { spec }),
      ...(diagnostics !== undefined && { diagnostics }),
      ...(payload !== undefined && { payload }),
    },
    ...(png && { attributes: { 'image-width': image.width, 'image-height': image.height } }),
    instructions,
  })
  // Strips what could end the attribute or the fence's first line: 'c++' stays, while quotes,
  // spaces and line breaks go.
  const language = sourceLanguage.replace(/[^\w+#.-]/g, '')
  // Code of nothing but blanks adds no block at all.
  const code = source.trim() ? `\n\n<source language="${language}">\n${fencedBlock(source, language)}\n</source>` : ''
  return { text: envelope + code, image: png, issues: summarizeMeasurements(measurements) }
}

/** Answers whether anything was copied. */
export const copyInspection = (
  { text, image }: InspectionPayload,
  onDegraded?: (sentence: string) => void,
): Promise<boolean> => (image ? copyImageWithText({ image, text }, { onDegraded }) : copyTextToClipboard(text))
