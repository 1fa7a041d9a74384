// The record store as pages use it: an organization's tables, fields and records, and its context. A page that needs
// one part imports that folder, such as `@quendal/records/values`. Scopes, sheets and date windows are only reached so.

export {
  ARCHIVED_RECORD_SENTENCE,
  archivedOrganizationOf,
  errorOfThrown,
  failure,
  isArchivedRecordError,
  isArchivedRecordRefusal,
  mapStoreError,
  staleWriteFacts,
  success,
} from '@quendal/data/results'
export {
  relation_words_many as relationWords,
  table_kind_facts as tableKindFacts,
} from '@quendal/data/tables/custom.generated'
export {
  type AggregateRow,
  KERNEL_TABLE_IDS,
  type Measure,
  RECORD_CODES,
  type RecordCode,
  type RecordFilter,
  type RecordFilterNode,
  type RecordRow,
  type RecordsError,
  type RecordsResult,
  type RecordTable,
  type RecordValues,
  type TableField,
} from '@quendal/data/types'
export { type Actor, actorStamp } from './actor'
export {
  aggregateQuestionOf,
  builtInMeasureProblem,
  drillAnswerOf,
  isDerivedMeasure,
  measureName,
  metricNameOf,
  readMetric,
} from './aggregates'
export { createRecordsClient, type RecordsClient } from './client'
export type { AggregateInput } from './client/aggregates'
export type { RecordsClientConfig, RecordsConfig, RecordsRealtime } from './client/config'
export type { SortSpec } from './client/inputs'
export type { RecordsLimits } from './client/limits'
export { type PreparedRead, primeRecordsRead } from './client/prefetched-bundles'
export type { ArchivedRow } from './client/reads/archived'
export type { KeysetInput, KeysetPage } from './client/reads/keyset'
export type { ListedRow, RecordList } from './client/reads/lists'
export type { PageInput, RecordsPage } from './client/reads/page'
export type { QueryPlan } from './client/reads/query'
export type { RecordHeader, RecordRead } from './client/reads/record'
export type { FieldSpec } from './client/tables/declare'
export type { RecordChange, WrittenRecord } from './client/writes/records'
export {
  backendDataSource,
  type DoorCall,
  type RecordsDataSource,
  type RecordsErrorReport,
  recordsDoorCaller,
} from './doors'
export { fieldPresentationVersion, presentFields, readyFieldPresentations } from './fields/presentation'
export { fieldAppliesTo, isTableWideField } from './fields/record-types'
export {
  bindingValueOf,
  fillRelationWords,
  type KindBinding,
  type KindFacts,
  type KindRecordRead,
  kindBindingOf,
  kindValueOf,
  missingKeyLabels,
  recordAsKindValue,
  rowAsTableKindValue,
  tableOwnKind,
} from './kinds'
export { type LinkLabel, linkLabels } from './link-labels'
export { recordsDataSourceFor } from './page-source'
export { checkTableOpens, locateRecord, type OpeningView, type RecordPlace } from './places'
export { publicFunctionCall } from './public-call'
export { filterCandidates } from './query/candidates'
export { type FilterComparison, recordFilter } from './query/filter-builders'
export { onRecordsChanged, onRecordsReset, onTableChanged } from './signals'
export { openTableNotices, recordsTableChannel, type TableNotice } from './table-notices'
export {
  isSystemTable,
  TABLE_SECTIONS,
  type TableCopyProgress,
  type TableCopyResult,
  type TableMoveFacts,
  type TableSection,
  tableCatalogue,
  tableLaneOf,
  tableSection,
} from './tables'
export { predictedRefusals } from './validation'
export {
  type AccessLevel,
  accessLevelOf,
  chosenKeys,
  DEFAULT_RELATION_TOKEN,
  isRowId,
  levelReaches,
  linksOf,
  linkTokensOf,
  type RecordLink,
  type RelationValue,
  type RowId,
  relationIdsOf,
  sourceArchivedMarker,
  storedValueOf,
} from './values'
