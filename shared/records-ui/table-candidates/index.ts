// Finds the rows in what a person sees, and says what they are. Nothing here draws, and nothing asks the store.

export {
  type CandidateRow,
  candidateFromGrid,
  candidateFromRecords,
  counted,
  type ListSplit,
  rowsAndColumns,
  type TableCandidate,
} from './candidate'
export {
  areCodes,
  COLUMN_GUESS_TYPES,
  type ColumnGuess,
  type ColumnGuessType,
  guessColumnType,
  isEmailAddress,
  isPhoneNumber,
  isWebAddress,
  keepsItsDigits,
  readsAsLongText,
} from './column-type'
export { type DateSpan, readDateSpan, readLabelledSpan } from './date-spans'
export { candidateFromDelimited } from './delimited'
export { candidateFromJson, candidateFromObjects, flattenNestedItems } from './json-rows'
export { candidateFromList, type ListItem, listSplitOffers } from './lists'
export { plainCellText } from './plain-cell-text'
export { readTableCandidates } from './scan'
export { candidatesFromSource } from './source'
