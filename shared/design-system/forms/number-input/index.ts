export { isNumberDraft, parseNumberDraft } from './draft'
export { NumberInput, type NumberInputProps } from './number-input'
export { NumberStepper, type NumberStepperProps } from './number-stepper'
