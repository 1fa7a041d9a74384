export { ClampedNumberInput, type ClampedNumberInputProps } from './clamped-number-input'
export { clampDraft, shownDraft } from './drafts'
