import { LOCAL_PLATFORM_PORT, localSettings } from '@quendal/settings'
import type { Caller } from '../database'
import type { Tokens } from './tokens'

export const PUBLISHABLE_KEY = localSettings(LOCAL_PLATFORM_PORT).publishableKey

export const VISITOR: Caller = { role: 'anon', claims: { role: 'anon' } }

/** Whom a token stands for. As on the hosted platform, the token alone decides: it outlives a logout until it expires. */
export async function callerOf(tokens: Tokens, token: string | undefined): Promise<Caller | 'expired' | 'foreign'> {
  if (!token || token === PUBLISHABLE_KEY) return VISITOR
  const read = await tokens.read(token)
  return read.is === 'valid' ? { role: 'authenticated', claims: read.claims } : read.is
}
