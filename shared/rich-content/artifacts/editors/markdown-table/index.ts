// Markdown tables, written so that each line that says the same as before stays as it is.
export {
  type Alignment,
  type MarkdownTable,
  parseMarkdownTable,
  readTableCells,
  type TableCells,
  tableAlignments,
  tableHeaderKey,
} from './read'
export { TableWriteRefused } from './refused'
export { writeMarkdownTable } from './write'
