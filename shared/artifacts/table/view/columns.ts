import type { TextDirection } from '@quendal/kit/text-direction'
import type { Alignment } from '@quendal/rich-content/artifacts/editors'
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
 * On the right, numbers line up by their last digits in every table. What is left stands where the table begins, also a
 * cell that reads the other way than its table.
 */
export const alignedIn = (direction: TextDirection, align: Alignment): Alignment =>
  direction === 'rtl' && align === 'left' ? 'right' : align

export const ALIGN_CLASSES: Readonly<Record<Alignment, string>> = {
  left: 'text-left',
  center: 'text-center',
  right: 'text-right',
}
