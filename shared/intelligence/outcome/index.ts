// How a run ended. It is loaded when somebody first asks for a result; `limit-stop` alone is needed before.
export {
  FLATTENING_REMEDY,
  harvestedKindOf,
  isStructuredOutputKind,
  judgeDeclaredFlattening,
  judgeHarvestedFlattening,
  PROSE_OUTPUT_KINDS,
  proseOutsideEmbeddedShapes,
} from './flattening'
export { fuzzyFirstJson, resultDataFrom, typedResult } from './found-data'
export { followLiveResult } from './growing-json'
export { readRunOutcome } from './read-outcome'
export { looksLikeBrokenJson, missingRequiredKeys, recoverByRequiredKeys } from './required-keys'
export {
  applyWarnedOutput,
  isRunHold,
  judgeWarnedOutput,
  outputUnusableSentence,
  RUN_HOLD_CODES,
  warnedResolutionOf,
} from './warned-output'
