/*
 * Loads the block renderer's component on demand and keeps it, so that code which can't wait can
 * read it synchronously once a load has ended.
 */
import { browserOnlyLoader, loadWithRecovery } from '@quendal/kit/chunk-loading'
import { pageWindow } from '@quendal/kit/page-window'
import type { BlockRendererProps } from '@quendal/rich-content/block'
import type { ComponentType } from 'react'
import { loadBlockRendererPart } from '../late-parts'

let loaded: ComponentType<BlockRendererProps> | undefined

export async function loadBlockRenderer(): Promise<ComponentType<BlockRendererProps>> {
  const load = pageWindow()
    ? loadBlockRendererPart
    : browserOnlyLoader('@quendal/rich-content/display/chat-markdown/block-registry/BlockRenderer')
  // Assigned after the await, so a load that rejects leaves `loaded` as it was.
  loaded = (await loadWithRecovery(load)).default
  return loaded
}

/** Nothing before the first load has ended. */
export const loadedBlockRenderer = (): ComponentType<BlockRendererProps> | undefined => loaded
