export { plainDoorWords } from './door-words'
export { errorOfThrown, mapStoreError, storeErrorOfThrown } from './map-error'
export {
  ARCHIVED_RECORD_SENTENCE,
  archivedOrganizationOf,
  isArchivedRecordRefusal,
  isArchivedRecordRefusal as isArchivedRecordError,
  type StaleWriteFacts,
  staleWriteFacts,
} from './refusals'
export { failure, joinedInTurn, mapData, success } from './result'
