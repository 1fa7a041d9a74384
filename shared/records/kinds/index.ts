export { type KindBinding, kindBindingOf, missingKeyLabels } from './binding'
export {
  type BoundValue,
  bindingValueOf,
  fillRelationWords,
  kindValueOf,
  type LinkedDocuments,
  type LinkWords,
  readLinkedDocuments,
} from './bound-value'
export { readContainedRecords } from './contained'
export { type KindFacts, type KindValue, type RowFacts, rowFacts, tableOwnKind } from './facts'
export { assembleKindValue, type ContainedValue, recordAsKindValue, rowAsTableKindValue } from './own-value'
export type { KindReaderPort, WithheldField } from './port'
export { type KindRecordRead, readRecordAsKind, readRecordAsKindWithRow } from './read-record'
export { batchedRelationWords, type RelationWordsReader, type RelationWordsResult } from './relation-words'
