// Sends rows to the store, batch by batch, and remembers how far an import has come. Nothing here draws.
export { NO_ANSWER } from './answer-or-stop'
export {
  beatNotKept,
  forgetStoppedImport,
  type ImportBeat,
  type ImportFacts,
  type KeptImport,
  keptImport,
  noteReplacedRows,
  startImportBeat,
} from './kept-imports'
export { oneAtATime } from './one-at-a-time'
export { isWrittenIn, type RowArrangement, writtenPlaces } from './row-arrangement'
export {
  countedMessage,
  IMPORT_UNDER_WAY,
  type ImportEnd,
  type ImportRun,
  runImport,
  runOfRefused,
} from './run-import'
export { refusedBefore, type StoppedImport, stoppedImport } from './stopped-import'
