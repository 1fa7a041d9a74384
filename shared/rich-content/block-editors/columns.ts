import { type ControlRow, sourceOf, textAt } from './definition'

/** The entry of a row that holds its cell in this column. */
export const columnKey = (column: ControlRow, position: number): string => `c${sourceOf(column) ?? position}`

export const columnLabel = (column: ControlRow, position: number): string =>
  textAt(column, 'header') || `Column ${position + 1}`
