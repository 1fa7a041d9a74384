export type { AggregateRow, Measure, TimeBucket, WithheldMeasure } from './aggregate'
export {
  type DisplayFormat,
  type FieldRule,
  holdsAnyJson,
  holdsMoments,
  isRelation,
  STORED_FIELD_TYPES,
  type StoredFieldType,
  storedFieldTypeOf,
  type TableField,
} from './field'
export type { RecordFilter, RecordFilterNode, WhereClause } from './filter'
export type { RecordRow, RecordValues } from './record'
export {
  RECORD_CODES,
  type RecordCode,
  type RecordsError,
  type RecordsFailure,
  type RecordsResult,
  type RecordsSuccess,
  type StoreError,
} from './result'
export { KERNEL_TABLE_IDS, type RecordTable } from './table'
