// Sends rows to the store, batch by batch, and remembers how far an import has come. Nothing here draws.
export {
  beatNotKept,
  forgetStoppedImport,
  type ImportBeat,
  type ImportFacts,
  type KeptImport,
  keptImport,
  noteReplacedRows,
  type RowArrangement,
  startImportBeat,
} from './kept-imports'
export {
  countedMessage,
  type ImportEnd,
  type ImportRun,
  runImport,
  type StoppedImport,
  stoppedImport,
} from './run-import'
