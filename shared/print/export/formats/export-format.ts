import type { ExportArtifact, TransferDraft, TransferOmission, TransferPayload } from '../payload'
import { freezeArtifact } from '../snapshot'

/** Something that a file could not carry, in words for people. */
export interface ExportNotice {
  readonly code: string
  readonly sentence: string
  readonly remedy: string
}

export interface ExportAssets {
  /** Answers nothing for an image that can't be had. */
  resolve(address: string, signal: AbortSignal): Promise<{ readonly url: string } | null | undefined>
}

export interface EngineOptions {
  readonly filename?: string
  /** What the file calls itself, where its text doesn't say. */
  readonly title?: string
  /** Whether an apostrophe goes before what a spreadsheet would run as a formula. */
  readonly spreadsheetSafe?: boolean
  /** Of formatted copies. */
  readonly skin?: string
  readonly profile?: string
  readonly onNotice?: (notice: ExportNotice) => void
  readonly assets?: ExportAssets
  /** Hears how many pages a PDF has so far. */
  readonly onPage?: (page: number) => void
  readonly [other: string]: unknown
}

/** Writes one format. */
export interface ExportEngine {
  build(draft: TransferDraft, options: EngineOptions, signal: AbortSignal): Promise<ExportArtifact>
}

export interface ExportFormat {
  readonly id: string
  readonly label: string
  readonly extension: string
  readonly mime: string
  readonly modes: readonly ('copy' | 'download')[]
  readonly runsOn: 'client'
  /** Whether menus offer the format for this content. */
  supports(payload: TransferPayload): boolean
  load(): Promise<ExportEngine>
}

export const MIME = {
  text: 'text/plain;charset=utf-8',
  markdown: 'text/markdown;charset=utf-8',
  html: 'text/html;charset=utf-8',
  json: 'application/json;charset=utf-8',
  csv: 'text/csv;charset=utf-8',
  tsv: 'text/tab-separated-values;charset=utf-8',
  workbook: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
} as const

export function throwIfCanceled(signal: AbortSignal): void {
  if (signal.aborted) throw new DOMException('Canceled', 'AbortError')
}

interface Written {
  readonly format: string
  readonly plainText: string
  readonly html?: string
  readonly filename: string
  readonly mime: string
  /** By default the HTML, or else the plain text. */
  readonly bytes?: Uint8Array
  /** By default those of the draft. */
  readonly omissions?: readonly TransferOmission[]
}

/** Makes an engine's answer of the draft and of what the engine has written. */
export function artifactOf(draft: TransferDraft, written: Written): ExportArtifact {
  const { format, plainText, html, filename, mime, omissions = draft.omissions } = written
  const bytes = new Uint8Array(written.bytes ?? new TextEncoder().encode(html ?? plainText))
  return freezeArtifact({
    snapshotId: draft.snapshotId,
    draftRevision: draft.revision,
    format,
    plainText,
    ...(html !== undefined && { html }),
    file: { filename, mime, bytes },
    omissions,
  })
}
