import { createPublicKey, type KeyObject } from 'node:crypto'
import { settings } from '@quendal/settings'

/** What stands before the 32 bytes of an Ed25519 key in its standard encoding (RFC 8410). */
const KEY_INFO_HEAD = Buffer.from('302a300506032b6570032100', 'hex')

/** The verification key of 32 raw bytes in base64; by default the page key. Throws for anything else. */
export function pagesPublicKey(raw = settings.pageKey): KeyObject {
  return createPublicKey({
    key: Buffer.concat([KEY_INFO_HEAD, Buffer.from(raw, 'base64')]),
    format: 'der',
    type: 'spki',
  })
}
