// Take this field for a number that always stands, within bounds. Its twin, `number-input`, can be left empty.
export { ClampedNumberInput, type ClampedNumberInputProps } from './clamped-number-input'
export { clampDraft, shownDraft } from './drafts'
