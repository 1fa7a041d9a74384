import { hash } from 'node:crypto'

/** In lower-case hexadecimal. */
export const sha256 = (content: string | Uint8Array) => hash('sha256', content)
