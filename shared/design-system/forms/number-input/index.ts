// Take this field for a number that may be missing. Its twin, `clamped-number-input`, always has one within bounds.
export { isNumberDraft, numberByKey, parseNumberDraft } from './draft'
export { NumberInput, type NumberInputProps } from './number-input'
export { NumberStepper, type NumberStepperProps } from './number-stepper'
