// The one place where a refused call to the record store gets the words that a person reads. Nothing here draws.
export { ENGINEER_PATTERNS, hasIdentifiers, IDENTIFIER_PATTERNS, isEngineerText } from './patterns'
export {
  ownRefusal,
  ownRefusalFromThrown,
  type RecordsRefusal,
  refusalLineText,
  refusalOf,
  refusalSentence,
  refusalSentenceOrTimedOut,
} from './refusal'
