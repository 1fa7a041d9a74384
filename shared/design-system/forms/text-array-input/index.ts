export { cleanUrl, splitItems } from './items'
export { TextArrayInput, type TextArrayInputProps } from './text-array-input'
