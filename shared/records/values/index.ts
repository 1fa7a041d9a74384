export { ACCESS_LEVELS, type AccessLevel, accessLevelOf, levelReaches } from './access-level'
export {
  chosenKeys,
  DEFAULT_RELATION_TOKEN,
  isRowId,
  linksOf,
  linkTokensOf,
  type RecordLink,
  type RelationValue,
  type RowId,
  relationIdsOf,
  storedValueOf,
} from './relation-value'
export { type SourceArchivedMarker, sourceArchivedMarker } from './source-archived'
