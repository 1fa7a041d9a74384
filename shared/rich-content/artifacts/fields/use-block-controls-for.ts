import { loadChunk, reportChunkLoadError } from '@quendal/kit/chunk-loading'
import { useEffect, useState } from 'react'
import { BlockControls } from '../editors/by-type'
import type { BlockControlDefinition } from '../editors/definition'
import type { BlockEdit } from './block-edit'
import { type BlockControlsModel, useBlockControls } from './use-block-controls'

const loaded = new Map<string, BlockControlDefinition>()

/** With it, the fields of such blocks are there from their first draw. */
export async function preloadBlockControls(type: string): Promise<void> {
  const load = loaded.has(type) ? undefined : BlockControls.get(type)
  if (load) loaded.set(type, await loadChunk(load))
}

/** The editor of the type once it has come. Most blocks are only read, so it is loaded when it is wanted. */
function useEditorOf(type: string | undefined, isWanted: boolean): BlockControlDefinition | undefined {
  const [, redraw] = useState(0)
  useEffect(() => {
    if (!isWanted || type === undefined || loaded.has(type) || !BlockControls.has(type)) return
    let isDropped = false
    const load = async () => {
      await preloadBlockControls(type)
      if (!isDropped) redraw((count) => count + 1)
    }
    load().catch((error: unknown) => {
      console.error(`[rich-content] the fields of "${type}" could not be loaded`, error)
      reportChunkLoadError(error, { retry: load })
    })
    return () => {
      isDropped = true
    }
  }, [type, isWanted])
  return type === undefined ? undefined : loaded.get(type)
}

/** The fields of a block by its type, or by an editor of the view's own. */
export function useBlockControlsFor(
  editor: string | BlockControlDefinition | null | undefined,
  content: string,
  edit: BlockEdit | null | undefined,
): BlockControlsModel | undefined {
  const ofType = useEditorOf(typeof editor === 'string' ? editor : undefined, Boolean(edit))
  return useBlockControls(typeof editor === 'string' ? ofType : editor, content, edit)
}
