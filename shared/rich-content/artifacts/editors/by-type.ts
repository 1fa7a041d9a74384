import { ARTIFACT_TYPE_DEFS } from '@quendal/rich-content/artifacts/types/list'
import type { BlockControlDefinition } from './definition'

type LoadEditor = () => Promise<BlockControlDefinition>

/** The editors by their block type, those of artifacts first. Each is loaded once somebody can change such a block. */
export const BlockControls: ReadonlyMap<string, LoadEditor> = new Map<string, LoadEditor>([
  ...ARTIFACT_TYPE_DEFS.flatMap(({ canvasType, standaloneAliases, loadFields }) =>
    loadFields ? [[standaloneAliases[0] ?? canvasType, loadFields] as const] : [],
  ),
  ['csv', async () => (await import('./delimited')).csvControl],
  ['tsv', async () => (await import('./delimited')).tsvControl],
])
