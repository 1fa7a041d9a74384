export { DigitCodeInput, type DigitCodeInputProps } from './digit-code-input'
