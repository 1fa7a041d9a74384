import type { Alignment } from '@quendal/rich-content/artifacts/editors'
import type { TextDirection } from '@quendal/rich-content/prose-normaliser/text-direction'
import type { CSSProperties } from 'react'
import { plainCell } from '../rows/plain-cells'

export interface ShownColumn {
  /** The column's place among all columns of the table, also hidden ones. */
  readonly index: number
  readonly label: string
  readonly align: Alignment
  readonly className: string | undefined
  readonly style: CSSProperties | undefined
}

export const columnLabel = (header: string, index: number): string => plainCell(header).trim() || `Column ${index + 1}`

/**
 * What a table that reads from the left calls its left side is the right one of a table in Hebrew. A cell may read the
 * other way than its table, and still stands below its head. The same way leads back.
 */
export const alignedIn = (direction: TextDirection, align: Alignment): Alignment =>
  direction === 'ltr' || align === 'center' ? align : align === 'left' ? 'right' : 'left'

export const ALIGN_CLASSES: Readonly<Record<Alignment, string>> = {
  left: 'text-left',
  center: 'text-center',
  right: 'text-right',
}
