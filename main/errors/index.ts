export { type Echo, FileErrorLedger } from './ledger'
export type { ErrorRecord, ErrorWord, RecordError } from './record'
export { scrubbed, withoutQueries } from './scrub'
export { type Errors, type ErrorsHost, startErrors } from './start-errors'
