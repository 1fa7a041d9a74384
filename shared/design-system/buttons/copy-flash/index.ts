export { CopiedCheck } from './copied-check'
export { useCopyFlash } from './use-copy-flash'
