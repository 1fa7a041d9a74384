import { browserOnlyLoader, loadWithRecovery } from '@quendal/kit/chunk-loading'
import { pageWindow } from '@quendal/kit/page'
import type { BlockRendererProps } from '@quendal/rich-content/block'
import type { ComponentType } from 'react'
import { readHostCapability } from '../host/store'
import { loadBlockRendererPart } from '../late-parts'

const REGISTERED: unique symbol = Symbol.for('quendal.rich-content.block-registrations-ensured')
const slots = globalThis as { [REGISTERED]?: boolean }

/** Lets the host register its blocks, once in a page. Whoever looks a block up calls it first. */
export function ensureHostBlockRegistrations(): void {
  const register = readHostCapability('ensureBlockRegistrations')
  if (slots[REGISTERED] || !register) return
  slots[REGISTERED] = true
  register()
}

let loaded: ComponentType<BlockRendererProps> | undefined

export async function loadBlockRenderer(): Promise<ComponentType<BlockRendererProps>> {
  const load = pageWindow()
    ? loadBlockRendererPart
    : browserOnlyLoader('@quendal/rich-content/display/chat-markdown/block-registry/BlockRenderer')
  loaded = (await loadWithRecovery(load)).default
  return loaded
}

/** Nothing before the first load has ended. */
export const loadedBlockRenderer = (): ComponentType<BlockRendererProps> | undefined => loaded
