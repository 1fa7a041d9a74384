// The feed's own digest of a file proves nothing: whoever can change the file can change the feed beside it.
import { createHash, verify } from 'node:crypto'
import { open } from 'node:fs/promises'
import type { ReleaseDescription } from '@quendal/window-layer/port'
import { pagesPublicKey } from '../built/pages-key'
import { filledText } from '../outside-values'

/** One key signs page bundles and updates. This line keeps a signature of one kind from passing as the other. */
export const UPDATE_SIGNATURE_TAG = 'orvek-application-update'

const CHUNK_BYTES = 2 ** 20

export function signedUpdateText(version: string, sha512: string): string {
  return [UPDATE_SIGNATURE_TAG, version, sha512].join('\n')
}

/**
 * The file's digest in base64. It reads through one buffer, since a stream's spent chunks pile up by tens of megabytes
 * before they are freed.
 */
export async function sha512OfFile(file: string): Promise<string> {
  const hash = createHash('sha512')
  const chunk = Buffer.allocUnsafe(CHUNK_BYTES)
  const handle = await open(file)
  try {
    for (;;) {
      const { bytesRead } = await handle.read(chunk)
      if (bytesRead === 0) return hash.digest('base64')
      hash.update(chunk.subarray(0, bytesRead))
    }
  } finally {
    await handle.close()
  }
}

/**
 * Why nobody may install what the feed describes, whichever file lies there; null when only the file can tell. The key is the
 * page key by default.
 */
export function releaseRefusal(info: ReleaseDescription, publicKey?: string): string | null {
  const signature = filledText(info.orvekSignature)
  if (signature === null) return 'the update feed carries no signature for it'
  const sha512 = filledText(info.sha512)
  if (sha512 === null) return null
  const signed = Buffer.from(signedUpdateText(info.version, sha512))
  const holds = verify(null, signed, pagesPublicKey(publicKey), Buffer.from(signature, 'base64'))
  return holds ? null : 'its signature does not match the file'
}

/** Why the downloaded file may not be installed; null when its signature holds. */
export async function updateRefusal(
  file: string,
  info: ReleaseDescription,
  publicKey?: string,
): Promise<string | null> {
  const refusal = releaseRefusal(info, publicKey)
  if (refusal !== null) return refusal
  const sha512 = await sha512OfFile(file)
  // The engine installs whatever has the digest that the feed names, so that must be the signed one.
  if (info.sha512 !== undefined && info.sha512 !== sha512) return 'it is not the file that the feed describes'
  return releaseRefusal({ ...info, sha512 }, publicKey)
}

/**
 * The key that the environment puts in place of the built-in one. It counts only beside a feed from the environment.
 */
export function testKey(env: NodeJS.ProcessEnv): string | undefined {
  return (env.COMPANY_APP_UPDATE_FEED && env.COMPANY_APP_UPDATE_KEY) || undefined
}
