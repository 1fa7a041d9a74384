import type { CSSProperties } from 'react'

/** Ids may hold anything, and names of style properties may not. */
const written = (id: string) =>
  id.replace(/[^a-z\d-]/gi, (character) => `_${character.codePointAt(0)?.toString(16) ?? ''}_`)

/** The style property of the table element that holds the column's width. */
export const columnWidthProperty = (id: string): string => `--orvek-col-w-${written(id)}`

type Style = CSSProperties & Readonly<Record<`--${string}`, string>>

/** For the table element. A handle that is dragged writes there too, so that no cell is drawn anew. */
export const columnWidthsStyle = (widths: ReadonlyMap<string, number>): Style =>
  Object.fromEntries([...widths].map(([id, width]) => [columnWidthProperty(id), `${width}px`]))

/** For the head and the cells of the column, whose classes read `--orvek-col-w`. */
export const cellWidthStyle = (id: string): Style => ({ '--orvek-col-w': `var(${columnWidthProperty(id)})` })
