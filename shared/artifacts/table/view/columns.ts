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

export const ALIGN_CLASSES: Readonly<Record<Alignment, string>> = {
  left: 'text-start',
  center: 'text-center',
  right: 'text-end',
}
