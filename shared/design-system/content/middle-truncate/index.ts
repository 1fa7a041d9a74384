export { MiddleTruncate, type MiddleTruncateProps } from './middle-truncate'
export { splitForMiddleTruncate } from './split'
