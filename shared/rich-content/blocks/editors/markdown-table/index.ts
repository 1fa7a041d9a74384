// Markdown tables, written so that each line that says the same as before stays as it is.
export { type Alignment, type MarkdownTable, parseMarkdownTable, tableAlignments, tableHeaderKey } from './read'
export { TableWriteRefused } from './refused'
export { type TableCells, writeMarkdownTable } from './write'
