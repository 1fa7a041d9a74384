import { settings } from '@quendal/settings'
import { quietReaderOf } from './reader'
import { headerValue } from './request'

export const SIGNED_IN_ONLY_READERS: readonly string[] = [
  'db:public.associations',
  'db:public.knob_snapshot',
  'rpc:public.block_state_list',
  'rpc:public.block_state_set',
]

function isTestRun(): boolean {
  const { process } = globalThis as { process?: { env: Record<string, string | undefined> } }
  return process !== undefined && process.env.NODE_ENV !== 'production' && Boolean(process.env.VITEST)
}

/** Stops an automated test that would ask the production database, as a visitor, for what only a person may read. */
export function refuseAnonSignedInReadInTests(target: string, input: unknown, init?: unknown): void {
  if (!isTestRun() || URL.parse(target)?.hostname !== settings.productionDatabaseHost) return
  const reader = quietReaderOf(target, init)
  if (!SIGNED_IN_ONLY_READERS.includes(reader)) return
  const bearer = headerValue(input, init, 'authorization')?.replace(/^bearer\s*/i, '')
  if (bearer && bearer !== headerValue(input, init, 'apikey')) return
  throw new Error(
    `[test guard] ${reader} was asked of the live database as anon during a test. Give the test its fake instead.\n` +
      `Called from:\n${new Error().stack}`,
  )
}
