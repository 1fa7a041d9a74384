// The card's pill is loaded by the chip when somebody approaches it.
export { useVariableActions, useVariableDefinitions } from './definitions'
export { hasTemplateVariables, splitVariableChips } from './split-variables'
export { type VariableTokenState, variableChipLabel, variableDisplayLabel, variableTokenState } from './token-state'
export { VariableChip, type VariableChipProps } from './variable-chip'
export { VariableChipWithPeek, type VariableChipWithPeekProps } from './variable-chip-with-peek'
