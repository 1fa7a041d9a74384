// Makes a smaller copy of a value for an AI: what is long is cut, and says so.
export { CONTAINER_LIST_MIN_CHARS, type FieldEntry, jsonLength, listFields } from './fields'
export { fieldOffsetInOutput, keyNameOf, pathText } from './paths'
export {
  applyShrinkRules,
  autoSliceRules,
  brevityStub,
  DEFAULT_ARRAY_KEEP,
  DEFAULT_AUTO_THRESHOLD,
  DEFAULT_TRUNCATION,
  nestingDepth,
  type ShrinkRules,
  type SliceRule,
  type TruncationRule,
} from './rules'
