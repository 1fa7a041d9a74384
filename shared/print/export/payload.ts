// What leaves the application as a file or a copy, on its way from a view to a writer.
import type { TransferJson, TransferRow } from './transfer-json'

type Classification = 'ordinary' | 'secret' | 'credential'

export interface TransferColumn {
  readonly id: string
  readonly label: string
  /** Where its value lies in a row, as a JSON pointer. */
  readonly path: string
  /** Hidden columns stay in the rows, but aren't written as columns. */
  readonly visible: boolean
  readonly schema?: TransferJson
  readonly exportable?: boolean
  readonly classification?: Classification
}

export type TransferPayload =
  | { readonly kind: 'text'; readonly text: string; readonly language?: string }
  | { readonly kind: 'markdown'; readonly text: string }
  | { readonly kind: 'json'; readonly value: TransferJson }
  /** A value that one writer knows by its format, such as "workbook". */
  | { readonly kind: 'registered'; readonly format: string; readonly value: TransferJson }
  | { readonly kind: 'rows'; readonly columns: readonly TransferColumn[]; readonly rows: readonly TransferRow[] }

/** Withholds a place, unless it says both that it is exportable and that it is ordinary. */
export interface TransferRule {
  readonly target: 'payload' | 'row'
  readonly path: string
  readonly exportable?: boolean
  readonly classification?: Classification
}

export interface TransferProjection {
  readonly rules: readonly TransferRule[]
}

/** Without a number there is no limit. */
export interface TransferLimits {
  readonly maxRows?: number | null
  readonly maxStringChars?: number | null
  readonly maxDepth?: number | null
  readonly maxArrayItems?: number | null
  readonly targetTokens?: number | null
}

/** One thing that was left out or changed. */
export interface TransferOmission {
  readonly path: string
  readonly reason: 'excluded' | 'truncated' | 'escaped'
  readonly count?: number
}

export interface TransferCoverage {
  readonly status: 'complete' | 'partial'
  readonly included: number
  readonly total: number
  readonly reason?: string
}

export interface TransferSection {
  readonly path: string
  readonly [key: string]: unknown
}

export interface TransferSnapshot {
  readonly id: string
  readonly sourceId: string
  readonly revision: string
  readonly capturedAt: string
  readonly label: string
  readonly payload: TransferPayload
  readonly coverage: TransferCoverage
  readonly unsavedChanges: boolean
  readonly omissions: readonly TransferOmission[]
  readonly sections: readonly TransferSection[]
  readonly limits?: TransferLimits
}

/** What a writer gets. */
export interface TransferDraft {
  readonly snapshotId: string
  readonly sourceId: string
  readonly sourceRevision: string
  readonly revision: number
  readonly payload: TransferPayload
  readonly omissions: readonly TransferOmission[]
  readonly manuallyEdited: boolean
  readonly provenance: readonly { readonly kind: string; readonly description: string }[]
}

/** What a writer has made. */
export interface ExportArtifact {
  readonly snapshotId: string
  readonly draftRevision: number
  readonly format: string
  /** For a clipboard or a preview, also where the file holds no text. */
  readonly plainText: string
  readonly html?: string
  readonly file?: { readonly filename: string; readonly mime: string; readonly bytes: Uint8Array<ArrayBuffer> }
  readonly omissions: readonly TransferOmission[]
}

/** A column with another one's id and this ending carries typed cells for it, which workbooks read. */
export const SHEET_CELL_SUFFIX = ':sheet-cell'

/** Whether it may leave the view. */
export const isTransferable = ({ exportable = true, classification = 'ordinary' }: TransferColumn): boolean =>
  exportable && classification === 'ordinary'
