// How pages read the organization's records: one client for all, and one answer for all who ask the same.
export { useMyLevel, useMyLevels, useOrganizationTables, useTable, useTableFields } from './hooks'
export {
  RecordsProvider,
  type RecordsProviderConfig,
  useOptionalRecordsClient,
  useRecordsActor,
  useRecordsClient,
} from './provider'
export { sharedAnswer, sharedFieldOptions } from './shared-answers'
export { usePagePerson } from './use-page-person'
export { type RecordsRead, useRecordsRead } from './use-records-read'
