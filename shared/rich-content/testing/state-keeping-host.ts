import { type SentRequest, scriptedDb } from '@quendal/data/testing/scripted-db'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from './fresh-host'

/**
 * Registers a host whose database keeps what is done in the blocks of a message, as after a reload or in another window.
 * Answers what it holds, by the keys of the blocks.
 */
export function stateKeepingHost(
  more: Parameters<typeof registerKindHost>[0] = {},
): Map<string, Readonly<Record<string, unknown>>> {
  const stored = new Map<string, Readonly<Record<string, unknown>>>()
  const { client } = scriptedDb(({ path, body }: SentRequest) => {
    if (path.endsWith('block_state_list')) return [...stored].map(([block_key, state]) => ({ block_key, state }))
    if (!path.endsWith('block_state_set')) return []
    const { p_block_key: block_key, p_patch: patch } = body as { p_block_key: string; p_patch: object }
    const state = { ...stored.get(block_key), ...patch }
    stored.set(block_key, state)
    return { block_key, state }
  })
  freshHost()
  registerKindHost({ kindDataClient: () => client, kindViewer: { actorId: () => 'ada' }, ...more })
  return stored
}
