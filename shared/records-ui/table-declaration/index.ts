// Makes a table from the few things that a page says of it. Nothing here draws.
export { declareFields, declareTable, type EnsuredTable, ensureTable, type MadeTable } from './declare'
export { fieldKeysOf, numberedTableSlug, tableSlug } from './slug'
export {
  DEFAULT_FIELDS,
  type FieldDeclaration,
  fieldSpecOf,
  type TableDeclaration,
  tableSpecOf,
} from './specs'
