export { NumberListInput, type NumberListInputProps } from './number-list-input'
export { NumberPairListInput, type NumberPairListInputProps } from './number-pair-list-input'
